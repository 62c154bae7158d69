// Letters, printed e-mails, transmittals and RFI forms join the thread of the record that they name, as e-mails do.

import { today, validDate } from '../../../base/kernel/common/days.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { type LetterReading, parseLetter } from '../../../papers/readers/correspondence/letter.ts'
import type { ReadDocument } from '../../../papers/readers/document.ts'
import { asPages } from '../../../papers/readers/sheets/as-pages.ts'
import { dayOrder } from '../../intake/window/day-order.ts'
import { takeDocuments } from '../../intake/window/kinds.ts'
import type { ClientItemRecord } from '../../quality/common/records.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { countAnswers, withAnswer } from '../common/answers.ts'
import { asMail, type LetterMail } from '../common/letter-mail.ts'
import { answerDue } from './client-items.ts'
import { isOurs } from './our-names.ts'
import { type Entry, takeMails } from './take-mails.ts'
import { openThread } from './thread-block.ts'

/** An RFI is there before the letters about it. */
const ORDER = { RFI: 0, TQ: 0, Transmittal: 1, Letter: 2, Email: 3 }

/** With a `key` they join that thread, as e-mails do. */
export function takeLetters(documents: readonly ReadDocument[], key?: string, isInView = false): void {
  const failed = documents.flatMap(({ file, error }): Entry[] => (error ? [{ ok: false, source: file, error }] : []))
  takeMails([...failed, ...lettersToMail(documents.filter(({ error }) => !error))], key, isInView)
}

/** Forms whose number the project does not know yet open an item of their own. */
function lettersToMail(documents: readonly ReadDocument[]): LetterMail[] {
  const knownWelds = pWelds()
  const { isDayFirst } = dayOrder(documents)
  const letters = documents
    .map(document => {
      const { text, layout } = asPages(document)
      return { document, letter: parseLetter(text, { knownWelds, layout, isDayFirst }) }
    })
    .sort(
      ({ letter: a }, { letter: b }) =>
        ORDER[a.kind] - ORDER[b.kind] || plainOrder(a.date, b.date) || plainOrder(a.responded, b.responded),
    )
  const changed: ClientItemRecord[] = []
  const mails = letters.map(({ document, letter }) => {
    const mail = asMail(letter, document)
    const taken = mayWrite('client') ? takeForm(letter) : undefined
    if (!taken) return mail
    const { item, isAnswer } = taken
    changed.push(item)
    if (!isAnswer) return mail
    const answers = countAnswers(item.response)
    if (answers > 1) showFailure(`${item.ref} has another answer now. The former one stands below it.`)
    // Else it would count as the same message as the question, or as the answer before.
    return { ...mail, subject: `${answers > 1 ? `Answer ${answers}` : 'Answered'}: ${mail.subject}` }
  })
  if (changed.length > 0) commit(...changed)
  return mails
}

/** Opens an item for a new number; a copy that comes back with its answer, or with another one, settles the item. */
function takeForm(letter: LetterReading): { item: ClientItemRecord; isAnswer: boolean } | undefined {
  const { kind, ref, response, responded } = letter
  if ((kind !== 'RFI' && kind !== 'TQ') || !ref) return undefined
  const known = mine('client').find(item => item.ref.toLowerCase() === ref.toLowerCase())
  if (!known) {
    const item = itemOf(letter)
    db.client.push(item)
    return { item, isAnswer: false }
  }
  const isOlder = validDate(responded) && validDate(known.responded) && responded < known.responded
  const answers = response && !isOlder && withAnswer(known.response, response, responded || today())
  if (!answers) return undefined
  const answered = { response: answers, responded: responded || known.responded, status: 'Closed' }
  return { item: Object.assign(known, answered), isAnswer: true }
}

function itemOf(letter: LetterReading): ClientItemRecord {
  const { ref, subject, question, response, responded, body, from, replyBy, welds = [] } = letter
  const date = validDate(letter.date) ? letter.date : today()
  return {
    id: uid(),
    projectId: proj().id,
    ref,
    type: 'RFI',
    origin: isOurs(from) ? 'Us' : 'Client',
    subject: subject || question.slice(0, 90),
    from,
    date,
    details: [question || body, welds.length > 0 && `Welds: ${welds.join(', ')}`].filter(Boolean).join('\n\n'),
    due: validDate(replyBy) ? replyBy : answerDue(date),
    responded,
    response,
    // One that comes with its answer waits for none.
    status: response ? 'Closed' : 'Open',
  }
}

export function installLetters(): void {
  takeDocuments('letter', {
    name: 'letter or transmittal',
    title: 'Add letters',
    take: documents => takeLetters(documents, openThread(), true),
    isFiled: true,
  })
}
