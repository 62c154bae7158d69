// Who wrote a letter, to whom and when, where no label says so: from its head, its address and its signature.
import type { Day } from '../../../base/kernel/common/records.ts'
import { dateLike } from '../dates.ts'
import { isClosing, SALUTATION } from './closings.ts'
import type { LetterKind } from './letter-kind.ts'
import { dateIn, firstCell } from './lines.ts'

/** Lines that name other letters, whose dates are older than the letter's own: "2. L-20-011 dated 3 March 2025". */
const QUOTES = /\b(?:dated|refs?|reference|letter|your|by|due)\b|^\d{1,2}[.)]\s\S*[a-z]\S*\s/i

const isDateLine = (line: string): boolean => line.length < 40 && dateIn(line) !== '' && !QUOTES.test(line)

/** A line that speaks of another letter or of a day to come: "Your ref. L-20-011   3 March 2025". */
const OF_OTHERS = /\b(?:your|dated|letter|due|by)\b|^\d{1,2}[.)]\s/i

const cellsOf = (line = ''): string[] =>
  line
    .split(/\s{3,}|\t/)
    .map(cell => cell.trim())
    .filter(Boolean)

/** The letter's number may stand beside its date. */
const dateCell = (line = ''): string =>
  OF_OTHERS.test(line) && !/\bour ref/i.test(line) ? '' : (cellsOf(line).find(isDateLine) ?? '')

/** The line with the letter's own date, which stands alone; the stamp "RECEIVED / MAR 19 2026" is the addressee's. */
const dateLineAt = (lines: string[]): number =>
  lines.findIndex((line, at) => dateCell(line) && !/received/i.test(`${lines[at - 1] ?? ''} ${line}`))

/** A code alone on its line: "RA-11-052". A number without letters or hyphens is a post code. */
export const isLetterNumber = (line: string): boolean =>
  /^(?=\S*\d)(?=\S*[A-Z/-])[A-Z0-9][\w./-]{2,29}$/i.test(line) && !dateLike(line) && !/^[A-Z]{1,2}\d{1,2}$/.test(line)

/** The letter's own number, when it stands without a label next to the date. */
export function numberByDate(text: string): string {
  const cells = text.split('\n', 40).flatMap(cellsOf)
  const date = dateLineAt(cells)
  if (date < 0) return ''
  const behind = cells[date]!.split(dateLike(cells[date]!)).at(-1)
  return [behind, cells[date - 1], cells[date + 1]].map(numberIn).find(Boolean) ?? ''
}

const numberIn = (cell = ''): string => {
  const number = cell.trim().replace(/^(?:no|nr|ref)\b\.?:? ?/i, '')
  return isLetterNumber(number) ? number : ''
}

/** The date near the top; it may stand close behind the letter's number: "Ref: L-24-118 Date: 14.05.2024". */
export function dateAtTop(text: string): Day {
  const lines = text.split('\n', 15).map(line => line.trim())
  const beside = lines.map(line => /\bdate ?: ?(.{6,30})/i.exec(line)?.[1]).find(Boolean)
  return dateIn(dateCell(lines[dateLineAt(lines)])) || dateIn(beside)
}

/** The addressee and whose attention the letter is for. */
export function addressee(
  kind: LetterKind,
  { to, attention, subject }: { to: string; attention: string; subject: string },
  text: string,
): string {
  // "Kimball Engineering – Attn: R. Valdez"
  if (/ [–—-]$/.test(to) && attention) return `${to.slice(0, -2)}, Attn: ${attention}`
  if (to || kind !== 'Letter') return to || attention
  const [company, greeted] = addressAboveDate(text)
  if (greeted) return [company, `Attn: ${greeted}`].filter(Boolean).join(', ')
  const below = firstAddressLine(text)
  // The letterheads of some companies have an address for each of their offices.
  const address = (below === subject ? '' : below) || secondAddress(text)
  const person = attention || (/^[^\S\n]*att(?:n|ention)\b[.: ]*(\S.*)/im.exec(text)?.[1] ?? '').trim()
  return [address, person && (address ? `Attn: ${person}` : person)].filter(Boolean).join(', ')
}

