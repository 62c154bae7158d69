// All that nonconformance reports add to the window.
import { installNcrDemo } from './ncr-demo.ts'
import { installNcrThread } from './ncr-mail.ts'
import { installNcrReport } from './ncr-report.ts'
import { installNcrReview } from './ncr-review.ts'
import { installNcrSigning } from './ncr-signing.ts'
import { installNcrRegister } from './ncrs.ts'
import { installWeldNcr } from './weld-ncr.ts'

/**
 * Meant to run once: the demo and signing installers push onto shared lists without a check, so a
 * second call would double their demo NCRs and flags.
 */
export function installNcrs(): void {
  installNcrRegister()
  installNcrReport()
  installNcrSigning()
  installNcrReview()
  installNcrThread()
  installWeldNcr()
  installNcrDemo()
}
