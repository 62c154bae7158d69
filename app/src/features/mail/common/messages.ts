// What e-mails tell of themselves: who wrote, whether we have them already, and who owes the next one.
import type { Day } from '../../../base/kernel/common/records.ts'
import { plainOrder, withoutAccents } from '../../../base/kernel/common/text.ts'
import type { MailRecord } from './records.ts'

/** The address in "Ann Lee <Ann@client.example>", in small letters; empty without one. */
export function addressIn(text: string): string {
  const inBrackets = /<([^<>]+)>/.exec(text)?.[1] ?? ''
  const address = /[\w.+-][\w.+'-]*@[\w-]+(?:\.[\w-]+)+/
  return (address.exec(inBrackets) ?? address.exec(text))?.[0].toLowerCase() ?? ''
}

type Identity = Pick<MailRecord, 'subject' | 'from' | 'date' | 'messageId'>

/** That of a letter only tells where its copy lies, and each upload makes another copy. */
const idOf = ({ messageId = '' }: Identity): string => (messageId.startsWith('doc:') ? '' : messageId)

/** By their ids, else by subject, sender and minute. */
export function isSameMail(a: Identity, b: Identity): boolean {
  if (idOf(a) && idOf(b)) return idOf(a) === idOf(b)
  return (
    a.subject === b.subject &&
    a.from.toLowerCase() === b.from.toLowerCase() &&
    a.date.slice(0, 16) === b.date.slice(0, 16)
  )
}

/** How mail programs begin the subjects of what they answer while their user is away, without accents. */
const AWAY_WORDS = [
  'auto(?:matic|mated)?[ -]?(?:reply|response)',
  'out of (?:the )?office',
  'abwesenheitsnotiz',
  'automatische antwort',
  'reponse automatique',
  'respuesta automatica',
  'resposta automatica',
  'risposta automatica',
  'automatisch antwoord',
  'automatisk svar',
  'automatiskt svar',
  'autosvar',
]
/** "Out of Office AutoReply: Repair" */
const AWAY = new RegExp(`^(?:${AWAY_WORDS.join('|')})\\b[^:]{0,20}(?::|$)`, 'i')

/** `submitted` is the header "Auto-Submitted". A system that writes "auto-generated" may pass on somebody's answer. */
export const isAutoReply = (subject: string, submitted = ''): boolean =>
  /^\s*auto-replied/i.test(submitted) || AWAY.test(withoutAccents(subject.trim()))

export interface Waiting {
  /** Nobody on an empty thread. */
  who: 'us' | 'client' | ''
  since: Day
}

export function waitingOn(thread: readonly Pick<MailRecord, 'dir' | 'date'>[]): Waiting {
  const last = thread.toSorted((a, b) => plainOrder(a.date, b.date)).at(-1)
  return last ? { who: last.dir === 'in' ? 'us' : 'client', since: last.date.slice(0, 10) } : { who: '', since: '' }
}

const LINES_QUOTED = 200

/** What stands below a reply. */
export function quoted({ from, date, subject, text }: Pick<MailRecord, 'from' | 'date' | 'subject' | 'text'>): string {
  const head = [`From: ${from}`, `Sent: ${date.replace('T', ' ').slice(0, 16)}`, `Subject: ${subject}`]
  const lines = ['-----Original Message-----', ...head, '', ...text.split('\n').slice(0, LINES_QUOTED)]
  return `\n\n${lines.join('\n')}`
}
