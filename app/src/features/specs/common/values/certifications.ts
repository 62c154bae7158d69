// The certificates that a specification asks of each role.
import type { SpecCertification } from '../records.ts'
import type { Passage } from '../requirements.ts'
import { catsOf } from '../text/categories.ts'

/** The first that fits. */
const ROLES: readonly [string, (text: string) => boolean][] = [
  ['QC Manager', text => /QC Manager|quality manager/i.test(text)],
  ['Coatings Inspector', text => /coating/i.test(text)],
  ['NDE Technician', text => /\bND[ET]\b|non-?destructive|radiograph|film|examin/i.test(text) && /Level/i.test(text)],
  ['QC Inspector', text => /inspector/i.test(text)],
]

/** "CSWIP 3.1 or AWS CWI": whoever holds one of them lacks nothing. */
const ALSO_TAKEN =
  /\b(?:CSWIP(?: \d\.\d)?|BGAS|CSA W178\.2|IWI)(?=.*\bor\b)|(?<=\bor .*)\b(?:CSWIP(?: \d\.\d)?|BGAS|CSA W178\.2|IWI)/g

export function certificationsOf({ req }: Passage): SpecCertification[] {
  const { text, clause, page, section, title = '' } = req
  // "The tests shall be carried out by personnel of level II", under "NON-DESTRUCTIVE TESTS"
  const isOfTests =
    /\b(?:tests?|examin\w+|inspect\w+|personnel)\b/i.test(text) && catsOf(`${section} ${title}`)[0] === 'NDE'
  return certificatesIn(isOfTests ? `NDE: ${text}` : text).map(([role, cert]) => ({ role, cert, clause, page, text }))
}

export function certificatesIn(text: string): [role: string, cert: string][] {
  const found: [string, string][] = []
  const role = ROLES.find(([, fits]) => fits(text))?.[0]
  if (/\bCWIs?\b|certified welding inspector/i.test(text)) {
    if (/QC Manager/i.test(text)) found.push(['QC Manager', 'CWI'])
    // "The QC Manager shall be a certified inspector", "…, the QC Manager an inspector with …": that is himself.
    const ofOthers = text.replace(/QC Manager(?: (?:shall|must) be)? an? [^,;]*inspector/i, '')
    if (
      /\b(?:inspectors?|visual examiners?)\b|\bCWIs?\b.*\binspect\b|\b(?:visual|inspection by).*\bCWIs?\b/i.test(
        ofOthers,
      )
    )
      found.push(['QC Inspector', ['CWI', ...(text.match(ALSO_TAKEN) ?? [])].join(' or ')])
  }
  if (/\bSCWI\b/.test(text)) found.push([role ?? 'QC Inspector', 'SCWI'])

  // "Procedures shall be approved by a Level III" asks nothing of the technicians.
  const level =
    /(?<!\b(?:approved?|prepared|reviewed) by (?:\w+ ){0,3})Level[\s-]+(III|II|2|3)\b|\b([23])(?=(?:nd|rd) (?:degree|level))/i
      .exec(text)
      ?.slice(1)
      .find(Boolean)
  if (
    level &&
    /SNT-TC-1A|CP-189|ASNT|ISO 9712|\bPCN\b|\bCGSB\b|\bND[ET]\b|non-?destructive|radiograph|film|\bexamination\b.*\bpersonnel\b/i.test(
      text,
    )
  ) {
    const isThird = /^(?:III|3)$/i.test(level) && !/Level[\s-]+(?:II|2)\b/i.test(text)
    found.push(['NDE Technician', isThird ? 'NDE Level III' : 'NDE Level II'])
  }
  if (
    /\b(?:NACE|AMPP)\b/i.test(text) &&
    (/\bCIP\b/i.test(text) || (/coating|paint/i.test(text) && /inspect/i.test(text)))
  )
    found.push(['Coatings Inspector', 'NACE/AMPP CIP'])
  if (/inspector|certif/i.test(text)) {
    for (const [, number] of text.matchAll(/\bAPI\s+(510|570|653)\b/g)) found.push(['QC Inspector', `API ${number}`])
  }
  return found
}
