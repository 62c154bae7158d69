// What a row of a record's process table says, with what the filler metal itself tells.
import { filler } from '../../../trade/fillers.ts'
import type { ProcessRow } from './records.ts'

export const fNoOf = (row: ProcessRow): string => row.fNo?.trim() || filler(row.filler)?.f || ''

export const aNoOf = (row: ProcessRow): string => filler(row.filler)?.a ?? ''

/** How API 1104 tells fillers apart: "Group 1", or the class where it has no group. */
export function apiFiller(row: ProcessRow): string {
  const group = row.fillerGroup?.trim() || filler(row.filler)?.api
  return group ? `Group ${group}` : (row.filler?.trim() ?? '')
}

export const isShortCircuit = (row: ProcessRow): boolean => row.process === 'GMAW' && /short/i.test(row.transfer ?? '')

/** Rows without a process are still being typed. */
export const processNames = (rows: readonly ProcessRow[]): string[] => rows.map(row => row.process).filter(Boolean)
