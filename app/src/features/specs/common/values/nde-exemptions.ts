// Joints that a specification exempts from NDE.
import type { ExemptJoint, NdeExemption } from '../records.ts'
import type { Passage } from '../requirements.ts'
import type { Column } from '../text/tables.ts'
import { EXEMPT_JOINTS, jointsIn, lineClassesIn } from './nde-words.ts'
import { lineClassesOfRow } from './table-extents.ts'

const EXEMPTION =
  /\b(?:(?<!\bnot (?:be )?)(?:exempt|excluded)|not required|need not|shall not require|(?<!\bthat )do not require|are not subject|no volumetric|no NDE|no radiograph)/i
const EXAMINATION = /radiograph|volumetric|examination|\b(?:NDE|NDT|RT|UT)\b/i

/** "Where radiography is not required, …" exempts nothing. */
const CONDITION = /\b(?:when|where|if|unless|except)\b[^,;]*$/i
/** "…, socket welds shall be examined by MT" asks for an examination of the same joints. */
const ASKS =
  /\b(?:shall|must|are to|is to)(?: also)? be (?:(?!visual)\w+ )?(?:examined|tested|radiographed|inspected)\b(?! (?:visually|by visual|by VT))/i
/** With a limit the joint type as a whole is not exempt. */
const LIMIT =
  /\b(?:thick|thinner|diameter|NPS|DN|inch|inches|mm|psig?|bar|pressure|temperature|services?)\b|\b(?:under|over|below|above|than|up to)\s+(?:NPS|DN|\d)|\d\s?["”″]/i

const VISUAL_ONLY =
  /\b(?:visual(?:ly)?(?: (?:examination|inspection|examined|inspected))? only|VT only|only visual|other than visual)/i

/**
 * The first sentence that exempts a kind of joint counts: what a later one says of it may be meant for other lines.
 * A table exempts them class by class.
 */
export function exemptions(passages: readonly Passage[]): NdeExemption[] {
  const found: NdeExemption[] = []
  for (const passage of passages) {
    const { row } = passage.paragraph
    for (const exemption of row ? ofRow(passage, row.columns) : ofSentence(passage)) {
      const { jointType, lineClass } = exemption
      const isKnown = found.some(other => other.jointType === jointType && (!row || other.lineClass === lineClass))
      if (!isKnown) found.push(exemption)
    }
  }
  return found
}

function ofSentence({ req, words, paragraph }: Passage): NdeExemption[] {
  // "Instrument air service: 5% RT. Socket welds are exempt." exempts no others.
  const scope = paragraph.lead ? paragraph.text : words
  if (LIMIT.test(scope)) return []
  const { clause, page, text } = req
  const lineClass = lineClassesIn(scope)[0] ?? ''
  const visualOnly = VISUAL_ONLY.test(words)
  return exemptIn(words).map(jointType => ({ jointType, lineClass, visualOnly, clause, page, text }))
}

function exemptIn(words: string): ExemptJoint[] {
  const cue = EXEMPTION.exec(words)
  if (!cue || !EXAMINATION.test(words) || CONDITION.test(words.slice(0, cue.index))) return []
  if (ASKS.test(words.replace(cue[0], ''))) return []
  return EXEMPT_JOINTS.filter(([, joint]) => joint.test(words)).map(([jointType]) => jointType)
}

const VISUAL_CELL = /^(?:visual|VT)(?: (?:examination|inspection))?(?: only)?$/i
const IN_HEADINGS: Readonly<Record<string, ExemptJoint>> = { socket: 'SW', fillet: 'FW', branch: 'BR' }

/** "Piping class A1A | Butt welds 5% RT | Socket and branch welds Visual": without a class it would go too far. */
function ofRow({ req: { clause, page, text } }: Passage, row: readonly Column[]): NdeExemption[] {
  const exempt = row.flatMap(({ heading, value }) => {
    if (!VISUAL_CELL.test(value))
      return LIMIT.test(value)
        ? []
        : exemptIn(value).map(jointType => ({ jointType, visualOnly: VISUAL_ONLY.test(value) }))
    const joints = jointsIn(heading).split(', ')
    return joints.flatMap(joint => IN_HEADINGS[joint] ?? []).map(jointType => ({ jointType, visualOnly: true }))
  })
  return lineClassesOfRow(row).flatMap(lineClass => exempt.map(joint => ({ ...joint, lineClass, clause, page, text })))
}
