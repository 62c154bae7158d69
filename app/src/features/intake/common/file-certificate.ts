// A renewed certificate takes the place of the one that it renews.
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { Certificate } from '../../quality/common/records.ts'

/** The same card, or one of the same kind whose number nobody knew. */
export function fileCertificate(certificates: readonly Certificate[], added: Certificate): Certificate[] {
  const at = certificates.findIndex(
    ({ type, number, level }) =>
      nameKey(type) === nameKey(added.type) &&
      isSame(number, added.number) &&
      // A technician has a card of one type for each method.
      (!/^NDE\b/i.test(added.type) || isSame(level, added.level)),
  )
  return at < 0 ? [...certificates, added] : certificates.with(at, { ...certificates[at], ...added })
}

const isSame = (one: string | undefined, other: string | undefined): boolean =>
  !one?.trim() || !other?.trim() || nameKey(one) === nameKey(other)
