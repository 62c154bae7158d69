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

export function certificationsOf({ req }: Passage): SpecCertification[] {
  const { text, clause, page, section, title = '' } = req
  // "The tests shall be carried out by personnel of level II", under "NON-DESTRUCTIVE TESTS"
  const isOfTests =
    /\b(?:tests?|examin\w+|inspect\w+|personnel)\b/i.test(text) && catsOf(`${section} ${title}`)[0] === 'NDE'
  return certificatesIn(isOfTests ? `NDE: ${text}` : text).map(([role, cert]) => ({ role, cert, clause, page, text }))
}

type Certificate = [role: string, cert: string]

export function certificatesIn(text: string): Certificate[] {
  const found = ofWeldingInspectors(text)
  const level = levelIn(text)
  if (level) found.push(['NDE Technician', `NDE Level ${level}`])
  const isOfCoatings = /\bCIP\b/i.test(text) || (/coating|paint/i.test(text) && /inspect/i.test(text))
  if (/\b(?:NACE|AMPP)\b/i.test(text) && isOfCoatings) found.push(['Coatings Inspector', 'NACE/AMPP CIP'])
  if (/inspector|certif/i.test(text)) {
    for (const [, number] of text.matchAll(/\bAPI\s+(510|570|653)\b/g)) found.push(['QC Inspector', `API ${number}`])
  }
  return found
}

const NAMES_INSPECTOR =
  /\b(?:inspectors?|visual examiners?)\b|\bCWIs?\b.*\binspect\b|\b(?:visual|inspection by).*\bCWIs?\b/i
const OTHER_INSPECTORS = /\b(?:CSWIP(?: \d\.\d)?|BGAS|CSA W178\.2|IWI)/g

function ofWeldingInspectors(text: string): Certificate[] {
  const found: Certificate[] = []
  if (/\bCWIs?\b|certified welding inspector/i.test(text)) {
    if (/QC Manager/i.test(text)) found.push(['QC Manager', 'CWI'])
    // "The QC Manager shall be a certified inspector", "…, the QC Manager an inspector with …": that is himself.
    const ofOthers = text.replace(/QC Manager(?: (?:shall|must) be)? an? [^,;]*inspector/i, '')
    // "CSWIP 3.1 or AWS CWI": whoever holds one of them lacks nothing.
    const others = /\bor\b/.test(text) ? (text.match(OTHER_INSPECTORS) ?? []) : []
    if (NAMES_INSPECTOR.test(ofOthers)) found.push(['QC Inspector', ['CWI', ...others].join(' or ')])
  }
  if (/\bSCWI\b/.test(text)) found.push([ROLES.find(([, fits]) => fits(text))?.[0] ?? 'QC Inspector', 'SCWI'])
  return found
}

/** "Procedures shall be approved by a Level III" asks nothing of the technicians. */
const LEVEL =
  /(?<!\b(?:approved?|prepared|reviewed) by (?:\w+ ){0,3})Level[\s-]+(III|II|2|3)\b|\b([23])(?=(?:nd|rd) (?:degree|level))/i
const OF_NDE =
  /SNT-TC-1A|CP-189|ASNT|ISO 9712|\bPCN\b|\bCGSB\b|\bND[ET]\b|non-?destructive|radiograph|film|\bexamination\b.*\bpersonnel\b/i

/** Where Level II is enough, it is asked for. */
function levelIn(text: string): 'II' | 'III' | undefined {
  const level = LEVEL.exec(text)?.slice(1).find(Boolean)
  if (!level || !OF_NDE.test(text)) return undefined
  return /^(?:III|3)$/i.test(level) && !/Level[\s-]+(?:II|2)\b/i.test(text) ? 'III' : 'II'
}
