// A person's certificates, each of which is renewed after some years.
import { daysBetween, validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { Certificate } from './records.ts'

/** One of the same kind, whose number may not have been known. */
export const isSameCard = (one: Certificate, other: Certificate): boolean =>
  nameKey(one.type) === nameKey(other.type) &&
  isSame(one.number, other.number) &&
  // A technician has a card of one type for each method.
  (!/^NDE\b/i.test(other.type) || isSame(one.level, other.level))

const isSame = (one: string | undefined, other: string | undefined): boolean =>
  !one?.trim() || !other?.trim() || nameKey(one) === nameKey(other)

/** What its holder inspected under the earlier term still rests on that, and an auditor asks for its paper. */
export function withEarlierTerm(now: Certificate, before: Certificate): Certificate {
  const { issued, expires = '', doc, docName, earlier = [] } = before
  if (!isRenewal(expires, now.expires || '9999-12-31')) return now
  const isOldPaper = now.doc === doc
  return {
    ...now,
    ...(isOldPaper && { doc: undefined, docName: undefined }),
    earlier: [...earlier, { issued, expires, doc, docName }],
  }
}

/** A day that is moved a little is a correction. */
const isRenewal = (ended: Day, ends: Day): boolean =>
  validDate(ended) && validDate(ends) && daysBetween(ended, ends) > 30

/** Many type the dates of the renewed card over those of the last one. */
export const withEarlierTerms = (typed: readonly Certificate[], before: readonly Certificate[]): Certificate[] =>
  typed.map(cert => {
    const gone = before.find(
      old => isSameCard(old, cert) && !typed.some(({ type, expires }) => type === old.type && expires === old.expires),
    )
    return gone ? withEarlierTerm(cert, gone) : cert
  })

export const isCurrent = ({ expires = '' }: Pick<Certificate, 'expires'>, day: Day): boolean =>
  !validDate(expires) || expires >= day

/** Whether it held on that day, if only before it was renewed. */
export const heldOn = ({ earlier = [], ...last }: Certificate, day: Day): boolean =>
  [last, ...earlier].some(term => isCurrent(term, day) && !(validDate(term.issued) && term.issued! > day))
