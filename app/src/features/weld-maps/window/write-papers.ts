// Has the host write papers of the open project, and leads the user to the files.
import type { Answer } from '../../../base/desktop/common/bridge.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { BuilderChannels } from '../common/channels.ts'
import { redraw } from './frame.ts'
import { askHost, askHostWritten } from './host.ts'
import { project } from './open-project.ts'
import { written } from './written-project.ts'

/** One after the other. */
export let isWriting = false

/** Nothing comes back when the user cancels, or the project was closed meanwhile. */
export async function writePapers<Channel extends 'wm:export:run' | 'wm:cutsheets:export'>(
  channel: Channel,
  papers: string,
): Promise<Answer<BuilderChannels[Channel]> | null> {
  // `project` can change during the waits below, so the one that was sent is held here to compare
  // with afterwards.
  const sent = project!
  isWriting = true
  void redraw()
  try {
    const answer = await askHostWritten(channel, await written(sent))
    // A cancelled run gives an empty answer and so no toast.
    if (answer) toast(`${papers} ready`)
    // Compares ids, and the ?. covers a closed project. The papers are written in any case; what
    // is held back is the answer, which would otherwise show under another project.
    return project?.id === sent.id ? answer : null
  } catch (failure) {
    // The failure ends here: the caller gets null, just as after cancelling, and need not catch
    // anything.
    showFailure(`${papers} not written: ${(failure as Error).message}`)
    return null
  } finally {
    // Runs after success, cancelling and failure alike; otherwise the window would go on showing
    // that it is writing.
    isWriting = false
    void redraw()
  }
}

export const fileButton = (label: string, file: string): Html =>
  html`<button class="button" data-act="open-file" data-file="${file}">${label}</button>`

export const folderButton = (file: string): Html =>
  html`<button class="button" data-act="show-file" data-file="${file}">Show folder</button>`

export function installWritePapers(): void {
  Object.assign(ACTIONS, {
    'open-file': ({ dataset }: HTMLElement) => askHost('wm:open:path', dataset.file!),
    'show-file': ({ dataset }: HTMLElement) => askHost('wm:open:folder', dataset.file!),
  })
}
