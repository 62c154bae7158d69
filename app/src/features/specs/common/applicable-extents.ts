// Which extents of examination can become rules of the project: one for each line class, and one for each joint type.
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { NdeExtent, Source } from './records.ts'
import { plainNumbers } from './values/numbers.ts'

const JOINT_TYPES: Readonly<Record<string, string>> = { socket: 'SW', fillet: 'FW', branch: 'BR' }

const jointTypesOf = ({ joints }: NdeExtent): string[] => joints.split(', ').flatMap(joint => JOINT_TYPES[joint] ?? [])

/** "100% RT of branch welds" says nothing of the line class's butt welds. */
const isOfJointTypes = (extent: NdeExtent): boolean =>
  extent.joints !== '' && jointTypesOf(extent).length === extent.joints.split(', ').length

/** "MT (PT for austenitic stainless steel)": there the metal chooses the method, not the welds. */
const METHOD_OF_METAL =
  /\b(?:MT|PT|magnetic particle|penetrant)\b[^.;,%]{0,20}?\b(?:for|on|of) (?:[\w/-]+ ){0,4}?(?:steels?|materials?|alloys?)\b/gi

/** Steel that is not magnetic has no magnetic particle examination. */
export const isEither = (method: string): boolean => /^(?:MT\/PT|PT\/MT)$/.test(method)

/** When the welds are examined, and by which standard, limits none of them. */
const WHEN_AND_HOW =
  /\b(?:after|before|prior to|upon) [^,;.%]*|\b(?:in accordance with|according to|as per|to) (?:(?:ASME|AWS|API|EN|ISO|BPVC|Section|Article|[BD]\d+|[\dIVX.,-]+)\b[\s.]*)+|\bunless (?:otherwise )?(?:noted|specified|stated|shown|indicated)[^,;.]*/gi
/** A clause on all welds of a kind names them and the method, and nothing else. */
const STEMS =
  /^(?:weld|joint|butt|branch|socket|fillet|seal|attachment|nozzle|connection|radiograph|x-?ray|ultraso|magnetic|particle|liquid|dye|penetrant|volumetric|surface|visual|non-?destructive|nde|ndt|examin|inspect|test|check|random|percent|requir|perform|provid|receiv|subject|appl|exempt|exclu)/i
const WORDS = new Set(
  "agency all and any are be but by carried cent client company completed contractor control done each either every extent fabricator finished following follows for from full girth have independent laboratory lap least length lots made means method minimum mpi must need not only other out owner owner's paut per pipe piping production project set-in set-on shall sleeve spot structural support table than the their third-party type undergo using which will with".split(
    ' ',
  ),
)

/** Without a line class a rule holds for every weld of the kind, and an exemption leaves all of them unexamined. */
export const isOfAllWelds = ({ text }: Pick<Source, 'text'>): boolean => {
  const words = plainNumbers(text).replace(METHOD_OF_METAL, ' ').replace(WHEN_AND_HOW, ' ')
  return (
    !/\b[A-Z]+-?\d/.test(words) &&
    (words.match(/[a-z][a-z-]{2,}/gi) ?? []).every(word => STEMS.test(word) || WORDS.has(word.toLowerCase()))
  )
}

/** Tie-ins: a rule for all would go too far. */
const isOfSomeWelds = ({ words }: NdeExtent): boolean =>
  /\btie-?ins?\b|\bfirst\b|\bclosure|\bgolden|not (?:be )?(?:pressure |hydro)?tested|\bcrossings?\b/i.test(words)

/** "Branch welds over 19 mm", "NPS 2 and larger" */
const OF_A_SIZE =
  /\b(?:NPS|DN)\s?\d|\b(?:over|above|below|under|than|up to|exceeding|exceeds)\s\d[\d./]*\s?(?:mm|in\b|inch|["”″])|\d\s?(?:mm|inch(?:es)?|in\.|["”″])\s(?:and|or)\s(?:over|larger|smaller|thicker|above|below|under|less|greater)/i

const isVolumetric = ({ method }: NdeExtent): boolean => /RT|UT/.test(method)

const isOfLineClass = (extent: NdeExtent): boolean =>
  extent.lineClass !== '' && isVolumetric(extent) && !isOfJointTypes(extent) && !isOfSomeWelds(extent)

/** Without a method there is nothing to count. */
const isOfWholeJointTypes = (extent: NdeExtent): boolean =>
  extent.method !== 'NDE' &&
  isOfJointTypes(extent) &&
  (extent.lineClass ? !isOfSomeWelds(extent) : isOfAllWelds(extent)) &&
  !OF_A_SIZE.test(extent.words)

/** "100% when thicker than 19 mm, otherwise 10%": the rule of the line class is 10%. */
const isOfSomeSizes = (extent: NdeExtent, extents: readonly NdeExtent[]): boolean =>
  OF_A_SIZE.test(extent.words) &&
  extents.some(
    other =>
      isOfLineClass(other) && !OF_A_SIZE.test(other.words) && nameKey(other.lineClass) === nameKey(extent.lineClass),
  )

const isRuleOfLineClass = (extent: NdeExtent, extents: readonly NdeExtent[]): boolean =>
  isOfLineClass(extent) && !isOfSomeSizes(extent, extents)

/** Where a line class has several, the highest holds. */
export const lineClassExtents = (extents: readonly NdeExtent[]): NdeExtent[] =>
  highest(
    extents.filter(extent => isRuleOfLineClass(extent, extents)),
    ({ lineClass }) => [nameKey(lineClass)],
  ).map(({ extent }) => extent)

interface JointExtent {
  extent: NdeExtent
  /** "SW|A1", or "SW|" for every line class. */
  key: string
}

export const jointExtents = (extents: readonly NdeExtent[]): JointExtent[] =>
  highest(extents.filter(isOfWholeJointTypes), extent =>
    jointTypesOf(extent).map(jointType => `${jointType}|${extent.lineClass}`),
  )

/** Those that no rule of the project can carry. */
export const otherExtents = (extents: readonly NdeExtent[]): NdeExtent[] =>
  extents.filter(extent => !isRuleOfLineClass(extent, extents) && !isOfWholeJointTypes(extent))

function highest(extents: readonly NdeExtent[], keysOf: (extent: NdeExtent) => string[]): JointExtent[] {
  const found = new Map<string, NdeExtent>()
  for (const extent of extents) {
    for (const key of keysOf(extent)) if (extent.pct > (found.get(key)?.pct ?? -1)) found.set(key, extent)
  }
  return Array.from(found, ([key, extent]) => ({ key, extent }))
}