/** In Germany the address stands above the date: there is the name that the letter greets, its company before it. */
function addressAboveDate(text: string): string[] {
  const lines = text.split('\n', 40).map(line => line.trim())
  const greeting = lines.find(line => SALUTATION.test(line)) ?? ''
  const name = /^dear (?:\p{L}+\.? )+([\p{L}'’-]{3,})[,:]?$/iu.exec(greeting)?.[1]
  const above = lines.slice(0, dateLineAt(lines) + 1)
  // The letter's references can stand beside the address.
  const cells = above.map(line => firstCell(line))
  const at = name ? cells.findLastIndex(cell => cell.endsWith(name)) : -1
  return at > 0 ? [cells[at - 1]!, cells[at]!] : []
}

/** British letters have the sender's address first, then the addressee's, each with its post code, then the day. */
function secondAddress(text: string): string {
  const lines = text.split('\n', 40).map(line => line.trim())
  const above = lines.slice(0, Math.max(dateLineAt(lines), 0)).filter(Boolean)
  const [first = -1, second] = above.flatMap((line, at) => (ADDRESS_END.test(line) ? at : []))
  return second === undefined ? '' : above[first + 1]!
}

/** An address stands between the letter's date and its subject. */
function firstAddressLine(text: string): string {
  const lines = text.split('\n', 40).map(line => line.trim())
  const date = dateLineAt(lines)
  if (date < 0) return ''
  const below = lines.slice(date + 1)
  const subject = below.findIndex(line => /^(?:subject|re)\b/i.test(line) || SALUTATION.test(line))
  const isOther =
    /^(?:att(?:n|ention)|(?:our|your)\s+ref|ref(?:erence)?|by|via|certified|registered|overnight|(?:serial )?letter no)\b/i
  return (
    below
      .slice(0, subject < 0 ? undefined : subject)
      .find(line => line && !isOther.test(line) && !isLetterNumber(line)) ?? ''
  )
}

/** The last lines of an address: "Washington, DC 20555", "AB55 4XY". */
export const ADDRESS_END =
  /\b[A-Z]{2}\.?,?\s+\d{5}(?:-\d{4})?$|\b[A-Z]\d[A-Z]\s?\d[A-Z]\d$|\b[A-Z]{1,2}\d{1,2}[A-Z]?\s\d[A-Z]{2}$/

const EMAIL_ADDRESS = /[\w.+'-]{1,64}@[\w-]{1,63}(?:\.[\w-]{1,63})+/

const NO_SIGNATURE =
  /^-{3}|original message|^(?:cc\b|copy to|encl|attach|page \d|\/[a-z ]{1,5}\/|(?:original |electronically )?signed\b|[A-Z]{2,4}[/:][a-z]{2,3}$)/i

/** "Jane Roe, Larkfield Energy <jane.roe@larkfield.example>", from the lines below the closing words. */
export function sender(kind: LetterKind, message: string): string {
  const lines = message.split('\n').map(line => line.trim())
  const closing = lines.findIndex(isClosing)
  if (closing < 0) return ''
  const company = kind === 'Letter' ? letterhead(message) : ''
  const signature = lines
    .slice(closing + 1)
    // Beside the name a second signature may stand.
    .map(line => firstCell(line))
    .filter(line => /[a-z]{2}/i.test(line) && line.toUpperCase() !== company.toUpperCase() && !NO_SIGNATURE.test(line))
    .slice(0, 6)
  const onBehalfOf = signature.map(line => /^for(?: and on behalf of)? (.+)/i.exec(line)?.[1]).find(Boolean)
  const [name, , third = ''] = signature.filter(line => !/^for /i.test(line))
  if (!name) return onBehalfOf ?? company
  const firm = onBehalfOf ?? (/@|\d{3}/.test(third) ? '' : third)
  const email = EMAIL_ADDRESS.exec(signature.join(' '))?.[0]
  const from = [name, firm || company].filter(Boolean).join(', ')
  return email ? `${from} <${email}>` : from
}

/** The company above the date; without one the first lines are the addressee's. */
function letterhead(text: string): string {
  const lines = text.split('\n', 15).map(line => line.trim())
  const date = lines.findIndex(line => dateLike(line))
  const above = lines.slice(0, date < 0 ? undefined : date + 1)
  return firstCell(above.find(line => line && !dateLike(line) && !isLetterNumber(line)))
}
