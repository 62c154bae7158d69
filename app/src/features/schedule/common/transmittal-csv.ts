// A transmittal as a list for document control systems.
import { csvOf } from '../../../base/reports/common/csv.ts'
import type { Transmittal } from './records.ts'

const HEADINGS = ['Transmittal', 'Date', 'To', 'Purpose', 'Item', 'Document No', 'Title', 'Revision', 'Type']

/**
 * Each document's line repeats the transmittal's own data, with its cells in the order of
 * `HEADINGS`; items count from 1. Without documents only the headings remain.
 */
export const transmittalCsv = ({ number, date, to, purpose, rows }: Transmittal): string =>
  csvOf([
    HEADINGS,
    ...rows.map(({ docNo, title, rev, type }, at) => [number, date, to, purpose, at + 1, docNo, title, rev, type]),
  ])
