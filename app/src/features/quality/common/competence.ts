// Whether everybody on a project holds the certifications that the quality plan asks of their role.
import { daysBetween, validDate } from '../../../base/kernel/common/days.ts'
import type { Day, Project } from '../../../base/kernel/common/records.ts'
import { DEFAULT_ROLE_REQS } from './plan.ts'
import type { Certificate, StaffRecord } from './records.ts'

export interface CompetenceRow {
  staffId: string
  name: string
  role: string
  /** As the plan names it. */
  cert: string
  held?: Certificate
  status: 'missing' | 'expired' | 'expiring' | 'current'
  expires: Day
}

/** Days before its end in which a certificate is about to expire. */
const SOON = 30

/** "NACE/AMPP CIP" is "nace ampp cip". */
const plain = (text = ''): string => text.toUpperCase().replace(/[^A-Z\d]/g, '')

/** Any of "CWI or CSWIP 3.1" is enough; the register proposes that as the name of a certificate, too. */
export const eitherOf = (cert: string): string[] => [cert, ...cert.split(/\sor\s/i)]

/** "NDE Level II" is also held by who has "ISO 9712 RT" at level 2, or level III. */
const ANY_NDE = /^ND[ET] level (?=[I1-3]+$)/i
const NDE_SCHEMES = /(?:EN )?(?:ISO )?9712(?:[:-]\d+)*|SNT-?TC-?1A|CP-?189|\b(?:ASNT|ND[ET]|[RUPMV]T(?=\d?\b))/gi

const levelIn = (text = ''): number => {
  const [, roman, digit] = /(?<![A-Z])(I{1,3})(?![A-Z])|(?<!\d)([1-3])(?![\d.])/i.exec(text) ?? []
  return roman?.length ?? Number(digit ?? 0)
}

export function isHeldBy(needed: string, { type, level }: Certificate): boolean {
  if (plain(type) === plain(needed)) return true
  const named = type.replace(NDE_SCHEMES, '')
  return ANY_NDE.test(needed) && named !== type && (levelIn(named) || levelIn(level)) >= levelIn(needed)
}

export function competence(project: Project | undefined, staff: readonly StaffRecord[], day: Day): CompetenceRow[] {
  const needed = (project?.plan?.roleReqs ?? DEFAULT_ROLE_REQS).filter(({ cert }) => plain(cert))
  return (project?.team ?? []).flatMap(({ staffId, role: assigned, to }) => {
    const person = staff.find(({ id }) => id === staffId)
    if (!person) return []
    const role = assigned || person.role
    const hasLeft = validDate(to) && to < day
    return needed
      .filter(row => plain(role) && plain(row.role) === plain(role))
      .map(({ cert }): CompetenceRow => {
        const held = latest(person.certs.filter(held => eitherOf(cert).some(needed => isHeldBy(needed, held))))
        const expires = held?.expires ?? ''
        // A certificate that ended later takes nothing from the work that he did here.
        const status = hasLeft && held && !(validDate(expires) && expires < to) ? 'current' : statusOf(held, day)
        return { staffId, name: person.name, role, cert, held, status, expires }
      })
  })
}

/** One that does not expire is later than any. */
const latest = (certs: readonly Certificate[]): Certificate | undefined =>
  certs.reduce<Certificate | undefined>(
    (found, cert) => (!found || (cert.expires || '9999') > (found.expires || '9999') ? cert : found),
    undefined,
  )

function statusOf(held: Certificate | undefined, day: Day): CompetenceRow['status'] {
  if (!held) return 'missing'
  const { expires = '' } = held
  if (!validDate(expires)) return 'current'
  if (expires < day) return 'expired'
  return daysBetween(day, expires) <= SOON ? 'expiring' : 'current'
}
