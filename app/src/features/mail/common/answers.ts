// What was answered to a question, the newest on top: work may have begun by an answer that changed since.
import type { Day } from '../../../base/kernel/common/records.ts'

/** Heads an answer that no longer holds. */
const FORMER = /\n\nAnswer until \d{4}-\d\d-\d\d: /

/** Nothing when the answer, or one that holds no longer, was the same before: papers come twice, and in any order. */
export function withAnswer(answers: string, answer: string, day: Day): string | undefined {
  if (!answers) return answer
  const isKnown = answers.split(FORMER).some(one => wordsOf(one) === wordsOf(answer))
  return isKnown ? undefined : `${answer}\n\nAnswer until ${day}: ${answers}`
}

/** How many there were. */
export const countAnswers = (answers: string): number => answers.split(FORMER).length

/** Scans and mail programs break lines and set stops their own way. */
const wordsOf = (answer: string): string =>
  answer
    .replace(/^client: /i, '')
    .replace(/[\s.,;:]+/g, ' ')
    .trim()
    .toLowerCase()
