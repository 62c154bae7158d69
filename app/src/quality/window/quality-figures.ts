// The project's quality figures, worked out with its findings.
import type { QcFlag } from '../../kernel/common/records.ts'
import { mostSevereFirst } from '../../kernel/common/severity.ts'
import { db, proj } from '../../kernel/window/database.ts'
import { memoData } from '../../kernel/window/flags.ts'
import { localDay } from '../../kernel/window/ids.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { weldFlags } from '../../welding/window/install.ts'
import { type Kpi, kpis } from '../common/kpis.ts'
import { qualityFlags } from '../common/quality-flags.ts'

export const qualityFigures = (): Kpi[] => memoData('quality figures', () => kpis(db, proj().id, localDay(), weldFlags))

/** What the quality system itself finds, beside the findings on welds. Most severe first. */
export const managementFlags = (): QcFlag[] =>
  mostSevereFirst(qualityFlags(db, proj(), localDay(), kpis(db, proj().id, localDay(), weldFlags)))

export const installQualityFigures = (): void => void EXT.flags.push(managementFlags)
