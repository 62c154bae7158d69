// Finds who made the steel: behind a label, or in the letterhead.
import type { LayoutCell } from '../document.ts'
import { labelledValue } from './label-values.ts'
import type { TableLine } from './row-places.ts'

/**
 * A labelled name wins; the letterhead is tried only when the label gives an empty string. The
 * value needs two letters in a row and no colon, so a bare number or the next label is not taken
 * for a name.
 */
export const makerOf = (rows: TableLine[]): string =>
  labelledValue(rows, MAKER_LABEL, name => (/\p{L}{2}/u.test(name) && !LABEL.test(name) ? name : '')) ||
  companyOnTop(rows)

/** A cell may hold the label alone: "Manufacturer / Hersteller". */
const MAKER_LABEL =
  /(?<![\p{L}])(?:manufacturer|producer|made by|mill name|steel mill|hersteller|mill)(?![\p{L}])\s?:|^(?:(?:manufacturer|producer|hersteller)(?: ?\/ ?|$)){1,2}$/iu
const LABEL = /:/

const CUSTOMER =
  /\b(?:customer|cust|ship to|sold to|consignee|bill to|buyer|purchaser|kunde|empfänger|end user|project)\b/i
/** As companies are registered in many countries. */
const LEGAL_FORMS = [
  String.raw`co\.?,? ?ltd|co\.|inc|llc|l\.l\.c|ltd|limited|corp|corporation|company|plc|l\.p|pvt|pte|pty|bhd|k\.k\.|jsc`,
  String.raw`gmbh|ges\.?m\.?b\.?h|ag|a\/s|b\.v\.|n\.v\.|oy|ab|a\.[sş]|sanayi|sa|s\.a|s\.a\.s|sas|sarl|s\.?à?\.?r\.l|s\.p\.a|spa|s\.l\.?u?|ltda`,
  String.raw`sp\. ?z ?[o0]\. ?[o0]|s\.r\.o|a\.s|d\.o\.o|d\.d|kft|zrt|(?:pr|p|o)jsc|ooo|ооо|ао|зао|завод|комбинат|пао|оао|прат`,
]
const TRADES = [
  'tubulars?|steel|steelworks|forge|forging|forgings|tubes?|pipe ?mill|mills?|metals?|industries|seamless|fittings|flanges|alloys|products|works',
  'werke?|(?:edel)?stahl|rohrwerk|röhrenwerke?|walzwerk|aci[ée]ries?|acciaierie|tubificio|forgiatura|aceros|huta|walcownia|železárny',
]
/**
 * Letters are barred on both sides with \p{L} because \b knows no Cyrillic: "завод" is found,
 * while the "ag" inside a longer word is not.
 */
const COMPANY = new RegExp(String.raw`(?<!\p{L})(?:${[...LEGAL_FORMS, ...TRADES].join('|')})(?!\p{L})`, 'iu')
/** "Fjordrør AS", but not "Heat treated AS" */
const SHORT_FORM = /^\p{Lu}[\p{L}-]{3,}(?: (?:\p{Lu}\p{L}*|&|og|och|en|und)){0,2} (?:AS|SE|NV|BV|KG|AD)$/u
/** "Seamless hot-rolled steel pipes" are goods. */
const GOODS =
  /\b(?:seamless|welded|rolled|erw|carbon|stainless|alloy)\b.*\b(?:pipes?|tubes?|plates?|flanges|fittings|coils?)\b/i
/**
 * Saves a company whose name sounds like goods: "Carbon Steel Tubes Ltd" matches GOODS, but its
 * "Ltd" keeps it a company.
 */
const LEGAL_FORM = /(?<!\p{L})(?:ltd|limited|inc|llc|gmbh|corp|company|co\.|s\.?[ap]\.?|pvt)(?!\p{L})/iu
const TITLE =
  /certificat|test report|certification|zeugnis|mill sheet|\b(?:no\.?|number|total|weight|quantity|units?|original|copy|page|form)(?!\w)/i
/** The mill of a company that has several: "SHIMODA WORKS" */
const WORKS = /^(?:[\p{L}.'’&-]+ ){1,3}(?:works|plant|mill|steelworks|factory)$|^werk \p{L}+$/iu
const LINES = 6

/** The company in the letterhead, with its works; "Material: steel pipe" names none. */
function companyOnTop(rows: TableLine[]): string {
  const top = rows.filter(row => row.cells.length).slice(0, LINES)
  for (const [at, { cells }] of top.entries()) {
    // A letterhead can share its line with the customer. Then only the first cell is tried, so
    // that the buyer's name further right is not taken for the maker.
    const isCustomer = cells.some(cell => CUSTOMER.test(cell.s))
    for (const cell of isCustomer ? cells.slice(0, 1) : cells) {
      // Cuts off what follows a dash between spaces, such as a town; a hyphen inside a word stays.
      const name = cell.s.split(/ [-–] /, 1)[0]!
      const isOther =
        CUSTOMER.test(name) || /^\d|[:☒☐]|\d{3}/.test(name) || name.length < 5 || TITLE.test(name) || isGoods(name)
      // A title run on behind the name is cut off. "Certified Mill Test" alone passes COMPANY by
      // its "Mill" but shrinks to an empty string, so the search goes on.
      const maker =
        isOther || !(COMPANY.test(name) || SHORT_FORM.test(name))
          ? ''
          : name.replace(/ ?(?:certified )?mill ?test.*$/i, '')
      if (maker) return [maker, ...worksBelow(cell, top.slice(at + 1, at + 3))].join(', ')
    }
  }
  return ''
}

const isGoods = (name: string) => GOODS.test(name) && !LEGAL_FORM.test(name)

/**
 * Takes at most one works, from a cell that overlaps the company's cell in width; cells that
 * merely touch at an edge do not count. The caller passes the next two filled lines, and none
 * beyond the top six.
 */
function worksBelow({ x0, x1 }: LayoutCell, rows: TableLine[]): string[] {
  const below = rows.flatMap(({ cells }) => cells.filter(cell => cell.x0 < x1 && cell.x1 > x0))
  return below.flatMap(({ s }) => (WORKS.test(s) && !CUSTOMER.test(s) ? s : [])).slice(0, 1)
}
