// Forms for two languages name each field twice: "Stamp / Poinçon". The readers know it by its English name.
import { formInEnglish } from '../sheets/headings.ts'
import { isLabel, labelWords } from './label-words.ts'
import { cols } from './lines.ts'

const TWICE = /^([^\d:/]{3,60}?) ?\/ ?([^\d:/]{3,60}?)(:?)$/u

/** Words that every form in English has. */
const ENGLISH = /\bweld(?:er|ing|ed)?\b|\bthickness\b/i

const LEAST = 3

export function withoutSecondLanguage(lines: string[]): string[] {
  const english = lines.filter(line => ENGLISH.test(line) || cols(line).some(isTranslated)).length
  if (english > 1) return withFirstNames(withNamesBelow(lines))
  const translated = lines.map(lineInEnglish)
  // The company may have an English name.
  const isForeign = english === 0 || translated.filter((line, at) => line !== lines[at]).length >= LEAST
  return withFirstNames(isForeign ? translated : lines)
}

/** Also "1 a 4" */
const lineInEnglish = (line: string): string => formInEnglish(line).replace(/(?<=\d) [aàá] (?=\d)/g, ' to ')

const wordsOf = (label: string): string => label.split(' ').flatMap(labelWords).sort().join()

/** "Oznaczenie / Designation: PN-EN ISO 9606-1" */
const isTranslated = (cell: string): boolean =>
  isLabel(/^[^\d:/]{3,60} \/ ([^\d:/]{3,60}?)(?=:|$)/u.exec(cell)?.[1] ?? '–')

/** "Welder / John Smith" alone is a label with its value; only where several are named so, the form has two languages. */
function withFirstNames(lines: string[]): string[] {
  const english = (cell: string): string => {
    const [, first = '', second = '', colon = ''] = TWICE.exec(cell) ?? []
    // "WPS-Nr. / N° DMOS" are both WPS no.
    const isSame = first !== '' && wordsOf(first) === wordsOf(second)
    return first && isLabel(first) && (isSame || !isLabel(second)) ? first + colon : cell
  }
  const named = lines.flatMap(cols).filter(cell => english(cell) !== cell)
  return named.length < LEAST ? lines : lines.map(line => cols(line).map(english).join('   '))
}

/** "Nr świadectwa   W-388   Nr WPS   S-14" over "Certificate No.   WPS No.": the English names go before their values. */
function withNamesBelow(lines: string[]): string[] {
  const named = lines.map((line, at) => {
    const [cells, names] = [cols(line), cols(lines[at + 1] ?? '')]
    const areNames = names.length > 0 && names.every(isLabel)
    const isForeign = cells.length === 2 * names.length && names.some((_, place) => !isLabel(cells[2 * place]!))
    return areNames && isForeign
      ? names.map((name, place) => `${name}   ${cells[2 * place + 1]}`).join('   ')
      : undefined
  })
  if (named.filter(Boolean).length < LEAST) return lines
  return lines.flatMap((line, at) => named[at] ?? (named[at - 1] ? [] : line))
}
