// Adding isometrics, and having the host find their joints. New sheets are in the list at once, and are read side by
// side, the shown one first. What was not read yet when a project was closed is read when it opens again.
import { plural } from '../../../base/kernel/common/text.ts'
import { keepFile } from '../../../base/page/files.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import { shown } from './frame.ts'
import { askHost } from './host.ts'
import { adopt, adoptSheet, askAboutSheet, inWork, project, projectOpened } from './open-project.ts'
import { currentSheet } from './selection.ts'
import { tellWorking } from './working.ts'

/** As many as the host reads side by side. */
const AT_A_TIME = 4

const FAILED = 'Automatic detection failed: '

let adding = 0

/** The project must stay open meanwhile. */
export const isAdding = (): boolean => adding > 0

/** Paths of files, or files that were dropped on the window. */
export async function addIsos(given: readonly (string | File)[]): Promise<void> {
  if (given.length === 0) return
  adding++
  const work = addEach(given).finally(() => adding--)
  const added = await tellWorking(`Reading ${plural(given.length, 'isometric')}…`, work)
  const opened = project?.id
  await readSheets()
  if (added > 0 && project?.id === opened)
    toast(`Added ${plural(added, 'sheet')} — joints found automatically, please review`)
}

/** Answers how many sheets there are now more. */
async function addEach(given: readonly (string | File)[]): Promise<number> {
  let added = 0
  for (const source of given) {
    const name = typeof source === 'string' ? source.replace(/^.*[\\/]/, '') : source.name
    try {
      const file = typeof source === 'string' ? source : await keepFile('isos', source)
      const sheets = await askHost('wm:iso:add', project!.id, file)
      if (added === 0 && sheets[0]) Object.assign(shown, { sheet: sheets[0].id, joint: '' })
      adopt(state => ({ ...state, drawings: [...state.drawings, ...sheets] }))
      added += sheets.length
      void readSheets()
    } catch (failure) {
      showFailure(`${name}: ${(failure as Error).message}`)
    }
  }
  return added
}

const isToRead = ({ vector, analysedAt, warnings }: WeldMapDrawing): boolean =>
  vector && !analysedAt && !warnings.some(text => text.startsWith(FAILED))

const isUnread = (sheet: WeldMapDrawing): boolean => isToRead(sheet) && !inWork.has(sheet.id)

/** How many sheets have no joints yet, since they are still being read. What is written now would lack them. */
export const countToRead = (): number => project!.drawings.filter(isToRead).length

let running = 0
let reading: Promise<unknown> = Promise.resolve()

/** Ends when every sheet of the open project is read. */
function readSheets(): Promise<unknown> {
  const more = Array.from({ length: AT_A_TIME - running }, readOneAfterTheOther)
  reading = Promise.all([reading, ...more])
  return reading
}

async function readOneAfterTheOther(): Promise<void> {
  running++
  for (let sheet = nextUnread(); sheet; sheet = nextUnread()) await read(sheet)
  running--
}

function nextUnread(): WeldMapDrawing | undefined {
  const sheets = project?.drawings ?? []
  const at = Math.max(0, sheets.indexOf(currentSheet()!))
  return sheets.slice(at).find(isUnread) ?? sheets.find(isUnread)
}

async function read(sheet: WeldMapDrawing): Promise<void> {
  const left = project!.drawings.filter(isUnread).length
  const failed = ({ message }: Error) => ({ ...sheet, warnings: [FAILED + message] })
  const work = askAboutSheet(sheet, false, (sent, settings) => askHost('wm:iso:detect', sent, settings).catch(failed))
  const answer = await tellWorking(`Finding the joints: ${plural(left, 'sheet')} left…`, work)
  if (answer) adoptSheet(answer)
}

export function installReading(): void {
  projectOpened.extend(next => () => {
    next()
    void readSheets()
  })
}
