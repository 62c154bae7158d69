// Brings specifications into the project: chosen by the user, or dropped on the window and read already.
import { today } from '../../../base/kernel/common/days.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit, showScreen, view } from '../../../base/kernel/window/screen.ts'
import { isDialogOpen } from '../../../base/page/dialogs.ts'
import { unsavedIn } from '../../../base/page/patch.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { SpecFile } from '../common/channels.ts'
import { loadedBefore, newSpec, replaceEarlier } from '../common/new-spec.ts'
import type { SpecRecord } from '../common/records.ts'
import { specTag } from '../common/spec-tag.ts'
import { showSpec, specView } from './spec-state.ts'

/** A text shorter than this is a scanned image. */
const LITTLE_TEXT = 200

/**
 * Files that were dropped come in as given; otherwise the host asks for them, and a cancelled
 * choice ends here with nothing changed. The project and the screen are noted before the first
 * wait, so the specifications go to the project in which the upload began, even if the user
 * switches meanwhile.
 */
export async function uploadSpecs(given?: readonly SpecFile[]): Promise<void> {
  const projectId = proj().id
  const from = view
  const files = given ?? (await askHost('specs:pick'))
  if (!files) return
  const notes: string[] = []
  const problems: string[] = []
  let last: SpecRecord | undefined
  for (const { file, stored, text, scans, error } of files) {
    if (error) {
      problems.push(`${file}: could not be read (${error})`)
      continue
    }
    const parsed = await askHost('specs:parse', text ?? '')
    // Only a message: a file with 150 characters is reported and still stored.
    if (parsed.chars < LITTLE_TEXT) problems.push(`${file}: almost no text found — it may be a scanned image`)
    const spec = newSpec({ id: uid(), projectId, file, stored, ...(scans && { scans }), today: today(), parsed })
    // The list grows within this loop, so a file is also compared with those added just before it
    // in the same upload.
    const loaded = loadedBefore(spec, db.specs)
    if (loaded) {
      notes.push(`${specTag(loaded)} is already loaded — skipped`)
      continue
    }
    // Comes before the push, so that the new specification is not yet in the list searched for
    // earlier ones.
    const replaced = replaceEarlier(spec, db.specs, today())
    if (replaced) notes.push(replaced)
    db.specs.push(spec)
    last = spec
  }
  // Whoever went on with something else meanwhile is left there.
  const isWaiting = view === from && !isDialogOpen() && unsavedIn(document.body).length === 0
  if (last && projectId === proj().id && isWaiting) {
    showSpec(last)
    // Overrides the tab that showSpec picks, which is the checklist for a specification already
    // applied or superseded.
    specView.tab = 'setup'
    showScreen('specs')
  }
  commit()
  for (const problem of problems) showFailure(problem)
  if (notes.length) toast(notes.join(' · '))
  else if (last && !problems.length) toast('Spec read — review the proposed changes')
}
