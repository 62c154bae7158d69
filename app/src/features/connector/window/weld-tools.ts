// What assistants may ask about welds, welders and procedures.
import { validDate } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { db, inProject } from '../../../base/kernel/window/database.ts'
import { show } from '../../../trade/pipe-sizes.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import type { WelderRecord, WeldRecord } from '../../welding/common/records.ts'
import { openRejects } from '../../welding/common/results.ts'
import { type ContinuityRow, continuityRows, SOON_DAYS } from '../../welding/window/continuity-rows.ts'
import { flagsOf, LIMIT, limited } from './project-tools.ts'
import { answered, oneOf, PROJECT, refused, type Tool, text } from './tools.ts'

/**
 * Both find_welds and get_weld answer with this shape, so a field added here reaches the two of
 * them. Blank dates and results become null, and a selected examination without a result reads
 * 'pending'. nde is null for a weld that was not selected, which keeps "not selected" apart from
 * "selected, no result yet".
 */
const weldOut = (weld: WeldRecord): object => ({
  weldNo: weld.weldNo,
  drawing: weld.drawing,
  sheet: weld.sheet,
  system: weld.system,
  spool: weld.spool,
  lineClass: weld.lineClass,
  size: weld.size,
  outsideDiameter: show(weld, 'od'),
  thickness: weld.thk,
  pNo: weld.pNo,
  material: weld.material,
  joint: weld.jointType,
  wps: weld.wps,
  welders: weld.welders,
  weldDate: weld.weldDate || null,
  visual: weld.visual || null,
  nde: weld.ndeSelected
    ? {
        method: weld.ndeMethod,
        result: weld.ndeResult || 'pending',
        report: weld.ndeReport || null,
        date: weld.ndeDate || null,
      }
    : null,
  // Without them an assistant would say that a weld lacks an examination that it had.
  ...(weld.exams?.length && {
    otherNde: weld.exams.map(({ method, result, report, date }) => ({
      ...{ method, result: result || 'pending', report: report || null, date: date || null },
    })),
  }),
  hold: weld.hold === true,
  ...(weld.notes && { notes: weld.notes }),
})

/**
 * A date that validDate refuses, blank or malformed, counts as not welded, so each weld falls
 * under exactly one of welded and not_welded.
 */
const isWelded = ({ weldDate }: WeldRecord): boolean => validDate(weldDate)

/**
 * The keys are also the choices that find_welds offers for status, so an entry added here is
 * offered to the assistant without another change.
 */
const STATUSES: Record<string, (weld: WeldRecord) => boolean> = {
  any: () => true,
  not_welded: weld => !isWelded(weld),
  welded: isWelded,
  // Further examinations count too: a weld that was not selected is still pending when one of its
  // exams has no result. The default stands in for records without an exams list.
  nde_pending: ({ ndeSelected, ndeResult, exams = [] }) =>
    (ndeSelected && !ndeResult) || exams.some(({ result }) => !result),
  rejected: weld => weld.visual === 'Reject' || openRejects(weld).length > 0,
  on_hold: ({ hold }) => hold === true,
}

/** Everything that is written in a record, however deep. */
const valuesIn = (value: unknown): unknown[] =>
  value instanceof Object ? Object.values(value).flatMap(valuesIn) : [value]

/**
 * The two ids are taken out first, or a search could hit characters of an internal id that nobody
 * sees. The remaining values, nested examinations included, are joined with spaces and compared as
 * one text; field names are not searched.
 */
function mentions({ id: _, projectId: __, ...fields }: WeldRecord, wanted: string): boolean {
  return nameKey(valuesIn(fields).join(' ')).includes(nameKey(wanted))
}

/**
 * Compares the whole name after both sides went through nameKey, unlike the drawing filter below,
 * which takes a part.
 */
const isNamed = (name: string | undefined, wanted: string): boolean => nameKey(name) === nameKey(wanted)

/** What each filter leaves. */
const FILTERS: Record<string, (weld: WeldRecord, wanted: string) => boolean> = {
  text: mentions,
  // A part of the number is enough: 'ISO-10' also finds ISO-1001. get_weld compares the whole
  // number instead.
  drawing: ({ drawing }, wanted) => nameKey(drawing).includes(nameKey(wanted)),
  lineClass: ({ lineClass }, wanted) => isNamed(lineClass, wanted),
  // The field can hold several stamps, so it is split and compared stamp by stamp. A weld made by
  // two welders is found under either, and a stamp that is merely part of another does not match.
  welder: ({ welders }, wanted) => weldersOf(welders).some(stamp => stampKey(stamp) === stampKey(wanted)),
  wps: ({ wps }, wanted) => isNamed(wps, wanted),
  // A status without an entry in STATUSES filters nothing out.
  status: (weld, wanted) => STATUSES[wanted]?.(weld) ?? true,
}

/**
 * The order of the checks matters: a suspension outranks a missing test date, and both outrank the
 * day count. With -1 days left the answer is LAPSED, with 0 it is 'due in 0 days', and above
 * SOON_DAYS it is 'current'. The CONTINUITY patterns match the start of these texts, so the two
 * must change together.
 */
