// Joints that a specification exempts from NDE.
import type { NdeExemption } from '../records.ts'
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

export function exemptionsOf(passage: Passage): NdeExemption[] {
  const { req, words, paragraph } = passage
  const ofRow = exemptionsOfRow(passage, paragraph.row?.columns ?? [])
  if (ofRow.length > 0) return ofRow
  const cue = EXEMPTION.exec(words)
  // "Instrument air service: 5% RT. Socket welds are exempt." exempts no others.
  const scope = paragraph.lead ? paragraph.text : words
  if (!cue || !EXAMINATION.test(words) || LIMIT.test(scope) || CONDITION.test(words.slice(0, cue.index))) return []
  if (ASKS.test(words.replace(cue[0], ''))) return []
  const { clause, page, text } = req
  return EXEMPT_JOINTS.filter(([, joint]) => joint.test(words)).map(([jointType]) => ({
    jointType,
    lineClass: lineClassesIn(scope)[0] ?? '',
    visualOnly: VISUAL_ONLY.test(words),
    clause,
    page,
    text,
  }))
}

const VISUAL_CELL = /^(?:visual|VT)(?: (?:examination|inspection))?(?: only)?$/i
const IN_HEADINGS: Readonly<Record<string, NdeExemption['jointType']>> = { socket: 'SW', fillet: 'FW', branch: 'BR' }

/** "Piping class A1A | Butt welds 5% RT | Socket and branch welds Visual": without a class it would go too far. */
function exemptionsOfRow({ req: { clause, page, text } }: Passage, row: readonly Column[]): NdeExemption[] {
  const joints = row
    .filter(({ value }) => VISUAL_CELL.test(value))
    .flatMap(({ heading }) => jointsIn(heading).split(', '))
    .flatMap(joint => IN_HEADINGS[joint] ?? [])
  return lineClassesOfRow(row).flatMap(lineClass =>
    joints.map(jointType => ({ jointType, lineClass, visualOnly: true, clause, page, text })),
  )
}
