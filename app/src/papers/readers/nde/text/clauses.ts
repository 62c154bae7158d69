// Parts what a report says: paragraphs into sentences, and sentences into what each says of its own welds.
import type { LayoutLine } from '../../document.ts'
import { cellsOf } from '../../layout-tables.ts'

export interface Paragraph {
  text: string
  cells: string[]
  lines: LayoutLine[]
}

/** Lines of running text that go on in the next one are one paragraph. */
export function paragraphsOf(lines: readonly LayoutLine[]): Paragraph[] {
  const paragraphs: Paragraph[] = []
  const right = Math.max(...lines.map(endOf))
  for (const line of lines) {
    // "Joint 15 ........ no bubbles"
    const written = cellsOf(line).flatMap(cell => cell.s.split(/ ?\.{5,} ?/))
    const cells = isSentence(written) ? [written.join(' ')] : written
    const text = cells.join('   ')
    const above = paragraphs.at(-1)
    const isTitle = [text, above?.text ?? ''].some(line => !/\p{Ll}/u.test(line))
    const isLabelled = /^\p{Lu}\p{Ll}+(?: \p{L}+){0,2} ?: \S/u.test(text)
    const goesOn =
      !isTitle &&
      !isLabelled &&
      above?.cells.length === 1 &&
      cells.length === 1 &&
      above.text.length > 60 &&
      endOf(above.lines.at(-1)!) > SHORTEST * right &&
      !/[.:]$/.test(above.text)
    const isEnd =
      above?.cells.length === 1 && cells.length === 1 && above.text.length > 30 && /^\p{Ll}(?![.)] )/u.test(text)
    if (goesOn || isEnd) {
      const isWrapped = /\p{Ll}-$/u.test(above.text)
      above.text = `${isWrapped ? above.text.slice(0, -1) : `${above.text} `}${text}`
      above.cells = [above.text]
      above.lines.push(line)
    } else if (text) paragraphs.push({ text, cells, lines: [line] })
  }
  return paragraphs
}

/** "Weld no. 6:   linear indication at toe. Not acceptable." */
const isSentence = ([label = '', said = '', other]: readonly string[]): boolean =>
  other === undefined && /\b(?:weld|joint|seam)s?\b.*:$/i.test(label) && /^(?:\S+ ){2}.*\.$/.test(said)

const endOf = (line: LayoutLine): number => cellsOf(line).at(-1)?.x1 ?? 0
/** Of the widest line: one that goes on in the next is as long. */
const SHORTEST = 0.7

const ABBREVIATED =
  /(?:\b(?:sl|drg|jts?|jnts?|no|nos|nr|sta|rev|dwg|fig|sec|sect|app|art|para|tbl|cl|max|min|approx|incl|st|mr|dr|bl|pos|ref|rep|ind|e\.g|i\.e|z\.b|o\.k|n|sh|sht)|(?:^|[\s.])\p{Lu})\.$/iu

export function sentencesIn(text: string): string[] {
  const sentences: string[] = []
  let start = 0
  for (const { index } of text.matchAll(/[.!;](?=\s+(?:\p{Lu}|\d))/gu)) {
    if (ABBREVIATED.test(text.slice(start, index + 1))) continue
    sentences.push(text.slice(start, index + 1).trim())
    start = index + 1
  }
  return [...sentences, text.slice(start).trim()].filter(Boolean)
}

const JOINED = /(?<=[,;]) |(?= (?:and|but|while|whereas|und|aber|et|mais|y|e|pero|ma|og|och|men|en|maar|i|oraz|a) )/i

/** "W-12 rejected, W-11 and W-14 accepted": each with its welds. `says`: whether a part tells a result. */
export function clausesIn(sentence: string, says: (part: string) => boolean): string[] {
  const clauses: string[] = []
  let open = ''
  for (const part of sentence.split(JOINED)) {
    open = `${open} ${part}`.trim()
    if (!says(part)) continue
    clauses.push(open)
    open = ''
  }
  if (open && clauses.length > 0) clauses.push(`${clauses.pop()} ${open}`)
  return clauses.length > 0 ? clauses : [sentence]
}

const EXCEPT = new RegExp(
  String.raw`(?<!\p{L})(?:with the following exceptions?|(?:with the )?except(?:ing|ion)?(?: (?:for|of))?|excluding|other than|apart from|save for|${[
    'con (?:la )?excepci[oó]n de|excepto|salvo',
    "(?:à|a) l['’]exception d[eu]s?|sauf|hormis|mit ausnahme (?:von|der)|ausgenommen|außer",
    "(?:ad|con l['’]) ?eccezione d[ei]\\p{L}*|eccetto|tranne|com exce[cç][aã]o d[aeo]s?|exceto",
    'met uitzondering van|behalve|z wyj[aą]tkiem|opr[oó]cz|s v[yý]jimkou|krom[eě]|med un(?:ntak|dtagelse) a[vf]|bortsett fra|undtagen|med undantag (?:av|f[oö]r)|utom|lukuun ottamatta|paitsi',
    'kivéve|cu excep[tț]ia|за исключением|кроме|крім|за винятком|haricinde|dışında',
  ].join('|')})(?!\p{L})`,
  'iu',
)

export const hasExceptions = (sentence: string): boolean => EXCEPT.test(sentence)

/** "Except for weld 3, all welds were accepted.", "All welds comply, except weld 3: to be repaired.", "All but W-2 are fine" */
export function exceptionsIn(sentence: string): { main: string; exceptions: string } {
  const at = EXCEPT.exec(sentence)
  if (!at) return { main: sentence, exceptions: '' }
  const [before, behind] = [sentence.slice(0, at.index), sentence.slice(at.index + at[0].length)]
  // "All welds except W-2 are acceptable"
  const verb = /\b(?:is|are|was|were|have|has)\b/i.exec(behind)
  if (/\b(?:all|the) (?:\w+ )?(?:welds|joints|seams) $/i.test(before) && verb)
    return { main: before + behind.slice(verb.index), exceptions: behind.slice(0, verb.index) }
  if (/\p{L}{3}.*\p{L}{3}/u.test(before.replace(/^\w+[.:] /, ''))) return { main: before, exceptions: behind }
  const comma = behind.indexOf(',')
  return comma === -1
    ? { main: sentence, exceptions: '' }
    : { main: behind.slice(comma + 1), exceptions: behind.slice(0, comma) }
}
