// Heats for the demo project: the carbon of one is over its limit, and one has no mill test report.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'

/** Pipe and fitting of each system. */
const HEATS: Record<string, [heat1: string, heat2: string]> = {
  'Lube Oil Main': ['H24-1187', 'H24-3302'],
  'Fuel Gas Supply': ['H24-2210', 'H24-3302'],
  'Service Air': ['H24-1187', 'H24-0954'],
}

/**
 * The analysis is in the order C, Mn, P, S, Si, parted by single spaces, because the installer
 * below splits it by position. H24-2210 has 0.32% carbon where A106 Gr B allows 0.3%, and H24-0954
 * of "Service Air" has no row.
 */
const REPORTS: [heat: string, form: MaterialRecord['form'], spec: string, chem: string, ys: string, ts: string][] = [
  ['H24-1187', 'Pipe', 'ASTM A106 Gr B', '0.19 0.92 0.011 0.006 0.24', '52', '74'],
  ['H24-3302', 'Fitting', 'ASTM A234 WPB', '0.21 0.88 0.014 0.009 0.21', '44', '71'],
  ['H24-2210', 'Pipe', 'ASTM A106 Gr B', '0.32 1.02 0.012 0.008 0.20', '55', '78'],
]

export function installMaterialDemo(): void {
  EXT.demo.push(({ id: projectId }) => {
    for (const [at, weld] of ofProject(db.welds, projectId).entries()) {
      // A weld without a system, or with one that is not listed, gets the heats of "Lube Oil
      // Main".
      const [heat1, heat2] = HEATS[weld.system ?? ''] ?? HEATS['Lube Oil Main']!
      Object.assign(weld, { heat1, heat2 })
      // Positions 0, 7, 14 and so on get an accepted fit-up on the day of welding, but not where
      // that date is invalid.
      if (at % 7 === 0 && validDate(weld.weldDate)) Object.assign(weld, { fitUp: 'Accept', fitUpDate: weld.weldDate })
    }
    db.materials ??= []
    for (const [heat, form, spec, analysis, ys, ts] of REPORTS) {
      const [C = '', Mn = '', P = '', S = '', Si = ''] = analysis.split(' ')
      // The records have no receivingId, so withReport counts them as reported.
      db.materials.push({
        ...{ id: uid(), projectId, heat, form, spec, size: '4', schedule: '40', manufacturer: 'Demo Steel' },
        ...{ certNo: `MTR-${heat.slice(-4)}`, added: today(), chem: { C, Mn, P, S, Si }, ys, ts },
      })
    }
  })
}
