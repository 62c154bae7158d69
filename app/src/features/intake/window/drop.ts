// Papers can be dropped anywhere on the window.
import { takeDroppedFiles } from '../../../base/page/dropped-files.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { html } from '../../../base/page/html.ts'
import { takeDropped } from './take-files.ts'

/** Features take files of their own first, such as e-mails, and answer the others. */
export const takeOwnFiles = extendable((files: readonly File[]): readonly File[] => files)

export const installDrop = (): void =>
  takeDroppedFiles(
    html`<h2>Drop to read</h2>
      <p>NDE reports, isometrics, MTRs, certificates, WPS/WPQ forms, continuity records, weld logs, NCRs, letters, transmittals, RFIs, client specs or emails — each one goes to the right place.</p>`,
    async files => {
      const others = takeOwnFiles(files)
      if (others.length > 0) await takeDropped(others)
    },
  )
