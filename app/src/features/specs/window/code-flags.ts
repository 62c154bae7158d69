// What the checks say of the governing codes: which are missing, where the project falls short, what nobody verified.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { codeFlags } from '../common/codes/in-force.ts'
import { checkItems, checkOf, gov, lib, requirementsInForce } from './codes-in-force.ts'
import { codesNamed } from './codes-screen.ts'
import { currentSpecs } from './spec-state.ts'

/**
 * Joins four lists of findings in a fixed order and gives each the same category and view. Those
 * two fields are set after the spread, so they win over any that a finding brings along, and the
 * view must stay the key under which the codes screen is registered.
 */
export const codeFindings = (): QcFlag[] =>
  [...missingCodes(), ...codeFlags(requirementsInForce()), ...notCompliant(), ...notVerified()].map(flag => ({
    ...flag,
    category: 'Code',
    view: 'codes',
  }))

type Finding = Pick<QcFlag, 'severity' | 'message'>

/**
 * The texts are searched only while no code governs the project. As soon as one is chosen the list
 * is empty and so is the result.
 */
function missingCodes(): Finding[] {
  const { length } = gov().length > 0 ? [] : codesNamed(lib(), proj(), currentSpecs())
  const message = `${length} code(s) named in the quality plan or client specs do not govern the project yet — detect them`
  return length > 0 ? [{ severity: 'info', message }] : []
}

const notCompliant = (): Finding[] =>
  checkItems()
    .map(item => ({ ...item, ...checkOf(item) }))
    .filter(({ status }) => status === 'Not compliant')
    .map(({ label, title, note }) => ({
      severity: 'high',
      message: `Not compliant with ${label}: ${title}${note ? ` — ${note}` : ''}`,
    }))

function notVerified(): Finding[] {
  // A clause nobody has looked at has no status and so counts as open. With five clauses on which
  // the spec is silent, two Compliant, one N/A and two without a check, the count is 2.
  const { length } = checkItems().filter(item => {
    const { status } = checkOf(item)
    return !item.specCovers && status !== 'Compliant' && status !== 'N/A'
  })
  const message = `${length} code minimum(s) not covered by the client spec are not yet verified`
  return length > 0 ? [{ severity: 'info', message }] : []
}
