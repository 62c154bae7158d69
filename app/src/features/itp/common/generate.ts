// Drafts an inspection and test plan from the client's specification and the governing codes. A person reviews it.
import { inForce, type SpecInForce } from '../../specs/common/codes/in-force.ts'
import { label, library } from '../../specs/common/codes/library.ts'
import type { CodeLibrary } from '../../specs/common/codes/records.ts'
import type { ProjectToSetUp } from '../../specs/common/project-setup.ts'
import type { SpecRequirement } from '../../specs/common/records.ts'
import { isHoldPoint, WITNESS_POINT } from '../../specs/common/text/points.ts'
import { DETAILS, noticeFor, unique } from './activity-details.ts'
import { kindOfWork } from './kind-of-work.ts'
import { ownActivities } from './own-activities.ts'
import type { ItpRow, Point } from './records.ts'
import { numbered } from './sections.ts'
import { pointsOfRow } from './spec-points.ts'
import { type Activity, OWNED, TEMPLATE } from './template.ts'

/**
 * Without a specification the plan falls back on the template and the governing codes; without
 * governing codes, on the project's industry to tell the kind of work.
 */
export interface ItpBasis {
  spec?: SpecInForce
  project: ProjectToSetUp & { industry?: string }
  lib?: CodeLibrary
  /** Ids of the governing codes. */
  governing?: readonly string[]
}

/**
 * Goes through TEMPLATE in its order and keeps an activity if the specification, a governing code
 * or usual practice calls for it. Later sources overwrite earlier ones in the row: template and
 * wording first, then DETAILS, then the specification's own table of points.
 */
export function generate({ spec, project, lib = library(), governing = [] }: ItpBasis): ItpRow[] {
  const required = inForce(lib, project, spec ? [spec] : [], governing)
  const { isOpen } = kindOfWork(governing, project.industry)
  // Keyed by the requirement object itself, so two clauses with the same words stay apart. The
  // value is undefined for a requirement that is no row of a table.
  const inTable = new Map(spec?.reqs.map(req => [req, pointsOfRow(req.text)]))
  // Once the table names a client point anywhere, a blank in that column means that the client has
  // none there.
  const hasClient = [...inTable.values()].some(row => row?.points.client)
  const elsewhere = new Set(spec?.reqs.filter(req => req.ofOtherTrade).map(({ text }) => text))
  const rows = TEMPLATE.flatMap(activity => {
    // A table row is matched by its activity cell alone, since its other cells would confuse the
    // cues. Prose must be about the activity and not be owned by another.
    const matched = (spec?.reqs ?? []).filter(req => {
      const row = inTable.get(req)
      return row ? activity.cues.test(row.activity) : isAbout(req, activity) && isOwnedBy(req, activity.key)
    })
    const provisions = lib.provisions
      .filter(({ code, topic }) => governing.includes(code) && activity.topics.includes(topic))
      .map(provision => label(lib, provision))
    // Open work loses just the tests that come by habit; one that the specification or a code asks
    // for still gets its row.
    const isUsual = activity.always && !(isOpen && activity.phase === 'Testing')
    if (!matched.length && !provisions.length && !isUsual) return []

    const row = rowOf(activity, matched, provisions)
    const texts = matched.map(req => req.text)
    const clauses = clausesOf(matched)
    const draft = { row, text: texts.join(' '), texts, clauses, required, values: spec?.values, elsewhere }
    Object.assign(row, DETAILS[activity.key]?.(draft))
    // Of several table rows for one activity, the first counts.
    const ofTable = matched.map(req => ({ clause: req.clause, ...inTable.get(req) })).find(({ points }) => points)
    if (ofTable) {
      const { points, notice, clause } = ofTable
      // The order matters: the blank must come before the points of the table, or it would wipe
      // out the client point just read.
      Object.assign(row, { ...(hasClient && { client: '' }), ...points })
      if (notice) row.notice = `${notice}${clause && ` (§${clause})`}`
    }
    // Has to come last, because the table may have changed the client point that decides whether
    // notice is due and of which kind.
    if (!row.notice && /[HW]/.test(row.client)) row.notice = noticeFor(draft, 'Hold and witness points', row.client)
    return row
  })
  // Hold points that match no template activity get rows of their own, after the template's.
  const own = ownActivities((spec?.reqs ?? []).filter(req => !req.ofOtherTrade)).map(row => {
    const all = { values: spec?.values, texts: [], clauses: [], elsewhere }
    const isOpen = !row.notice && /[HW]/.test(row.client)
    return isOpen ? { ...row, notice: noticeFor(all, 'Hold and witness points', row.client) } : row
  })
  // Rows are built with step 0 and get their real numbers here, once the order is final.
  return numbered([...rows, ...own])
}

