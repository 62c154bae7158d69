// Where the papers of a weld map go, and what the user reads while they are written.
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { FOREIGN, inBackground } from '../../../base/kernel/host/background.ts'
import type { BuilderChannels } from '../common/channels.ts'
import type { WeldMapProject } from '../common/records.ts'
import { TYPE_LABEL } from '../common/weld-log-check.ts'
import type { BuilderHost } from './builder.ts'
import { exportCutSheets } from './cut-sheet-export.ts'
import { discrepancyXlsx } from './discrepancy-workbook.ts'
import { exportPackage } from './package-export.ts'

const { readWeldLog } = inBackground<typeof import('./read-weld-log.ts')>(
  import.meta.resolve('./read-weld-log.ts'),
  FOREIGN,
)

type ExportChannels = Pick<BuilderChannels, 'wm:export:run' | 'wm:cutsheets:export' | 'wm:log:pick' | 'wm:check:export'>

export function exportHandlers({ desktop, working, longWork, log }: BuilderHost): Handlers<ExportChannels> {
  /** Null when the user cancels it, which counts from the next sheet on. */
  const write = <Result>(what: string, work: (tell: (text: string) => void) => Promise<Result>) =>
    longWork('Writing…', async (say, signal) => {
      const tell = (text: string) => {
        signal.throwIfAborted()
        say(text)
      }
      try {
        return await work(tell)
      } catch (failure) {
        if (signal.aborted) return null
        log(`${what} ${(failure as Error).stack}`)
        throw failure
      }
    })

  return {
    async 'wm:export:run'(project) {
      const folder = await desktop.chooseFolder({ title: 'Choose where to save the package' })
      if (!folder) return null
      return write('export', tell => exportPackage(project, join(folder, folderName(project)), { onProgress: tell }))
    },
    async 'wm:cutsheets:export'(project) {
      const { dir = '' } = project.lastExport ?? {}
      const isThere = dir !== '' && existsSync(dir)
      const folder = isThere ? dir : await desktop.chooseFolder({ title: 'Choose where to save the spool cut sheets' })
      if (!folder) return null
      const unread = project.drawings.filter(({ bom }) => !bom)
      const written = await write('cutsheets', tell => exportCutSheets(project, folder, { onProgress: tell }))
      const read = unread.flatMap(({ id, bom, cuts, materialsReadAt }) =>
        materialsReadAt ? { id, bom, cuts, materialsReadAt } : [],
      )
      return written && { ...written, read }
    },
    async 'wm:log:pick'() {
      const [file] = await desktop.openFiles({
        title: 'Choose the weld log to check against',
        type: { name: 'Weld logs', extensions: ['xlsx', 'xlsm', 'xls', 'csv'] },
      })
      return file ? working('Reading the weld log…', readWeldLog(file)) : null
    },
    async 'wm:check:export'(result, names) {
      const file = await desktop.saveFile({
        title: 'Save the discrepancy report',
        name: `${forFile(names.project || 'Weld map')} - Discrepancy Report.xlsx`,
        type: { name: 'Excel', extensions: ['xlsx'] },
      })
      return file && discrepancyXlsx(result, { ...names, labels: TYPE_LABEL }, file)
    },
  }
}

const folderName = ({ name, settings: { client } }: WeldMapProject): string =>
  forFile([client, name].filter(Boolean).join(' '))

/** Windows takes no name with such a sign, or that ends in a dot. */
const forFile = (name: string): string => name.replace(/[\\/:*?"<>|]+/g, '_').replace(/^\s+|[\s.]+$/g, '')
