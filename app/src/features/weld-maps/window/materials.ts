// Bills of materials and cut pieces, which the host reads off the sheets. Undo leaves them alone.
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { ReadMaterials } from '../common/channels.ts'
import { redraw } from './frame.ts'
import { askHost } from './host.ts'
import { adopt, askAboutSheet, project } from './open-project.ts'
import { tellWorking } from './working.ts'

/**
 * Merges each result into the sheet with its id. For the others find gives undefined, and
 * spreading that adds nothing.
 */
export const adoptMaterials = (read: readonly ReadMaterials[]): void =>
  adopt(state => ({
    ...state,
    drawings: state.drawings.map(sheet => ({ ...sheet, ...read.find(({ id }) => id === sheet.id) })),
  }))

export async function readMaterials(id: string): Promise<void> {
  const sheet = project?.drawings.find(one => one.id === id)
  if (!sheet) return
  const work = askAboutSheet(sheet, false, sent => askHost('wm:iso:materials', sent))
  // The call above has already entered the sheet in inWork, before its first wait, so this redraw
  // can show it as busy.
  void redraw()
  const answer = await tellWorking('Reading the bill of materials…', work).finally(redraw)
  // No answer means that the project was closed meanwhile.
  if (!answer) return
  const { bom, cuts, materialsReadAt } = answer
  // An unchanged time of reading is the sign that the host got nothing; the sheet then keeps the
  // materials it had.
  if (materialsReadAt === sheet.materialsReadAt)
    return showFailure(`The bill of materials of ${sheet.number} could not be read: its PDF is damaged or gone.`)
  adoptMaterials([{ id, bom, cuts, materialsReadAt }])
  toast('Done')
}
