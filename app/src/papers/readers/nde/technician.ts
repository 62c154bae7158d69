// Finds who made an examination: behind a label such as "Examined by", or below it in its column.
import type { LayoutCell, LayoutLine } from '../document.ts'
import { cleanName, OTHER_SCRIPT, PERSON } from '../labelled-values.ts'
import { cellsOf } from '../layout-tables.ts'

/** The surest first: who reads a film may not have shot it, and who inspects may be the client's. */
const LABELS = [
  /\b(?:(?:examin|test|perform|conduct|scann|radiograph|inspect)ed|carried out|done)(?: (?:&|and|\/) \w+| on \S+(?: \S+){0,2})? by\b|\b(?:ndt|nde|ut|rt|mt|pt)?[ -]?(?:technician|operator|examiner|radiographer|analyst)\b|\bndt tech\w*/i,
  /(?<!(?:client|third party|tpi|authori[sz]ed|owner|qc|qa|welding)['’s]* )\b(?:inspector|tech|(?:film )?(?:interpreter|reader)|(?:interpret|evaluat|read)\w* by)\b/i,
  /\b(?:report(?:ed)?|prepared) by\b/i,
  /^(?:nd[te] )?level (?:ii|2)$/i,
]

const REST_OF_LABEL = /^(?:\s*(?:\([^)]*\)|['’]s\b|name|signature|sign\.?|print(?:ed)?)\b)*[\s:.#/_-]*/i

export function technicianOf(lines: readonly LayoutLine[]): string {
  const all = lines.map(cellsOf)
  for (const label of LABELS) {
    for (const [at, cells] of all.entries()) {
      for (const [place, cell] of cells.entries()) {
        const found = label.exec(cell.s)
        if (!found) continue
        const rest = cell.s
          .slice(found.index + found[0].length)
          .replace(OTHER_SCRIPT, '')
          .replace(REST_OF_LABEL, '')
        const beside = rest === '' && !isLabel(cells[place + 1]?.s) ? cells[place + 1]?.s : rest
        const name = nameIn(beside) || (rest === '' ? nameBelow(all.slice(at + 1, at + 1 + LINES_BELOW), cell) : '')
        if (name) return name
      }
    }
  }
  return ''
}

const LINES_BELOW = 3

/** Of a row of signatures: "Examined by   Reviewed by", and the names under them. */
function nameBelow(below: LayoutCell[][], label: LayoutCell): string {
  for (const cells of below) {
    const under = cells.find(cell => cell.x0 < label.x1 && cell.x1 > label.x0)
    const name = nameIn(under?.s.replace(/^name\s*:?\s*/i, ''))
    // A single word below may be the heading of a table.
    if (name.includes(' ')) return name
  }
  return ''
}

const NAME = new RegExp(`^(?:(?:Mr|Ms|Mrs|Eng|Dr)\\b\\.? )?(${PERSON.source}(?:, ${PERSON.source})?)`, 'u')

/** The next label, a company, a level or a technique, such as DWSI, stand where a name should. */
const NO_NAME =
  /\b(?:client|customer|contractor|company|owner|signature|signed|date|level|name|report|rev|inspect\w*|services?|ltd|limited|inc|llc|gmbh|corp|engineers?|engineering|test(?:ing|ed)?|ndt|nde|qc|qa|review\w*|approv\w*|witness\w*|check\w*|project|rep|representative|stamp|print|title|location|weld\w*|procedure|cert|certificat\w*|id|no|n\/a|accept\w*|reject\w*|result\w*|remarks?|by|[SD]W[SD][IV])\b|:/i

const isLabel = (text = '') => /:$/.test(text) || /\b(?:by|date|no)\.?$/i.test(text)

/** Li is a name. */
const LEVEL =
  /,?\s*(?:[([]|\b(?:L(?:[ .-]+I{1,3}|II|[ .-]*[123])|(?:Le?ve?l|Niv(?:el|eau|å)|Nível|Stufe|Livello)[ .-]*(?:I{1,3}|[123])|PCN|CSWIP|COFREND|BINDT|CWI|SNT|ASNT|EN ISO|ISO)\b).*$/i

function nameIn(text = ''): string {
  const plain = text.replace(LEVEL, '').trim()
  const found = NAME.exec(plain)?.[1] ?? ''
  return NO_NAME.test(found) || /-$/.test(found) ? '' : cleanName(found)
}
