// What the builder asks about drawings: adding them, finding their joints, and reading their bills of materials.
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, extname, join, resolve } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import type { BuilderChannels } from '../common/channels.ts'
import type { BuilderHost } from './builder.ts'
import { addAiJoints, addIsoFile, detectDrawing, readMaterials, reorderDrawing } from './weld-map-project.ts'

/** Begins the name of a folder that holds a PDF which was dropped on the window. */
export const DROPPED = 'weld-map-dropped-'

type DrawingChannels = Pick<BuilderChannels, Extract<keyof BuilderChannels, `wm:iso:${string}`>>

/**
 * The handlers that await their work log a failure before they pass it on or replace it; the
 * others leave failures to the caller.
 */
export const drawingHandlers = ({ store, desktop, log }: BuilderHost): Handlers<DrawingChannels> => ({
  'wm:iso:pick': () =>
    desktop.openFiles({
      title: 'Add isometrics',
      type: { name: 'PDF isometrics', extensions: ['pdf'] },
      several: true,
    }),
  async 'wm:iso:add'(project, file) {
    try {
      // Checked inside the `try`, so that a dropped file of another type is logged and its folder
      // removed as well.
      if (extname(file).toLowerCase() !== '.pdf') throw new Error('Only PDF isometrics can be added')
      // The empty list stands in for the project: new drawings are added to it and reach the
      // caller only as the result. The `await` matters, since without it `finally` could delete a
      // dropped file while it is still being read.
      return await addIsoFile({ drawings: [] }, file, store.isoDir(project))
    } catch (failure) {
      log(`add ${(failure as Error).stack}`)
      throw failure
    } finally {
      const folder = dirname(resolve(file))
      // Runs after success and failure alike. Only a folder in the temporary directory whose name
      // begins with `DROPPED` goes; a file picked elsewhere keeps its folder.
      if (folder.startsWith(join(tmpdir(), DROPPED))) await rm(folder, { recursive: true, force: true })
    }
  },
  async 'wm:iso:detect'(drawing, settings) {
    try {
      // Changes `drawing` in place, which is why the same object is returned below.
      await detectDrawing({ settings }, drawing)
    } catch (failure) {
      log(`detect ${(failure as Error).stack}`)
      throw failure
    }
    return drawing
  },
  'wm:iso:reorder': (drawing, settings, start) => reorderDrawing({ settings }, drawing, start),
  'wm:iso:ai-merge': (drawing, reading, width, height) => ({
    added: addAiJoints(drawing, reading, width, height),
    drawing,
  }),
  async 'wm:iso:materials'(drawing) {
    try {
      return await readMaterials(drawing)
    } catch (failure) {
      log(`materials ${(failure as Error).message}`)
      // Unlike the other handlers this one does not throw: the drawing comes back with empty lists
      // where it had none. An empty `bom` is no longer a missing one, so the export of cut sheets
      // does not count that drawing as unread.
      return { ...drawing, bom: drawing.bom ?? [], cuts: drawing.cuts ?? [] }
    }
  },
})
