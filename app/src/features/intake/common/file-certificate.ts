// A renewed certificate takes the place of the one that it renews.
import { isSameCard, withEarlierTerm } from '../../quality/common/certificates.ts'
import type { Certificate } from '../../quality/common/records.ts'

export function fileCertificate(certificates: readonly Certificate[], added: Certificate): Certificate[] {
  const at = certificates.findIndex(known => isSameCard(known, added))
  const known = certificates[at]
  return known ? certificates.with(at, withEarlierTerm({ ...known, ...added }, known)) : [...certificates, added]
}
