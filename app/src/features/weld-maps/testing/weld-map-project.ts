// Weld map projects to test numbering, spools and exports on.
import type { WeldMapDrawing, WeldMapJoint, WeldMapProject } from '../common/records.ts'
import { DEFAULT_SETTINGS } from '../common/weld-map-settings.ts'

export const joint = (id: string, facts: Partial<WeldMapJoint> = {}): WeldMapJoint => ({
  id,
  pt: [100, 100],
  kind: 'Shop',
  tag: '',
  size: 2,
  sizeSure: true,
  sizeNote: '',
  ...facts,
})

export const drawing = (id: string, joints: WeldMapJoint[], facts: Partial<WeldMapDrawing> = {}): WeldMapDrawing => ({
  id,
  file: '',
  fileName: `${id}.pdf`,
  page: 0,
  number: id,
  rev: '0',
  sheetLabel: '1 of 1',
  width: 1191,
  height: 842,
  joints,
  warnings: [],
  vector: true,
  ...facts,
})

export const project = (
  drawings: WeldMapDrawing[],
  settings: Partial<WeldMapProject['settings']> = {},
): WeldMapProject => ({
  id: 'a1b2c3d4e5f6',
  name: 'Area 7',
  created: '2026-01-05T08:00:00.000Z',
  settings: { ...DEFAULT_SETTINGS, ...settings },
  drawings,
})
