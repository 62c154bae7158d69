// The codes in force, for the screens and reports that ask for them.
import { db, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { adjustedToCode } from '../common/codes/adjust-to-code.ts'
import { type CheckItem, checklist } from '../common/codes/checklist.ts'
import { type InForce, inForce } from '../common/codes/in-force.ts'
import { library } from '../common/codes/library.ts'
import type { CodeLibrary, CodeRecord } from '../common/codes/records.ts'
import type { Proposal } from '../common/proposal.ts'
import type { CodeCheck } from '../common/records.ts'
import { currentSpecs } from './spec-state.ts'

/** The library as it stands with the user's changes. */
export const lib = (): CodeLibrary => memoData('code library', () => library(db.codeLibEdits))

export const gov = (): string[] => proj().governingCodes ?? []

/** Those that the library still has, in the order in which they were chosen. */
export const governingCodes = (): CodeRecord[] => gov().flatMap(id => lib().codes.find(code => code.id === id) ?? [])

export const requirementsInForce = (): InForce[] =>
  memoData('requirements in force', () => inForce(lib(), proj(), currentSpecs(), gov()))

export const checkItems = (): CheckItem[] => memoData('code checklist', () => checklist(lib(), currentSpecs(), gov()))

export const checkOf = ({ id }: CheckItem): CodeCheck => {
  const checks = proj().codeChecks ?? {}
  return Object.hasOwn(checks, id) ? checks[id]! : {}
}

export const adjustToCode = (proposals: Proposal[]): Proposal[] =>
  gov().length ? adjustedToCode(proposals, requirementsInForce()) : proposals
