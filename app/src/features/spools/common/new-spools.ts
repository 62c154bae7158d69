// The spools that only the weld log names, each as a record to begin with.
import type { WeldRecord } from '../../welding/common/records.ts'
import type { SpoolRecord } from './records.ts'
import { spoolKeys, weldsBySpool } from './spool-welds.ts'

type NewSpool = Omit<SpoolRecord, 'id' | 'projectId' | 'created'>

/** What the welds of a spool tell of it. */
const TOLD = ['drawing', 'system', 'lineClass', 'size', 'material'] as const

export const BLANK_SPOOL: NewSpool = {
  spoolNo: '',
  drawing: '',
  system: '',
  lineClass: '',
  size: '',
  material: '',
  coating: '',
  weight: '',
  location: '',
  priority: '',
  needBy: '',
  shipTo: '',
  notes: '',
}

export function spoolsOfLog(welds: readonly WeldRecord[], spools: readonly SpoolRecord[]): NewSpool[] {
  const keyOf = spoolKeys(welds)
  const known = new Set(spools.map(keyOf))
  return [...weldsBySpool(welds, keyOf)]
    .filter(([key]) => !known.has(key))
    .map(([, own]) => ({
      ...BLANK_SPOOL,
      spoolNo: own[0]!.spool!.trim(),
      ...Object.fromEntries(TOLD.map(field => [field, mostOften(own.map(weld => weld[field] ?? ''))])),
    }))
}

/** The first of them where several are as frequent; empty texts don't count. */
function mostOften(texts: readonly string[]): string {
  const counts = new Map<string, number>()
  for (const text of texts) if (text) counts.set(text, (counts.get(text) ?? 0) + 1)
  const most = Math.max(0, ...counts.values())
  return [...counts].find(([, count]) => count === most)?.[0] ?? ''
}
