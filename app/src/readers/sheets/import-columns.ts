// Proposes which column of a spreadsheet feeds which field of an import.
import { loose, norm } from './headings.ts'

export interface ImportField {
  key: string
  label: string
  /** Headings that may stand for the field, the most likely first. */
  synonyms: readonly string[]
}

/** Dates of hire or birth and social security numbers are never imported. */
const isPrivate = (header: string): boolean =>
  /hire|birth|social|(?<![a-z])ss[n#]/i.test(header) || /SS[N#]/.test(header)

const heading = (text: string) => ({ text, norm: norm(text), loose: loose(text) })
type Heading = ReturnType<typeof heading>

/** Equal headings are shared out first, those that only contain a synonym last. */
const PASSES: ((header: Heading, synonym: Heading) => boolean)[] = [
  (header, synonym) => header.norm === synonym.norm,
  (header, synonym) => header.loose === synonym.loose,
  (header, synonym) => synonym.loose.length >= 4 && header.loose.includes(synonym.loose),
]

/** From a field's key to its heading; fields without one are absent. */
export function guessColumns(fields: readonly ImportField[], headers: readonly string[]): Record<string, string> {
  const wanted = fields.map(({ key, synonyms }) => ({ key, synonyms: synonyms.map(heading) }))
  const free = headers.filter(header => !isPrivate(header)).map(heading)
  const guessed: Record<string, string> = {}
  for (const fits of PASSES) {
    for (const { key, synonyms } of wanted) {
      if (guessed[key] !== undefined) continue
      const column = synonyms.map(synonym => free.findIndex(header => fits(header, synonym))).find(at => at >= 0)
      if (column !== undefined) guessed[key] = free.splice(column, 1)[0]!.text
    }
  }
  return guessed
}

const PASS = /root|hot|fill|cap|cover|2nd|second|final|side/i

/** Besides the column of the welder, those that name the welders of further passes. */
export const extraWelderColumns = (headers: readonly string[], mapped?: string): string[] =>
  headers.filter(
    header =>
      mapped &&
      header !== mapped &&
      /welder|stamp|stencil/i.test(header) &&
      (PASS.test(header) || PASS.test(mapped)) &&
      !/name|date|qual|cert/i.test(header),
  )

/** The distinct stamps of several cells: "A12/B7/C3". */
export function joinStamps(values: readonly unknown[]): string {
  const stamps = values
    .flatMap(value =>
      String(value ?? '')
        .replace(/\bn\/a\b/gi, '')
        .split(/[/,;&+\n]|\band\b/i),
    )
    .map(stamp => stamp.replace(/\s+/g, '').toUpperCase())
    .filter(stamp => !/^(?:|NA|-|NONE)$/.test(stamp))
  return [...new Set(stamps)].join('/')
}
