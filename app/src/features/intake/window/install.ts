// All that the intake of documents adds to the window.
import { installCertificateReview } from './certificate-review.ts'
import { installDrop } from './drop.ts'
import { installEntries } from './entries.ts'
import { installImport } from './import-log.ts'
import { installInTurn } from './in-turn.ts'
import { installIsoReview } from './iso-review.ts'
import { installLogs } from './logs.ts'
import { installLotResults } from './lot-results.ts'
import { installNdeReview } from './nde-review.ts'
import { installReview } from './review.ts'
import { installTakeFiles } from './take-files.ts'
import { installTypedCutOuts } from './typed-cut-outs.ts'
import { installWpqReview } from './wpq-review.ts'
import { installWpsReview } from './wps-review.ts'

/**
 * Nothing is returned, so each installer takes effect through what it hooks into or registers. One
 * of them wraps closeModal: without that, work that untilNoDialog holds back would stay waiting
 * after the dialog closes. Another registers the isometric kind with takeDocuments, which ties
 * uploaded drawings to their review.
 */
export function installIntake(): void {
  installInTurn()
  installDrop()
  installTakeFiles()
  installReview()
  installNdeReview()
  installLotResults()
  installImport()
  installLogs()
  installIsoReview()
  installWpsReview()
  installWpqReview()
  installCertificateReview()
  installEntries()
  installTypedCutOuts()
}
