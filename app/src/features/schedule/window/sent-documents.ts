// What a transmittal can list: the registers of the project, as they are now.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { lotResult } from '../../welding/common/results.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import type { SentDocument } from '../common/records.ts'

/**
 * The type is left out because the form for a new transmittal adds it, from the label of the
 * register.
 */
type Listed = Omit<SentDocument, 'type'>

interface Source {
  /**
   * The key is what the form hands back for a ticked register; the label is also stored as the
   * type of each document and so ends up in the CSV.
   */
  key: string
  label: string
  /**
   * A function, so that the registers are read when a transmittal is made and not when the app
   * starts.
   */
  rows: () => Listed[]
}

export const TR_SOURCES: readonly Source[] = [
  {
    ...{ key: 'itps', label: 'ITPs' },
    // Besides the project's own plans this takes the one that the project refers to, even if that
    // belongs to another project.
    rows: () =>
      db.itps
        .filter(({ id, projectId }) => projectId === proj().id || id === proj().itpId)
        .map(({ docNo, title, rev }) => ({ docNo, title, rev })),
  },
  {
    ...{ key: 'wps', label: 'WPS' },
    // Not narrowed to the project: each WPS in the database is listed.
    rows: () => db.wps.map(({ number, process = '', revision }) => listed(number, `WPS ${process}`, revision)),
  },
  {
    ...{ key: 'drawings', label: 'Drawings (current revisions)' },
    rows: () =>
      mine('drawings')
        .filter(({ status }) => status !== 'Void')
        .map(({ number, title, rev }) => ({ docNo: number, title: title || 'Drawing', rev })),
  },
  { key: 'nde', label: 'NDE reports', rows: ndeReports },
  {
    ...{ key: 'packs', label: 'Test packages' },
    rows: () => mine('testPacks').map(({ number, system = '' }) => listed(number, `Test package ${system}`)),
  },
  {
    ...{ key: 'coatings', label: 'Coating reports' },
    rows: () => mine('coatings').map(({ ref, item }) => listed(ref, `Coating report ${item}`)),
  },
  {
    ...{ key: 'mtrs', label: 'MTRs' },
    // A certificate without a number goes under its heat. With heat H1 and no spec, the number is
    // "H1" and the title "MTR heat H1".
    rows: () =>
      mine('materials').map(({ certNo, heat = '', spec = '' }) => listed(certNo || heat, `MTR heat ${heat} ${spec}`)),
  },
]

/**
 * The trim takes off the space that an empty part leaves, as in "WPS " without a process. A
 * missing or empty revision becomes 0.
 */
const listed = (docNo: string, title: string, rev = ''): Listed => ({ docNo, title: title.trim(), rev: rev || '0' })

/** Each once, however many welds it is about. */
function ndeReports(): Listed[] {
  // Gathers a weld's earlier results, its present one and its further exams. Those without a
  // report number can't be listed, and heat treatment is left out as it isn't an examination.
  const reports = pWelds().flatMap(weld =>
    [...(weld.ndeHistory ?? []), lotResult(weld), ...(weld.exams ?? [])]
      .filter(({ method, report }) => report && method !== 'PWHT')
      .map(({ method, report, revision }) => listed(report, titleOf(method, weld.drawing), revision)),
  )
  // A Map keeps the place of a key's first entry but the value of its last. If RT-1 stands on two
  // welds, it is listed where the first put it, with the title and revision from the second.
  return [...new Map(reports.map(report => [nameKey(report.docNo), report])).values()]
}

/**
 * Without a drawing the dash goes too: "RT report" instead of "RT report — ISO-1".
 */
const titleOf = (method: string, drawing: string | undefined): string =>
  [`${method || 'NDE'} report`, drawing].filter(Boolean).join(' — ')
