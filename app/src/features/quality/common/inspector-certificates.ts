// Visual inspections by somebody who did not hold what the project asks of an inspector on that day.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { heldOn } from './certificates.ts'
import { isHeldBy } from './competence.ts'
import type { Certificate, SigningAuthority, StaffRecord } from './records.ts'

/**
 * Judges each visual by the day it was made, not by today, so a certificate that lapsed later
 * raises no flag.
 */
export function uncertifiedInspections(
  welds: readonly WeldRecord[],
  staff: readonly StaffRecord[],
  { rules }: SigningAuthority,
): QcFlag[] {
  // Rules of another kind, or with a blank certificate, ask nothing of an inspector.
  const needed = rules.filter(({ kind, cert }) => kind === 'hold' && cert.trim()).map(({ cert }) => nameKey(cert))
  if (needed.length === 0) return []
  // One of the needed certificates is enough, but the same certificate must both match and be
  // valid on that day.
  const holds = (cert: Certificate, day: Day) => needed.some(name => isHeldBy(name, cert)) && heldOn(cert, day)
  // Of two people with one name the first counts, as in `staffOf`.
  const byName = new Map(staff.toReversed().map(person => [nameKey(person.name), person]))
  return welds.flatMap(({ id, weldNo, visualBy, visualDate = '' }): QcFlag[] => {
    // Without an inspector, a valid day or a staff record of that name nothing can be judged, and
    // the weld is passed over.
    const person = visualBy && validDate(visualDate) && byName.get(nameKey(visualBy))
    if (!person || person.certs.some(cert => holds(cert, visualDate))) return []
    // The group key holds the person's id, so all such welds of one inspector share a group.
    return [
      {
        severity: 'high',
        category: 'Competence',
        message: `Weld ${weldNo}: visual accepted by ${person.name} on ${visualDate} without a current ${needed.join(' / ')}`,
        weldId: id,
        weldNo,
        group: `vis-cert|${person.id}`,
        groupMsg: `{n} visual inspections by ${person.name} were made without a current inspector certification`,
      },
    ]
  })
}
