// Documents and the team's files may lie on a network drive, and one that is gone leaves a look at it unanswered for
// minutes. Whoever asked is told after a while, and the app goes on.
import { inTurns } from '../common/turns.ts'

const SILENT_MS = 10_000

/** A look without an answer holds one of the few threads that work on files, so that the next one waits for its end. */
const inTurn = inTurns()
let answers = 0

const aWhile = () => new Promise<void>(resolve => void setTimeout(resolve, SILENT_MS).unref())

/** Fails when the folder does not answer. */
export async function answered<Answer>(look: () => Promise<Answer>): Promise<Answer> {
  const answer = inTurn(() => look().finally(() => answers++))
  for (let before = -1; before !== answers; ) {
    before = answers
    const first = await Promise.race([answer.then(value => ({ value })), aWhile()])
    if (first) return first.value
  }
  throw new Error('The folder on the network does not answer. Check the connection and try again.')
}
