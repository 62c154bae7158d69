// Finds who made the steel: behind a label, or in the letterhead.
import { labelledValue } from './label-values.ts'
import type { TableLine } from './row-places.ts'

export const makerOf = (rows: TableLine[]): string =>
  labelledValue(rows, MAKER_LABEL, name => (/\p{L}{2}/u.test(name) && !LABEL.test(name) ? name : '')) ||
  companyOnTop(rows)

/** A cell may hold the label alone: "Manufacturer / Hersteller". */
const MAKER_LABEL =
  /(?<![\p{L}])(?:manufacturer|producer|made by|mill name|steel mill|hersteller|mill)(?![\p{L}])\s?:|^(?:(?:manufacturer|producer|hersteller)(?: ?\/ ?|$)){1,2}$/iu
const LABEL = /:/

const CUSTOMER =
  /\b(?:customer|cust|ship to|sold to|consignee|bill to|buyer|purchaser|kunde|empfänger|end user|project)\b/i
const COMPANY =
  /(?<!\w)(?:co\.?,? ?ltd|co\.|k\.k\.|inc|llc|l\.l\.c|ltd|limited|gmbh|ag|sa|s\.a|a\.[sş]|a\/s|s\.p\.a|spa|corp|corporation|company|plc|pvt|b\.v\.|n\.v\.|s\.r\.l|oy|ab|p?jsc|bhd|tubular|steel|steelworks|forge|forging|forgings|tube|tubes|pipe ?mill|mills?|werke?|metals?|industries|seamless|fittings|flanges|alloys|works)(?!\w)/i
const TITLE = /certificate|test report|certification|zeugnis|mill sheet|\b(?:no\.?|number|total|weight)(?!\w)/i

/** "Material: steel pipe" names no company. */
function companyOnTop(rows: TableLine[]): string {
  for (const { cells } of rows.filter(row => row.cells.length).slice(0, 6)) {
    const isCustomer = cells.some(cell => CUSTOMER.test(cell.s))
    for (const { s } of isCustomer ? cells.slice(0, 1) : cells) {
      const name = s.split(/ [-–] /, 1)[0]!
      const isOther = CUSTOMER.test(name) || /^\d|:/.test(name) || name.length < 5 || TITLE.test(name)
      const maker = isOther || !COMPANY.test(name) ? '' : name.replace(/ ?(?:certified )?mill ?test.*$/i, '')
      if (maker) return maker
    }
  }
  return ''
}