/**
 * The first draft of a row. The specification outranks a code as its source, even where both
 * speak; a hold point in any matched clause outranks whatever clientPoint would read from the
 * wording.
 */
function rowOf(activity: Activity, matched: readonly SpecRequirement[], provisions: readonly string[]): ItpRow {
  const { key, phase, record, criteria, qc } = activity
  const source = matched.length ? 'spec' : provisions.length ? 'code' : 'standard'
  const text = matched.map(req => req.text).join(' ')
  return {
    id: key,
    step: 0,
    phase,
    activity: activity.activity,
    specRef: clausesOf(matched).join(', '),
    codeRef: unique(provisions).join('; '),
    ...{ criteria, record, extent: '', notice: '', qc },
    client: matched.some(isHoldPoint) ? 'H' : clientPoint(activity, text),
    tpi: '',
    source,
    comments: source === 'code' ? 'Client spec silent — governing code minimum applies' : '',
  }
}

const clausesOf = (reqs: readonly SpecRequirement[]): string[] => unique(reqs.map(({ clause }) => clause))

function isAbout(req: SpecRequirement, { cues, phase }: Activity): boolean {
  const { title = '', section, ofOtherTrade } = req
  // What an appendix on painting says of repairs is about the paint.
  if (ofOtherTrade && phase !== 'Coatings') return false
  // The heading is a second chance for a clause that does not name its subject, such as "Test at
  // 150 psi for 1 hour." under "Pressure test".
  return cues.test(inWhole(req)) || (cues.test(title || section) && isToldByHeading(req))
}

/** "PWHT charts shall be reviewed. This is a hold point.", "It shall contain: …": what, the paragraph named before. */
const inWhole = ({ text, para }: SpecRequirement): string => (/^(?:It|They|These|This)\b/.test(text) ? para : text)

/** "Hold point: do not backfill before the Engineer has accepted the test" stands under "HYDROSTATIC TEST". */
function isToldByHeading({ text, title = '', section }: SpecRequirement): boolean {
  // A notice that mentions a test still counts, as in "Notify the Owner 3 days before the pressure
  // test."
  const isNotice = /notice|notif/i.test(text) && !/\btests?\b/i.test(text)
  const isOfRecords = /record|report|document/i.test(title || section)
  // Notices name the inspector, who is no activity.
  const namesOther = TEMPLATE.some(({ key, cues }) => key !== 'insp' && cues.test(text))
  return !isNotice && !isOfRecords && !namesOther
}

/**
 * The first entry of OWNED whose cues fit decides alone; a requirement that fits none is open to
 * every activity.
 */
function isOwnedBy(req: SpecRequirement, key: string): boolean {
  const owner = OWNED.find(([cues]) => cues.test(inWhole(req)))?.[1]
  return owner === undefined || owner === key
}

/** What the specification's own words ask for. "Approved procedures" are no approval that is still to come. */
function clientPoint({ client, phase, cues }: Activity, text: string): Point {
  // "Pre-production meeting (W), hydrotest (H)", but not "procedure(s)"
  const own = new RegExp(`(?:${cues.source})[^,;(]{0,40}\\((?:([HWR]|(?<=\\s\\()S)|(h)old|(w)itness)\\)`, 'i').exec(
    text,
  )
  // One of three groups holds the letter: a bare mark, the h of "(hold)" or the w of "(witness)".
  // In "fit-up (W), hydrotest (H)" the gap may not cross a comma, so a cue for fit-up gets W and
  // not H.
  const point = own?.slice(1).find(Boolean)
  if (point) return point.toUpperCase() as Point
  // Attendance raises a weaker point to W but does not lower a hold of the template.
  if (isAttended(text)) return client === 'H' ? 'H' : 'W'
  const isToApprove =
    /for (?:\w+ )?(?:approval|acceptance|agreement|endorsement|consent)|(?:shall|must|to) be (?:\w+ )?approved|approval (?:shall|must)|subject to approval|approval of (?![^.;]*\b(?:expire|valid|lapse|renew))/i.test(
      text,
    )
  // Approval stops the work just before fabrication starts; in later phases the template's point
  // stands.
  return isToApprove && phase === 'Pre-fabrication' ? 'H' : client
}

const isAttended = (text: string): boolean =>
  WITNESS_POINT.test(text) || /\bin (?:the )?presence of\b|\bunder (?:the )?supervision of\b/i.test(text)
