// The numbers, letters and marks that clauses and list items begin with.

/**
 * "5.1 Welds", "5.1.2. Welds", "A.3 Welds", "PS15.2 Welds", "§ 192.243 Welds", "[R] 8.1. Welds", or the number alone on its line.
 * No number stands before a lower-case word or a unit: "1.5 times the design pressure", "3.5 MPa".
 */
const CLAUSE =
  /^(?:§+\s?|clause\s|(?:\[[A-Z*]{1,3}\]\s?)+)?((?:\d{1,3}|[A-Z]|(?!EN|IS|AS|BS)[A-Z]{2,3}\d{1,2}|\d{3}-\d{1,2})(?:\.\d{1,3}){1,4})(?![\d.]*\d)\.?\)?(?:\s*[-–:]?\s+(?!(?:[MGk]?Pa|N\/mm|HB|HRC|HV|[DTVKJCF])\b)(?=[A-Z(["“'§]|\d{1,3}\s?(?:%|per\s?cent|in\b|welds?\b|(?:\w+\s)?(?:hour|day|week|month)s?\b))(.*))?$/

export interface Numbered {
  number: string
  /** Empty when the number stands alone. */
  text: string
}

export function clauseOf(line: string): Numbered | undefined {
  const [, number, text = ''] = CLAUSE.exec(line) ?? []
  return number ? { number, text: text.trim() } : undefined
}

/** 15.3.1 is below 15.3, and 1.05.02 below 1.05.00. */
export const isBelow = (clause: string, titled: string): boolean =>
  titled !== '' && clause.startsWith(`${titled.replace(/\.0+$/, '')}.`)

/** Marks of list items. In a text without numbered clauses the letters and figures are all that can be cited. */
const MARKS = [
  // Not the figure of "thirty (30) days".
  ['figure in brackets', /^\((\d{1,2})\)(?!\s(?:\w+\s)?(?:days?|hours?|weeks?|months?|years?|minutes?|per\s?cent)\b)/],
  ['small roman', /^\(?([ivx]{2,4}|i)(?:\)|\.(?=\s))/],
  ['letter in brackets', /^\(([a-z]{1,2})\)/],
  ['capital in brackets', /^\(([A-Z])\)/],
  ['letter and figure', /^([A-Z]{1,2}\d{1,2})\.(?=\s[A-Z])/],
  ['capital', /^([A-Z])[.)](?=\s)/],
  ['figure', /^(\d{1,2})[.)](?=\s)/],
  ['letter', /^([a-z])[.)](?=\s)/],
  ['bullet', /^([-–—*•·▪◦●■□☐o]|[\uE000-\uF8FF])(?=\s)/],
] as const

export interface Item {
  /** As written, with its brackets; empty for a bullet. */
  marks: { kind: string; mark: string }[]
  text: string
}

/** "(d)(1) Tie-ins" has two marks. */
export function itemOf(line: string): Item | undefined {
  const marks: Item['marks'] = []
  let rest = line
  for (let found = markOf(rest); found && marks.length < 4; found = markOf(rest)) {
    marks.push({ kind: found.kind, mark: found.mark })
    rest = rest.slice(found.length).trimStart()
    if (!found.mark.startsWith('(')) break
  }
  return marks.length && /^[^,;.)]/.test(rest) ? { marks, text: rest } : undefined
}

function markOf(line: string): { kind: string; mark: string; length: number } | undefined {
  for (const [kind, pattern] of MARKS) {
    const found = pattern.exec(line)
    if (!found) continue
    const isBracketed = found[0].startsWith('(')
    return { kind, mark: kind === 'bullet' ? '' : isBracketed ? found[0] : found[1]!, length: found[0].length }
  }
  return undefined
}

/** "1.04 QUALITY ASSURANCE" above "A." and "1.": together they are cited as 1.04.A.1. */
const ARTICLE = /^\d\.\d\d\s+[A-Z][A-Z ,&/()-]{3,}$/

/** How a document numbers what it asks for. */
export interface Numbering {
  hasClauseNumbers: boolean
  hasArticles: boolean
  /** In regulations, and in texts without numbered clauses, the marks of the items are cited. */
  citesItems: boolean
}

export function numberingOf(lines: readonly string[]): Numbering {
  const clauses = lines.filter(line => clauseOf(line))
  const items = lines.filter(line => itemOf(line)?.marks.some(({ mark }) => mark)).length
  const isRegulation = clauses.length > 0 && clauses.every(line => line.startsWith('§'))
  const hasArticles = lines.filter(line => ARTICLE.test(line)).length > 2
  const hasClauseNumbers = isRegulation || hasArticles || (clauses.length > 0 && clauses.length * 5 >= items)
  return { hasClauseNumbers, hasArticles, citesItems: isRegulation || hasArticles || !hasClauseNumbers }
}
