// Records that show that a section of the QC manual is followed, with how many there are of them in all projects.

import { today } from '../../../base/kernel/common/days.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import type { ListKey } from '../../../base/kernel/window/registry.ts'
import { calibrationProblem } from './instruments.ts'

/**
 * Describes, for each kind of evidence, a label, the list that holds its records and a function
 * that puts a count into words. The functions are handed the whole database and keep no state, so
 * a text is as fresh as its last call. The calibration entry also depends on the current day.
 * Counts inside records, such as the qualifications of welders, go through total.
 */
interface Evidence {
  label: string
  /** Where they are kept: what has no such list yet shows nothing. */
  list: ListKey
  count: (data: Database) => string
}

/**
 * Adds up the lengths of lists that sit inside records. A missing list counts as none: lengths of
 * 2 and 1 with a missing list between them give 3.
 */
const total = (lists: readonly (readonly unknown[] | undefined)[]): number =>
  lists.reduce((sum, list) => sum + (list?.length ?? 0), 0)

/**
 * The keys are names of their own and need not match a list: tests reads testPacks, and nde and
 * heat both read welds. A key that is not here gives undefined.
 */
export const EVIDENCE: Readonly<Record<string, Evidence>> = {
  wps: {
    label: 'WPS register',
    list: 'wps',
    count: ({ wps, pqrs }) => `${wps.length} WPS, ${plural(pqrs.length, 'PQR')} on file`,
  },
  welders: {
    label: 'Welder qualifications',
    list: 'welders',
    count: ({ welders }) =>
      `${plural(welders.length, 'welder')}, ${plural(total(welders.map(({ quals }) => quals)), 'qualification')} with continuity tracked`,
  },
  equipment: {
    label: 'Calibration register',
    list: 'equipment',
    // The first figure counts all instruments, the second only those in service that have a
    // calibration problem today. With 12 instruments, 10 in service and 2 of these with a problem,
    // it reads "12 instruments; 2 overdue today". One out of service is never counted as overdue.
    count: ({ equipment }) => {
      const inService = equipment.filter(({ status }) => status === 'In service')
      const overdue = inService.filter(({ number }) => calibrationProblem(number, today()))
      return `${plural(equipment.length, 'instrument')}; ${overdue.length} overdue today`
    },
  },
  ncr: {
    label: 'NCR log',
    list: 'ncrs',
    // Whatever is not exactly Closed counts as open, whatever other status it has.
    count: ({ ncrs }) =>
      `${plural(ncrs.length, 'NCR')} raised, ${ncrs.filter(({ status }) => status !== 'Closed').length} open`,
  },
  materials: {
    label: 'Material register / MTRs',
    list: 'materials',
    // Counts the materials that have a document or a certificate number, and one with both counts
    // once. The list itself may be missing, which gives zero.
    count: ({ materials = [] }) =>
      `${plural(materials.filter(({ doc, certNo }) => doc || certNo).length, 'heat')} with MTRs`,
  },
  suppliers: {
    label: 'Approved supplier list',
    list: 'suppliers',
    count: ({ suppliers, receiving }) =>
      `${plural(suppliers.length, 'supplier')}, ${plural(receiving.length, 'receiving inspection')}`,
  },
  consumables: {
    label: 'Filler metal control',
    list: 'consumables',
    count: ({ consumables, ovens }) =>
      `${plural(consumables.length, 'filler lot')}, ${plural(ovens.length, 'rod oven')} logged`,
  },
  staff: {
    label: 'Personnel certifications',
    list: 'staff',
    count: ({ staff }) =>
      `${plural(staff.length, 'person', 'people')}, ${plural(total(staff.map(({ certs }) => certs)), 'certification')} tracked`,
  },
  itp: {
    label: 'ITPs and hold points',
    list: 'itps',
    count: ({ itps, holds }) => `${plural(itps.length, 'ITP')}, ${plural(holds.length, 'hold / witness record')}`,
  },
  drawings: {
    label: 'Drawing register',
    list: 'drawings',
    count: ({ drawings }) => `${plural(drawings.length, 'drawing')} under revision control`,
  },
  audits: { label: 'Internal audits', list: 'audits', count: ({ audits }) => plural(audits.length, 'audit') },
  nde: {
    label: 'NDE records',
    list: 'welds',
    // A result of either kind counts, a reject as much as an accept. Welds that still wait for one
    // are left out.
    count: ({ welds }) => `${plural(welds.filter(({ ndeResult }) => ndeResult).length, 'weld')} with NDE results`,
  },
  tests: {
    label: 'Pressure tests',
    list: 'testPacks',
    count: ({ testPacks }) => plural(testPacks.length, 'test pack'),
  },
  signatures: {
    label: 'Electronic signatures',
    list: 'signatures',
    count: ({ signatures }) => `${plural(signatures.length, 'signature')} in the register`,
  },
  heat: {
    label: 'Heat treatment records',
    list: 'welds',
    // Counts welds and not treatments: one with two PWHT entries counts once. A weld without a
    // list of exams counts as having none.
    count: ({ welds }) =>
      `${plural(welds.filter(({ exams = [] }) => exams.some(({ method }) => method === 'PWHT')).length, 'weld')} with PWHT records`,
  },
}
