// Forms for two languages name each field twice: "Stamp / Poinçon". The readers know it by its English name, and the
// fields of other forms by the words that logs of that language use.
import { inEnglish } from '../sheets/headings.ts'
import { labelWords } from './label-words.ts'
import { cols } from './lines.ts'

const TWICE = /^([^\d:/]{3,60}?) ?\/ ?([^\d:/]{3,60}?)(:?)$/u

const isLabel = (name: string): boolean => name.split(' ').every(word => labelWords(word) !== null)

/** Words that every form in English has. */
const ENGLISH = /\bweld(?:er|ing|ed)?\b|\bthickness\b/i

/** "Welder / John Smith" alone is a label with its value; only where several are named so, the form has two languages. */
export function withoutSecondLanguage(lines: string[]): string[] {
  if (!lines.some(line => ENGLISH.test(line))) return lines.map(inEnglish)
  const english = (cell: string): string => {
    const [, first = '', second = '', colon = ''] = TWICE.exec(cell) ?? []
    return first && isLabel(first) && !isLabel(second) ? first + colon : cell
  }
  const named = lines.flatMap(cols).filter(cell => english(cell) !== cell)
  return named.length < LEAST ? lines : lines.map(line => cols(line).map(english).join('   '))
}

const LEAST = 3
