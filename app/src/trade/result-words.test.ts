/*
 * Feeds the wordings of weld logs in many languages to `normResult` and checks which of the four
 * results comes back. Each wording is first put into English, then its verdict words are weighed
 * together: a repair makes the last verdict other than "repair" decide, otherwise one rejection
 * outweighs any acceptance. Doubtful wording turns an acceptance into pending, or into a reject
 * where a repair is mentioned.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { ExamResult } from './result-words.ts'
import { normResult } from './result-words.ts'

test('words become the result that they mean, and a doubtful weld is never accepted', () => {
  // The keys are the expected results, and the `Record` type demands a list for each member of
  // `ExamResult`. "Not acceptable; repaired" yields reject, then repaired, and the last one makes
  // it "Repaired - Accept"; "Repaired - rejected again" ends on reject. "Repair" alone leaves no
  // outcome at all and so counts as a reject. "2 of 3 films accepted" does contain an acceptance,
  // but the count marks it as doubtful, so it stays pending.
  const results: Record<ExamResult, string[]> = {
    Accept: [
      'Accepted',
      'acc.',
      'A',
      'PASS',
      'ok',
      'Sat.',
      'NRI',
      'good',
      'Accepted, report RT-12',
      'No rejectable indications',
      ...['i. O.', 'iO', 'o.B.', 'in Ordnung', 'erfüllt', 'e', 'Conforme', 'godkänt', 'vastab nõuetele'],
      'EJ accepted',
    ],
    Reject: [
      ...['Rejected', 'R', 'fail', 'Unsatisfactory', 'REJ / see report 3', 'Accepted film 1, rejected film 2'],
      ...['n.i.O.', 'niO', 'nicht i.O.', 'nicht in Ordnung', 'nicht erfüllt', 'nicht bestanden', 'ne'],
      ...['UYGUN DEĞİL', 'kabul edilmedi', 'ei hyväksytty', 'nu este admis', 'no se cumple'],
      ...['do naprawy', 'Oprava', 'вырезать'],
      ...['не допустимо', 'icke godkänd', 'ei hyv.', 'tidak dapat diterima', 'No conforme'],
      ...['niezgodny', 'nie dopuszczalna', 'nie jest akceptowany', 'nevyhovuje'],
      ...['unzulässig', 'No es aceptable', 'non è conforme', "n'est pas acceptable", 'não foi aprovado'],
      ...['Unacceptable', 'Not OK', 'not yet accepted', 'no good', 'Non-acceptable', 'no longer acceptable'],
      ...['niet OK', 'ej godkänd', 'not considered acceptable', 'repaired, awaiting RT', 'Accepted: No', 'cut out'],
      ...['C/O', 'CO', 'RW', 'R1 rejected'],
      ...[
        'Reject - repair required',
        'Repair',
        'to be repaired',
        'not repaired',
        'Repaired - rejected again',
        'Repair not accepted',
      ],
    ],
    'Repaired - Accept': [
      ...['ACC (R1)', 'R2 accepted', 'OK after R1'],
      ...['Repaired - Accept', 'repaired', 'Rep. OK', 'Accept after repair', 'Rejected, repaired, accepted'],
      ...['Akceptowana po naprawie', 'Not acceptable; repaired', 'conforme après réparation', 'reparado, aceptado'],
    ],
    '': [
      ...[
        '',
        'later',
        'pending',
        'N/A',
        'Accepted: N/A',
        'n.a.',
        'N/R',
        'R/S',
        '--',
        'see report RT-1',
        'awaiting a report',
        'broken film',
        'Positive',
        'negative',
      ],
      ...[
        '2 of 3 films accepted',
        'Accepted (superseded)',
        'accepted in error',
        'unable to accept',
        'far from acceptable',
      ],
      ...['Acceptable?', 'to be accepted', 'exceeds acceptable limits', 'nicht ganz erfüllt', 'bedingt zulässig'],
    ],
  }
  for (const [result, texts] of Object.entries(results)) {
    for (const text of texts) assert.equal(normResult(text), result, text)
  }
  // A missing result is pending, just like empty text.
  assert.equal(normResult(undefined), '')
})
