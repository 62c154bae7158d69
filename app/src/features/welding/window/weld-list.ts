// Which welds the weld log shows, and in which order.
import { atOnce, inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { forSearch, NUMCMP } from '../../../base/kernel/common/text.ts'
import { db, mine, proj, revision } from '../../../base/kernel/window/database.ts'
import { flagsFor, memoData } from '../../../base/kernel/window/flags.ts'
import { go } from '../../../base/kernel/window/screen.ts'
import { ndeRules } from '../common/nde-rules.ts'
import type { WeldRecord } from '../common/records.ts'
import { hasReject } from './weld-state.ts'

/** The open project's welds, in the order in which they were added. */
export const pWelds = (): WeldRecord[] => mine('welds')

export const weldsById = (): ReadonlyMap<string, WeldRecord> =>
  memoData('welds by id', () => new Map(pWelds().map(weld => [weld.id, weld])))

/** Rows of the weld log that are drawn at a time. */
const BATCH = 300

export type WeldFilter = 'all' | 'flagged' | 'nde' | 'excl' | 'reject' | 'hold' | 'lot'

/** What the weld log shows while the window is open. */
export const weldLog = {
  filter: 'all' as WeldFilter,
  search: '',
  /** What the filter of that name shows, such as an NDE lot: its welds stay in the list while they are worked through. */
  lot: { projectId: '', what: '', name: '', welds: new Set<string>() as ReadonlySet<string> },
  /** Rows drawn so far. */
  rows: BATCH,
  /** The weld whose row the arrow keys have reached. */
  at: '',
}

/** Another filter or search starts again with one batch of rows. */
export function showWelds(change: Partial<Pick<typeof weldLog, 'filter' | 'search' | 'lot'>>): void {
  Object.assign(weldLog, change, { rows: BATCH })
}

/** Opens the weld log with these alone: `what` they are is the filter's name, "NDE lot". */
export function openWelds(what: string, name: string, welds: readonly WeldRecord[]): void {
  const lot = { projectId: proj().id, what, name, welds: new Set(welds.map(({ id }) => id)) }
  showWelds({ filter: 'lot', search: '', lot })
  go('welds')
}

export function showMoreWelds(): void {
  weldLog.rows += BATCH
}

/** The drawer's first fields, which the search looks into as well. */
export const WELD_FIELDS = [
  ['weldNo', 'Weld no.'],
  ['drawing', 'Drawing / iso'],
  ['sheet', 'Sheet'],
  ['system', 'System'],
  ['spool', 'Spool'],
  ['lineClass', 'Line class'],
  ['size', 'Size (NPS)'],
  ['thk', 'Thickness (in)'],
  ['pNo', 'Material P-No'],
  ['material', 'Material'],
  ['heat1', 'Heat no. 1 (pipe)'],
  ['heat2', 'Heat no. 2 (fitting)'],
  ['jointType', 'Joint type'],
  ['wps', 'WPS'],
  ['welders', 'Welder stamp(s)'],
  ['weldDate', 'Weld date'],
] as const

export const SEARCHED = [...WELD_FIELDS.map(([key]) => key), 'ndeReport'] as const

type Test = (text: unknown) => boolean

/** Whether a further report on the weld is the one looked for: of another method, or one that a later one replaced. */
const hasOtherReport = ({ exams, ndeHistory }: WeldRecord, isWanted: Test): boolean =>
  Boolean(exams?.some(({ report }) => isWanted(report)) || ndeHistory?.some(({ report }) => isWanted(report)))

const FILTERS: Record<WeldFilter, () => (weld: WeldRecord) => boolean> = {
  all: () => () => true,
  flagged: () => weld => flagsFor(weld.id).some(flag => flag.severity !== 'info'),
  nde: () => weld => weld.ndeSelected === true,
  excl() {
    const ruleOf = ndeRules(proj())
    return weld => ruleOf(weld).excluded
  },
  reject: () => hasReject,
  hold: () => weld => weld.hold === true,
  lot: () => weld => weldLog.lot.welds.has(weld.id),
}

/** All welds that the search and the filter leave, not only the rows drawn. */
export const weldList = (): WeldRecord[] => searched().filter(FILTERS[filterNow()]())

/** Those of them that have been drawn. */
export const shownWelds = (): WeldRecord[] => weldList().slice(0, weldLog.rows)

/** A lot is of one project: any other shows all its welds. */
export const filterNow = (): WeldFilter =>
  weldLog.filter === 'lot' && weldLog.lot.projectId !== proj().id ? 'all' : weldLog.filter

let last = { key: '', found: [] as readonly WeldRecord[] }

const searchKey = (): string => `${db.currentProjectId}|${revision}|${forSearch(weldLog.search)}`

function searched(): readonly WeldRecord[] {
  if (last.key !== searchKey()) atOnce(searchInSteps())
  return last.found
}

/** Searching takes longer than a key press may wait. The redraws that follow take what was found. */
export function* searchInSteps(): Steps<void> {
  const key = searchKey()
  const wanted = forSearch(weldLog.search)
  const holds: Test = text => forSearch(text).includes(wanted)
  const isFound = (weld: WeldRecord) => SEARCHED.some(field => holds(weld[field])) || hasOtherReport(weld, holds)
  let found = yield* inSteps(wanted ? isFound : () => true)
  if (found.length === 0 && wanted.includes(' ')) found = yield* inSteps(findsWords(wanted))
  last = { key, found }
}

function* inSteps(isWanted: (weld: WeldRecord) => boolean): Steps<WeldRecord[]> {
  const found: WeldRecord[] = []
  for (const part of inParts(weldsInOrder())) {
    found.push(...part.filter(isWanted))
    yield
  }
  return found
}

/** Every word begins one of the weld's: "4101-01 9" is weld 9 on that drawing, where each counts its welds anew. */
export function findsWords(text: string): (weld: WeldRecord) => boolean {
  const plain = (value: string) =>
    ` ${forSearch(value)
      .replace(/[^\p{L}\d]+/gu, ' ')
      .trim()}`
  const words = text.split(' ').map(plain)
  return weld => {
    const all = plain(SEARCHED.map(field => weld[field] ?? '').join(' '))
    return words.every(word => all.includes(word))
  }
}

/** The project's welds by their numbers, those of one number by their drawings. */
export const weldsInOrder = (): readonly WeldRecord[] => memoData('welds in order', sortWelds)

const ORDER = ['weldNo', 'drawing', 'sheet'] as const

type Sorted = Pick<WeldRecord, (typeof ORDER)[number]>

let sorted: { welds: WeldRecord[]; by: Sorted[]; result: WeldRecord[] } = { welds: [], by: [], result: [] }

/** Most changes leave the order as it was, and comparing is far quicker than sorting. */
function sortWelds(): WeldRecord[] {
  const welds = pWelds()
  const isAsBefore =
    welds.length === sorted.welds.length &&
    welds.every((weld, at) => weld === sorted.welds[at] && ORDER.every(key => weld[key] === sorted.by[at]![key]))
  if (!isAsBefore) {
    const result = welds.toSorted(
      (a, b) => NUMCMP(a.weldNo, b.weldNo) || NUMCMP(a.drawing, b.drawing) || NUMCMP(a.sheet, b.sheet),
    )
    sorted = { welds, by: welds.map(({ weldNo, drawing, sheet }) => ({ weldNo, drawing, sheet })), result }
  }
  return sorted.result
}
