// Says an extent of examination of no line class in the words of its clause: "100% RT, flammable gas lines".
import type { NdeExtent } from './records.ts'
import { jointsIn } from './values/nde-words.ts'
import { isWithoutWelds } from './values/percentages.ts'

const MODAL = '(?:shall|must|are to|is to|will|requires?)'
/** "Butt welds of …", "the socket welds in …": what follows is the scope, and nothing is no limit at all. */
const WELDS =
  /^(?:the |all |each |every |other )*(?:(?:butt|girth|circumferential|groove|socket|fillet|branch|field|pipe|and|or) )*(?:welds?|joints?)(?: (?:of|in|on|for|at|within)(?: the| all)? )?/i

/** "Butt welds of flammable gas lines shall receive 100% RT", "Tie-ins, 100%" */
const BEFORE = new RegExp(`^([^%]{3,90}?)(?: ${MODAL}\\b|,? at least |:? \\d+%|,? not less than )`, 'i')
/** "Radiography shall cover 10% of butt welds in flammable gas lines." */
const AFTER = new RegExp(
  `%(?: random)?(?: (?:RT|UT|radiography|radiographic examination))? (?:of|on|for) (.{3,90}?)(?: ${MODAL}\\b|[.;,]?$)`,
  'i',
)

const EXAMINATION =
  /^(?:a minimum of|at least|random|spot|radiograph|the extent|examin|test|inspect(?!ion (?:group|class|level|category))|x-?ray|perform|provide|conduct|carry out|take|non-?destructive|ultrasonic|RT\b|UT\b|NDE\b)/i

export function extentInWords({ pct, method, joints, words, clause }: NdeExtent): string {
  const scope = scopeOf(words)
  const said = scope === undefined ? `: ${words.replace(/[.;,]$/, '')}` : scope && `, ${scope}`
  // Butt welds are what RT and UT are for.
  const welds = joints && joints !== 'butt' && !jointsIn(said) && ` of ${joints} welds`
  return `${pct}% ${method}${welds || ''}${said}${clause && ` (§${clause})`}`
}

/** Empty for all welds; none when the sentence is built otherwise and must stand as a whole. */
function scopeOf(sentence: string): string | undefined {
  // "(ii) Auxiliary steam: 100% RT"
  const words = sentence.replace(/^\([a-z\d]{1,4}\)\s/i, '')
  if (isWithoutWelds(words)) return ''
  // "Where the pressure exceeds 90% of the rating, 100% RT"
  if (words.split('%').length > 2) return undefined
  const before = BEFORE.exec(words)?.[1]
  const scope = before && !EXAMINATION.test(before) ? before : AFTER.exec(words)?.[1]
  return scope
    ?.replace(/,$/, '')
    .replace(WELDS, '')
    .trim()
    .replace(/^[A-Z](?=[a-z])/, letter => letter.toLowerCase())
}
