// Puts what papers of other countries say into English, so that each reader needs to know one language.
//
//   const inEnglish = translator('fields')
//   inEnglish('Nº de la soldadura: FW-12')   → 'weld no: FW-12'
//
// Each language has a file beside this one; language.ts tells how its words are written there.
import { choicesOf, dictionaryOf, inPlainLetters, phrasesOf } from './dictionary.ts'
import type { Language } from './language.ts'
import { LANGUAGES } from './languages.ts'

type Subject = Exclude<keyof Language, 'months'>

/** `subjects`: what the text is about. Where two of them have the same word, the first one's meaning holds. */
export function translator(...subjects: Subject[]): (text: string) => string {
  const phrases = () =>
    subjects.flatMap(subject => LANGUAGES.flatMap(language => phrasesOf(language[subject] ?? {}, subject === 'forms')))
  let lookUp: ReturnType<typeof dictionaryOf> | undefined
  return text => {
    lookUp ??= dictionaryOf(phrases())
    return translated(text, lookUp)
  }
}

/**
 * A pattern of what all languages call it on certificates of mills, for readers that must see a label where it stands:
 * "colada|corrida|coul[ée]e" for a heat.
 */
export const namesAbroad = (english: string): string =>
  LANGUAGES.flatMap(({ mills }) => mills?.[english]?.split(', ') ?? [])
    .flatMap(choicesOf)
    .map(word => word.replace(/[à-žđł]/g, letter => `[${letter}${inPlainLetters(letter)}]`))
    .join('|')

/** Or a code such as AR-DMOS-017 or RX 25 0317, which stays. Words end somewhere: else each one found in a long run of letters searches the whole rest. */
const WORD =
  /(?<!\S)(?<code>(?=\S*\d)[\p{Lu}\d]+(?:[-_./][\p{Lu}\d]+)+|\p{Lu}{1,4} \d\d \d{3,4})(?![^\s,;:)])|[\p{L}№⌀][\p{L}\p{M}]{0,99}/gu

function translated(text: string, lookUp: ReturnType<typeof dictionaryOf>): string {
  const written = text
    .normalize('NFC')
    .replace(/[！-～]/g, narrow)
    .replace(SPACED, word => word.replaceAll(' ', ''))
  const plain = inPlainLetters(written)
  let english = ''
  let at = 0
  let label = ''
  WORD.lastIndex = 0
  for (let word = WORD.exec(written); word; word = WORD.exec(written)) {
    const found = word.groups!.code ? undefined : lookUp(plain, word.index, plain.slice(word.index, WORD.lastIndex))
    if (!found) continue
    const [before, words] = [written.slice(at, found.start), written.slice(found.start, found.end)]
    const isName = (found.isAnswer && isSurname(before, words)) || isNamed(label + before, words)
    english += before + (isName ? words : apart(before, found.english, plain[found.end]))
    label = found.english
    at = WORD.lastIndex = found.end
  }
  return english + written.slice(at)
}

/** "합 격", "総 合 判 定" */
const SPACED =
  /(?<!\S)(?:[\p{Script=Hangul}\p{Script=Han}\p{Script=Katakana}] ){1,7}[\p{Script=Hangul}\p{Script=Han}\p{Script=Katakana}](?!\S)/gu

/** "图号：12" has a colon as wide as its letters. */
const narrow = (sign: string): string => String.fromCharCode(sign.charCodeAt(0) - 0xfee0)

/** "Ultraschallprüfbericht" becomes several words. */
const apart = (before: string, english: string, next = ''): string =>
  `${/\p{L}$/u.test(before) ? ' ' : ''}${english}${/\p{L}/u.test(next) ? ' ' : ''}`

/** "Fabien Montante", but not "Vertical Ascendente" */
const isSurname = (before: string, words: string): boolean =>
  /(?<!\p{L})(?!Vertical|VERTICAL)\p{Lu}\p{L}+ $/u.test(before) && ONE_NAME.test(words)

/** "Name: Maria Corona" is no cap, and "Name   Mark Rohr" no pipe. */
const isNamed = (before: string, words: string): boolean =>
  /(?:: *|[Nn]ame {2,})(?!Vertical|VERTICAL)\p{Lu}\p{L}+ (?:\p{Lu}[\p{L}.]* ){0,2}$/u.test(before.slice(-60)) &&
  ONE_NAME.test(words)

const ONE_NAME = /^\p{Lu}\p{L}+$/u
