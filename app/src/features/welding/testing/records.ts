// Records for tests: sound ones, so that a test states only what it is about.
import type { Project } from '../../../base/kernel/common/records.ts'
import type {
  ExamEntry,
  QualificationRow,
  WelderRecord,
  WeldingRecords,
  WeldingSettings,
  WeldRecord,
  WpsRecord,
} from '../common/records.ts'

export const project = (settings: WeldingSettings = {}): Project => ({
  id: 'p',
  name: 'Boiler house',
  client: '',
  site: '',
  created: '2026-01-01',
  settings,
})

/** Welded by D101 to WPS-1, visually accepted, its id the weld number. */
export const weld = (weldNo: string | number, fields: Partial<WeldRecord> = {}): WeldRecord => ({
  id: String(weldNo),
  projectId: 'p',
  weldNo: String(weldNo),
  drawing: 'ISO-1',
  lineClass: 'B2',
  size: '4',
  thk: '0.237',
  pNo: '1',
  jointType: 'BW',
  wps: 'WPS-1',
  welders: 'D101',
  weldDate: '2026-05-01',
  visual: 'Accept',
  ...fields,
})

export const welds = (count: number, fields: Partial<WeldRecord> = {}): WeldRecord[] =>
  Array.from({ length: count }, (_, index) => weld(index + 1, fields))

export const wps = (number: string, fields: Partial<WpsRecord> = {}): WpsRecord => ({
  id: number,
  number,
  process: 'GTAW',
  pNos: '1',
  thkMin: '0.0625',
  thkMax: '0.75',
  pqr: 'PQR-1',
  ...fields,
})

export const qualified = (process: string, fields: Partial<QualificationRow> = {}): QualificationRow => ({
  process,
  qualDate: '2026-01-12',
  maxThk: '0.75',
  diaQual: '1.0 min',
  ...fields,
})

export const welder = (stamp: string, ...quals: QualificationRow[]): WelderRecord => ({
  id: stamp,
  stamp,
  name: '',
  company: '',
  quals,
})

export const exam = (method: string, result: ExamEntry['result'], fields: Partial<ExamEntry> = {}): ExamEntry => ({
  method,
  result,
  report: '',
  date: '',
  ...fields,
})

/** One project with the welds given; WPS-1 and its welder D101 unless told otherwise. */
export const database = (
  records: Partial<WeldingRecords>,
  settings?: WeldingSettings,
): WeldingRecords & { projects: Project[] } => ({
  projects: [project(settings)],
  welds: [],
  welders: [welder('D101', qualified('GTAW'))],
  wps: [wps('WPS-1')],
  continuity: [],
  ...records,
})
