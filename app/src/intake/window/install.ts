// All that the intake of documents adds to the window.
import { EXT } from '../../kernel/window/registry.ts'
import { installDrop } from './drop.ts'
import { installNdeReview } from './nde-review.ts'
import { installReview } from './review.ts'
import { installTakeFiles, upload } from './take-files.ts'

export function installIntake(): void {
  EXT.actions.upload = button => upload(button.dataset.v ?? '')
  installTakeFiles()
  installDrop()
  installReview()
  installNdeReview()
}
