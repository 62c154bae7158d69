// How the headings of a spreadsheet are compared: "Weld #", "weld#" and "WELD  #" are one.
import { translator } from '../../../trade/languages/in-english.ts'

export const norm = (text: unknown): string =>
  String(text ?? '')
    .toLowerCase()
    .replace(/[^a-z0-9#]/g, '')

export const loose = (text: unknown): string => norm(text).replaceAll('#', '')

/** Of the column that names the drawing. */
export const DRAWING = /drawing|\bdwg\b|\biso\b|isometri[ck]/i

/** Signs that stand for a word in every language. */
const SIGNS: [RegExp, string][] = [
  // In a sentence, the first is a Spanish article and the second a source.
  [/^(?:las|kaynak|cord[oó]ne?|cordão)$/i, 'weld'],
  [/^[st](?= ?[([]?mm[)\]]?$)/i, 'thickness'],
  [/^da(?= ?[([]?mm[)\]]?$)/i, 'outside diameter'],
]

export const withSigns = (text: string): string =>
  SIGNS.reduce((english, [sign, word]) => english.replace(sign, word), text)

const ofHeadings = translator('fields', 'forms')
const ofForms = translator('forms', 'fields')

/** "焊口号 Joint No." and "Дата сварки / Weld date" say themselves what they are in English. */
const OTHER_SCRIPT =
  /[\p{Script=Han}\p{Script=Hangul}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Cyrillic}\p{Script=Thai}\p{Script=Arabic}]+/gu

const withoutOtherScript = (heading: string): string =>
  // But "溶接No." needs its first word.
  /[a-z]{2}/i.test(heading.replace(/no\.?$/i, ''))
    ? heading.replace(OTHER_SCRIPT, ' ').replace(/^[\s/.,]+|\s+(?=\s)/g, '')
    : heading

export const inEnglish = (heading: string): string => withSigns(ofHeadings(withoutOtherScript(heading)))

export const formInEnglish = (label: string): string => withSigns(ofForms(label))

/** Exports of other programs have "WelderStamp", "last_weld_date" and "weld.number". */
export const parted = (heading: string): string =>
  /^\w+(?:\.\w{2,})*$/.test(heading) ? heading.replace(/(?<=[a-z]{2})(?=[A-Z][a-z])|[_.]/g, ' ') : heading
