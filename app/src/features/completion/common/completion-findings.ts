// A system that was certified as complete, and is so no more.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { inSentence } from '../../../base/kernel/common/text.ts'
import type { SystemCompletionRecord } from './records.ts'
import { blocking, type SystemCheck } from './systems.ts'

/** Whoever accepted exceptions knows that something is open. */
export function* completionFlags(
  records: readonly SystemCompletionRecord[],
  statusOf: (system: string) => Steps<SystemCheck[]>,
): Steps<QcFlag[]> {
  const flags: QcFlag[] = []
  for (const { system, mc } of records) {
    // A certificate without a list of exceptions goes on to the check, since undefined > 0 is
    // false. Skipping comes first, so that no status is worked out in vain.
    if (!mc || mc.exceptions?.length > 0) continue
    // Asking for "mc" leaves out the B punch, which holds up only the handover. The yield* hands
    // on the pauses of statusOf and then takes its checks.
    const open = blocking(yield* statusOf(system), 'mc').map(
      ({ label, open }) => `${inSentence(label)} (${open.length.toLocaleString('en')})`,
    )
    const message = `System ${system} has an MC certificate (${mc.date}) but now shows open items: ${open.join(', ')}`
    if (open.length > 0) flags.push({ severity: 'medium', category: 'Mechanical completion', view: 'mc', message })
  }
  return flags
}
