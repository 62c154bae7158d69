// Finds in a text what the languages' lists have.
import { remember } from '../../base/kernel/common/remember.ts'
import type { Words } from './language.ts'

interface Meaning {
  english: string
  isAnswer?: boolean
}

interface Found extends Meaning {
  start: number
  end: number
}

/** Looks in a text of small letters without accents for what begins with the word at that place. */
type LookUp = (plain: string, index: number) => Found | undefined
type Dictionary = (plain: string, index: number, word: string) => Found | undefined

interface Phrase extends Meaning {
  phrase: string
  /** Its first letters, which every spelling has: so hardly any phrase is tried at a word of another language. */
  beginning: string
}

export const phrasesOf = (words: Words, isAnswer: boolean): Phrase[] =>
  Object.entries(words).flatMap(([english, all]) =>
    all
      .split(', ')
      .flatMap(choicesOf)
      .map(phrase => ({ phrase, english, isAnswer, beginning: beginningOf(phrase) })),
  )

const MOST_LETTERS = 4

/** "pru" of "prüfung", which may be written "pruefung". */
const beginningOf = (phrase: string): string =>
  inPlainLetters(/^-?(.(?:(?<![äöü])[^\P{L}ß])*)/u.exec(phrase)![1]!).slice(0, MOST_LETTERS)

/** "solda(dor|gem)?" is "soldador", "soldagem" or "solda". */
export function choicesOf(words: string): string[] {
  const [, before, choices, isOptional, after] = /^(.*?)\(([^()]*)\)(\??)(.*)$/.exec(words) ?? []
  if (choices === undefined) return [words.trim()]
  return [...choices.split('|'), ...(isOptional ? [''] : [])].flatMap(choice => choicesOf(before + choice + after))
}

export function dictionaryOf(all: readonly Phrase[]): Dictionary {
  // Of two that fit, the longer one counts.
  const lengthOf = ({ phrase }: Phrase) => phrase.replace(/^-|[-*]$/g, '').length
  const phrases = all.toSorted((one, other) => lengthOf(other) - lengthOf(one))
  const numbered = phrases.filter(({ phrase }) => phrase.startsWith('#'))
  const others = phrases.filter(phrase => !numbered.includes(phrase))
  const byInitial = Map.groupBy(others, ({ beginning }) => beginning.charAt(0))
  const behindNumber = lookUpAmong(numbered, '', NUMBER_BEFORE)
  const beginningWith = remember((letters: string) =>
    lookUpAmong((byInitial.get(letters.charAt(0)) ?? []).filter(({ beginning }) => letters.startsWith(beginning))),
  )
  const endings = lookUpAmong(
    others.filter(({ phrase }) => phrase.startsWith('-')),
    `(?:[぀-퟿]+?|${LETTER}{3,}?)`,
  )
  return (plain, index, word) =>
    behindNumber(plain, index) ?? beginningWith(word.slice(0, MOST_LETTERS))(plain, index) ?? endings(plain, index)
}

const NOTHING: LookUp = () => undefined

/** `skipped`: what may stand before them. `begun`: what they all begin with. */
function lookUpAmong(phrases: readonly Phrase[], skipped = '', begun = ''): LookUp {
  if (phrases.length === 0) return NOTHING
  const patterns = phrases.map(({ phrase }) => `(${patternOf(phrase)})`)
  const pattern = new RegExp(`(${skipped})${begun}(?:${patterns.join('|')})`, 'y')
  return (plain, index) => {
    pattern.lastIndex = index
    const found = pattern.exec(plain)
    if (!found) return undefined
    const [all, before = '', ...groups] = found
    const { english, isAnswer } = phrases[groups.findIndex(group => group !== undefined)]!
    return { english, isAnswer, start: index + before.length, end: index + all.length }
  }
}

/** Of any script; what is looked up has no capitals and no accents. */
const LETTER = '[a-zß-öø-ɏͰ-῿぀-퟿]'

const SMALL = 'd[aeiou]s?|die|de[ilmnr]|dell[ao]|l[aeo]s?|[ei]l|van'
const ARTICLES = `(?:(?:${SMALL}) |[dl]['’] ?)*`
/** "Soudeur(s)" */
const PLURAL = '(?:\\(e?s\\))?'
const NUMBER = `(?:${[
  'n(?::o|[°ºo.]*|r|ro|um|umero|umer|ummer|umarasi|umurs|umeris|omor|ombor)|№|номер|αρ(?:ιθμος)?|νο',
  'c(?=\\.)|cislo|sz(?:ama?|(?=\\.))|br(?=\\.)|broj|бр(?=\\.)|број|st(?=\\.)|stevilka',
].join('|')})\\.?`

/** "Nr spoiny", and "№стыка" without a blank. */
const NUMBER_BEFORE = `${NUMBER}(?: |(?<!${LETTER}))${ARTICLES}`
/** "Naht-Nr.", "Nahtnr." */
const NUMBER_BEHIND = `[ -]?${NUMBER}`
const GAP = `${PLURAL}[ -]{1,2}${ARTICLES}`

/** Without the number that it begins with. */
const patternOf = (phrase: string): string =>
  inPlainLetters(phrase.replace(/^-|-$/g, '').replace(/[äöü]/g, '$&~'))
    .replace(new RegExp(`(?<= )(?:(?:${SMALL}) |[dl]')`, 'g'), '')
    .replace(/^# /, '')
    .replaceAll('.', '\\.')
    .replaceAll('~', 'e?')
    .replaceAll('ß', '(?:ß|ss)')
    .replaceAll('*', `${LETTER}*`)
    .replaceAll("'", "['’]")
    .replace(/ #| /g, gap => (gap === ' ' ? GAP : NUMBER_BEHIND)) +
  (phrase.endsWith('-') ? '' : `(?!${LETTER})${PLURAL}`)

/** As many letters as before, all of them small. */
export const inPlainLetters = (text: string): string => text.replace(/[^\0-\x7f]/g, plainLetter).toLowerCase()

const plainLetter = remember((letter: string): string => {
  const plain = OTHER_LETTERS[letter] ?? letter.normalize('NFD').replace(/\p{M}/gu, '')
  return plain.length === 1 ? plain : letter
})

const OTHER_LETTERS: Record<string, string> = { ł: 'l', Ł: 'l', ı: 'i', đ: 'd', Đ: 'd' }