function statusOf({ unknown, suspended, left }: ContinuityRow): string {
  if (suspended) return 'SUSPENDED'
  if (unknown) return 'no test date'
  if (left === undefined || Number.isNaN(left)) return ''
  if (left < 0) return 'LAPSED'
  return left <= SOON_DAYS ? `due in ${plural(left, 'day')}` : 'current'
}

/**
 * One entry for each row of continuityRows. The caller runs this inside inProject, because the
 * continuity period belongs to a project while the welder register is read whole.
 */
const welderOut = (welder: WelderRecord) => ({
  stamp: welder.stamp,
  name: welder.name,
  company: welder.company,
  qualifications: continuityRows(welder).map(row => ({
    process: row.process,
    wpq: row.wpqNo,
    maxThickness: row.maxThk || 'unlimited/unknown',
    diameterQualified: row.diaQual ?? '',
    positions: row.positions,
    fNo: row.fNo,
    qualified: row.qualDate,
    lastUsed: row.last,
    continuityDue: row.due,
    status: statusOf(row),
  })),
})

/**
 * Tested against the texts of statusOf. 'all' has no entry on purpose of the lookup: an undefined
 * pattern means that no welder is filtered out.
 */
const CONTINUITY: Partial<Record<string, RegExp>> = { lapsed: /^LAPSED/, due_within_30_days: /^due in/ }

export const WELD_TOOLS: readonly Tool[] = [
  {
    name: 'find_welds',
    kind: 'read',
    title: 'Find welds',
    description: 'Search the weld log. Filter by text, drawing, line class, welder stamp, WPS or status.',
    takes: {
      project: PROJECT,
      text: text(),
      drawing: text(),
      lineClass: text(),
      welder: text('Welder stamp'),
      wps: text(),
      status: oneOf(...Object.keys(STATUSES)),
      limit: LIMIT,
    },
    // limit is split off so that given holds the filters, whose argument names must equal the keys
    // of FILTERS. Each value that is not blank becomes one test. With drawing 'ISO-1' and status
    // 'welded' there are two, and a weld must pass both; with none, every weld passes.
    run({ limit, ...given }, { id }) {
      const wanted = Object.entries(FILTERS).flatMap(([name, leaves]) => {
        const value = given[name]
        return value ? (weld: WeldRecord) => leaves(weld, value) : []
      })
      const found = ofProject(db.welds, id).filter(weld => wanted.every(leaves => leaves(weld)))
      // count tells how many matched before the limit cuts the list, so the assistant can see that
      // there are more.
      return answered({ count: found.length, welds: limited(found, limit).map(weldOut) })
    },
  },
  {
    name: 'get_weld',
    kind: 'read',
    title: 'Get one weld',
    description: 'One weld with everything recorded on it and the flags raised against it.',
    takes: { project: PROJECT, weldNo: text(), drawing: text() },
    needs: ['weldNo'],
    // A blank weldNo matches nothing. Weld numbers can repeat across drawings: without a drawing
    // the first match is answered.
    run({ weldNo = '', drawing }, project) {
      const weld = ofProject(db.welds, project.id).find(
        one => weldNo && isNamed(one.weldNo, weldNo) && (!drawing || isNamed(one.drawing, drawing)),
      )
      if (!weld) return refused(`Weld ${weldNo} is not in ${project.name}.`)
      // Flags are worked out for the whole project and then narrowed to this weld by its id, not
      // by its number, which another drawing may use as well.
      const flags = flagsOf(project).filter(({ weldId }) => weldId === weld.id)
      return answered({ ...weldOut(weld), flags: flags.map(({ severity, message }) => ({ severity, message })) })
    },
  },
  {
    name: 'list_welders',
    kind: 'read',
    title: 'List welders',
    description:
      'Welders with each process qualification, thickness and positions, WPQ, and continuity (last use, due date, lapsed).',
    takes: {
      project: text('Project whose continuity period applies. Leave out for the open project.'),
      status: oneOf('all', 'lapsed', 'due_within_30_days'),
    },
    // A welder stays in the list when at least one qualification has the wanted status, and is
    // then shown with all qualifications, the current ones too.
    run({ status = 'all' }, { id }) {
      const welders = inProject(id, () => db.welders.map(welderOut))
      const wanted = CONTINUITY[status]
      return answered(
        wanted ? welders.filter(({ qualifications }) => qualifications.some(row => wanted.test(row.status))) : welders,
      )
    },
  },
  {
    name: 'list_wps',
    kind: 'read',
    title: 'List WPS register',
    description:
      'Every WPS in the register: process, P-Nos, thickness range, F-No, positions, and how it is qualified (PQR, SWPS or prequalified).',
    // Ignores the arguments and the project, since the register is read whole. A WPS without a
    // recorded basis is reported as qualified by PQR.
    run: () =>
      answered(
        db.wps.map(wps => ({
          number: wps.number,
          revision: wps.revision,
          process: wps.process,
          pNos: wps.pNos,
          thicknessMin: wps.thkMin,
          thicknessMax: wps.thkMax,
          diameterQualified: wps.diaQual ?? '',
          fNo: wps.fNo,
          positions: wps.positions,
          qualifiedBy: wps.basis || 'PQR',
          pqr: wps.pqr,
        })),
      ),
  },
]
