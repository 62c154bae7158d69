// PQRs read from documents: what a document gives for the builder's record, and how it is stored.

import { nameKey } from '../../../base/kernel/common/text.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import type { FormInFile } from '../../../papers/readers/forms/forms-in-file.ts'
import { type PqrFormResult, parsePQR } from '../../../papers/readers/forms/pqr.ts'
import type { PqrProcessRead } from '../../../papers/readers/forms/pqr-fillers.ts'
import { filler } from '../../../trade/fillers.ts'
import { normProcesses } from '../../../trade/processes.ts'
import { steelOf } from '../../../trade/steels.ts'
import type { SortedDocument } from '../../intake/common/channels.ts'
import { newPqr, type Start } from './new-papers.ts'
import type { BaseMetalBlock, PqrRecord, ProcessRow } from './records.ts'
import { metalBlock } from './templates.ts'

/** What was read, as it is edited in the review. `p` of a base metal holds its group as well: "1 / 2". */
type PqrRead = Omit<PqrFormResult, 'found' | 'empty' | 'processes' | 'base1' | 'base2'> &
  Pick<PqrRecord, 'base1' | 'base2'>

export interface PqrProcess extends PqrProcessRead {
  id: string
  include: boolean
}

export interface PqrItem {
  document: SortedDocument
  /** Where it begins in the document, from 1. */
  page: number
  include: boolean
  /** Nothing, or next to nothing, could be read. */
  empty: boolean
  /** Paths of the fields that the document did not give. */
  missing: Set<string>
  data: PqrRead
  rows: PqrProcess[]
}

/** By path in the record, what the reader calls its finds. */
const FINDS: [path: string, find: keyof PqrFormResult['found']][] = [
  ['number', 'number'],
  ['date', 'date'],
  ['wpsPrelim', 'wpsPrelim'],
  ['base1.spec', 'base'],
  ['coupon.thk', 'coupon'],
  ['position', 'position'],
  ['preheat', 'preheat'],
  ['pwht', 'pwht'],
  ['result', 'result'],
]

const NO_PROCESS: PqrProcessRead = { process: '', type: '', filler: '', fNo: '', size: '', deposit: '' }

/** Without a word of any code the reader takes ASME. */
const NAMES_ASME = /ASME|Section\s*IX|\bQW-?\d/i

export function reviewItem(document: SortedDocument, { text, page } = wholeOf(document)): PqrItem {
  const { error } = document
  const { found, empty, base1, base2, processes, ...read } = parsePQR(text)
  return {
    document,
    page,
    include: !empty || (!error && text.trim() !== ''),
    empty,
    missing: new Set([
      ...FINDS.filter(([, find]) => !found[find]).map(([path]) => path),
      ...(read.code === 'asme' && !NAMES_ASME.test(text) ? ['code'] : []),
    ]),
    data: {
      ...read,
      coupon: { ...read.coupon, form: read.coupon.form || couponForm(read.position, base1.spec) },
      base1: withLibrary(base1),
      base2: withLibrary(base2),
    },
    rows: (processes.length > 0 ? processes : [NO_PROCESS]).map((row, at) => ({ ...row, id: `${at}`, include: true })),
  }
}

const wholeOf = ({ text }: SortedDocument): FormInFile => ({ text: text ?? '', page: 1 })

/** Only a pipe is welded in 5G and 6G, and only a plate in 3G and 4G; else the metal tells. */
function couponForm(position: string, spec?: string): 'pipe' | 'plate' | '' {
  const [, number] = /^([3-6])G/i.exec(position) ?? []
  if (number) return number < '5' ? 'plate' : 'pipe'
  const { form = '' } = steelOf(spec) ?? {}
  return /plate/i.test(form) ? 'plate' : /pipe|tube/i.test(form) ? 'pipe' : ''
}

/** P-No and group as the document gives them, strengths as the specification does. */
function withLibrary(read: BaseMetalBlock): BaseMetalBlock {
  const { p, g, uts, smys } = metalBlock(steelOf(read.spec))
  return withGroup({ ...read, p: read.p || p, g: read.p ? read.g : g, uts, smys })
}

/** "1 / 2": P-No and group in one field. */
export const withGroup = ({ p, g, ...metal }: BaseMetalBlock): BaseMetalBlock => ({
  ...metal,
  p: [p, g].filter(Boolean).join(' / '),
})

function withoutGroup({ p: both = '', ...metal }: BaseMetalBlock): BaseMetalBlock {
  const [p, g] = both.split('/').map(part => part.trim())
  return { ...metal, p, g }
}

export const sameNumber = (pqrs: readonly PqrRecord[], number: string): PqrRecord | undefined =>
  pqrs.find(pqr => nameKey(pqr.number) === nameKey(number))

export function pqrFromReview(item: PqrItem, start: Start): PqrRecord {
  const record = { ...newPqr(start), number: item.data.number.trim() }
  record.processes = []
  updateFromReview(record, item)
  if (record.processes.length === 0) record.processes = newPqr(start).processes
  return record
}

/** What the document does not give stays as it is, down to the single fields of a row. */
export function updateFromReview(record: PqrRecord, { data, rows: processes, document, missing }: PqrItem): void {
  const { number: _number, tension, bends, base1, base2, coupon, ...values } = data
  const found = Object.entries(values).filter(([field]) => !missing.has(field))
  Object.assign(record, given({ ...Object.fromEntries(found), date: normDate(data.date) }))
  record.base1 = { ...record.base1, ...given(withoutGroup(base1)) }
  record.base2 = { ...record.base2, ...given(withoutGroup(base2)) }
  record.coupon = { ...record.coupon, ...(given(coupon) as PqrRecord['coupon']) }
  const rows = processes.filter(isFilled).map(processRow)
  if (rows.length > 0)
    record.processes = rows.map((row, at) => ({
      ...sameRow(record.processes, rows, at),
      ...given(row),
      process: row.process,
    }))
  if (tension.length > 0) record.tension = tension
  if (bends.length > 0) record.bends = bends
  Object.assign(record, { doc: document.stored, docName: document.file, source: document.file })
}

export const isFilled = ({ include, process }: PqrProcess): boolean => include && process.trim() !== ''

const given = <Values extends object>(values: Values): Partial<Values> =>
  Object.fromEntries(
    Object.entries(values).filter(([, value]) => value !== '' && value !== undefined),
  ) as Partial<Values>

function processRow({ id: _id, include: _include, ...read }: PqrProcess): ProcessRow {
  const known = filler(read.filler)
  return {
    ...read,
    process: normProcesses(read.process)[0] ?? nameKey(read.process),
    type: read.type || 'Manual',
    fNo: read.fNo || (known?.f ?? ''),
    fillerGroup: known?.api ?? '',
  }
}

/** The stored row of the same process: the second SMAW row belongs to the second one. */
export function sameRow(stored: ProcessRow[], rows: ProcessRow[], at: number): ProcessRow | undefined {
  const { process } = rows[at]!
  const before = rows.slice(0, at).filter(row => row.process === process).length
  return stored.filter(row => row.process === process)[before]
}
