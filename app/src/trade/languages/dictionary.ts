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

/** Looks in a text of small letters without accents for what begins at that place. */
type LookUp = (plain: string, index: number) => Found | undefined

interface Phrase extends Meaning {
  phrase: string
  /** Its first two letters: so few phrases are tried at each word. */
  beginning: string
}

export const phrasesOf = (words: Words, isAnswer: boolean): Phrase[] =>
  Object.entries(words).flatMap(([english, all]) =>
    all
      .split(', ')
      .flatMap(choicesOf)
      .map(phrase => ({
        phrase,
        english,
        isAnswer,
        beginning: /^.\p{L}?/u.exec(withoutAccents(phrase.replace(/^-/, '')))![0],
      })),
  )

/** "solda(dor|gem)?" is "soldador", "soldagem" or "solda". */
export function choicesOf(words: string): string[] {
  const [, before, choices, isOptional, after] = /^(.*?)\(([^()]*)\)(\??)(.*)$/.exec(words) ?? []
  if (choices === undefined) return [words.trim()]
  return [...choices.split('|'), ...(isOptional ? [''] : [])].flatMap(choice => choicesOf(before + choice + after))
}

export function dictionaryOf(all: readonly Phrase[]): LookUp {
  // Of two that fit, the longer one counts.
  const phrases = all.toSorted((one, other) => other.phrase.length - one.phrase.length)
  const isNumbered = ({ phrase }: Phrase) => phrase.startsWith('#')
  const numbered = lookUpAmong(phrases.filter(isNumbered))
  const whole = remember((letters: string) =>
    lookUpAmong(phrases.filter(phrase => !isNumbered(phrase) && letters.startsWith(phrase.beginning))),
  )
  const endings = lookUpAmong(
    phrases.filter(({ phrase }) => phrase.startsWith('-')),
    `${LETTER}{3,}?`,
  )
  return (plain, index) =>
    numbered(plain, index) ?? whole(plain.slice(index, index + 2))(plain, index) ?? endings(plain, index)
}

/** `skipped`: what may stand before them. */
function lookUpAmong(phrases: readonly Phrase[], skipped = ''): LookUp {
  if (phrases.length === 0) return () => undefined
  const patterns = phrases.map(({ phrase }) => `(${patternOf(phrase)})`)
  const pattern = new RegExp(`(${skipped})(?:${patterns.join('|')})`, 'y')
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
const NUMBER = '(?:n(?:[°ºo.]*|r|ro|um|umero|umer|ummer|umarasi)|№|номер|cislo|c(?=\\.)|szama?)\\.?'

const patternOf = (phrase: string): string =>
  withoutAccents(phrase.replace(/^-|-$/g, '').replace(/[äöü]/g, '$&~'))
    .replace(new RegExp(`(?<= )(?:(?:${SMALL}) |[dl]')`, 'g'), '')
    .replaceAll('.', '\\.')
    .replaceAll('~', 'e?')
    .replaceAll('ß', '(?:ß|ss)')
    .replaceAll('*', `${LETTER}*`)
    .replaceAll("'", "['’]")
    .replace(/ ?# ?| /g, gapPattern) + (phrase.endsWith('-') ? '' : `(?!${LETTER})${PLURAL}`)

/** "Naht-Nr." is also written "Nahtnr.", and "№ стыка" without a blank. */
const gapPattern = (gap: string): string =>
  gap === ' '
    ? `${PLURAL}[ -]{1,2}${ARTICLES}`
    : `${gap.startsWith(' ') ? '[ -]?' : ''}${NUMBER}${gap.endsWith(' ') ? `(?: |(?<!${LETTER}))${ARTICLES}` : ''}`

/** As many letters as before, all of them small. */
export const withoutAccents = (text: string): string => text.replace(/[^\0-\x7f]/g, plainLetter).toLowerCase()

const plainLetter = remember((letter: string): string => {
  const plain = OTHER_LETTERS[letter] ?? letter.normalize('NFD').replace(/\p{M}/gu, '')
  return plain.length === 1 ? plain : letter
})

const OTHER_LETTERS: Record<string, string> = { ł: 'l', Ł: 'l', ı: 'i', đ: 'd', Đ: 'd' }
