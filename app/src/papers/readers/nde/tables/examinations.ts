// Some tables tell of several examinations of each weld: in columns for each method, "VT Acc.  VT Rej.  PT Acc.  PT Rej.",
// or in rows that name theirs.
import type { Day } from '../../../../base/kernel/common/records.ts'
import { withoutAccents } from '../../../../base/kernel/common/text.ts'
import { inOneOrder } from '../../date-order.ts'
import { toISO } from '../../dates.ts'
import { detectMethod, type NdeMethod, withoutMethod, withoutPoints } from '../methods.ts'
import { headingOf } from './column-kinds.ts'
import type { Column } from './schemes.ts'

/** What a table tells beside the result of an examination. */
export interface Facts {
  method: string
  reportNo: string
  date: Day
  technician: string
}

export interface Examination {
  method: NdeMethod | ''
  /** Those of other methods are left out. */
  columns: readonly Column[]
  /** Its own, where the table has others, too: a weld that has nothing there was not examined so. */
  own: readonly number[]
}

/** Also "C" and "NC", to be ticked. */
const RESULT =
  /^(?:results? (?=\S{1,8}$))?(?:(?:.*\/ ?)?(?:res(?:ults?)?|(?:results? )?(?:eval\w*|assess\w*|jud?ge?(?:ment)?|decision))|status|final|interp\w*|(?:acc|rej|pass|fail)\w*(?:\.? ?\/ ?(?:acc|rej|pass|fail)\w*)?|[apsyck] ?\/ ?[rfunk]{1,2}|n?c|ok|(?:un)?sat)?\.?$/i

/** An analyzer lists the elements beside each weld. */
export const areOfAlloys = (labels: readonly string[]): boolean =>
  labels.filter(label => /^(?:% ?)?(?:cr|ni|mo|mn|cu|ti|nb)(?: ?[[(]?%[\])]?)?$/i.test(label.trim())).length > 2

/** What names a method in a heading, but not in a sentence */
const withMethod = (heading: string): string =>
  heading
    .replace(/^(before pwht |after pwht |final |post-?weld |)visual\b(?! ?(?:exam|insp))/i, '$1VT')
    .replace(/^(?:visual insp\.$|i\.v\.(?= )|iv(?= (?:ext|int)\b))/i, 'VT')
    .replace(/^x-?ray\b/i, 'RT')
    .replace(/^HT (?=result|\(.*\b(?:HB|HV|HRC))/i, 'Hardness ')
    .replace(/^(?:LP$|dye(?:[ -]?pen)?\b)/i, 'PT')
    .replace(/^liq(?:uid)?\.? pen(?:etr)?\b\.?/i, 'PT')
    .replace(/^mag$/i, 'MT')
    .replace(/^PA(?= (?:acc|unacc|rej|res))/i, 'PAUT')

/** Over the columns of an examination; beside others "US" is upstream. */
const SHORT: Partial<Record<string, string>> = {
  EVS: 'VT',
  EV: 'VT',
  IV: 'VT',
  LP: 'PT',
  PM: 'MT',
  US: 'UT',
  RL: 'PMI',
}
const IN_SHORT = new RegExp(`^(?:${Object.keys(SHORT).join('|')})(?=$| )`, 'i')

/** "Result LP" is "LP result". */
const withMethodFirst = (label: string): string =>
  label.replace(/^(results?|res\.) ([\p{L}.]+)$/iu, (whole, result: string, name: string) =>
    detectMethod(named(name)) ? `${name} ${result}` : whole,
  )

const named = (heading: string): string => withMethod(heading).replace(IN_SHORT, short => SHORT[short.toUpperCase()]!)

function methodsOf(columns: readonly Column[]): Part[] {
  const hasAlloys = areOfAlloys(columns.map(({ label }) => label))
  // "Surface NDE" over "MT/PT   Date   Result"
  const oneOf = (group: string) =>
    columns.find(column => group !== '' && column.group === group && /^[RUMPV]T ?\/ ?[RUMPV]T$/.test(column.label))
      ?.label
  // "HB max.   Result" below "HT", which elsewhere is heat treatment
  const isOfHardness = (group: string) =>
    /^H[TBV]$/.test(group) &&
    columns.some(column => column.group === group && /\bH[BV]|\bmax\b|^(?:MB|BM|HAZ|ZTA)\b/i.test(column.label))
  return columns.map(({ label: written, group: called }) => {
    const group = oneOf(called) ?? (isOfHardness(called) ? 'Hardness' : called)
    const label = withMethodFirst(written)
    const whole = `${named(group)} ${withMethod(label)}`
      .trim()
      // "Líq. Penetrante (PT) result" is "PT result".
      .replace(/^.*\(([RUMPV]T|[DL]PI|MPI)\)/, '$1')
      .replace(
        /^(?!.*\b(?:date|report|by|no|requir\w*|ext\w*|scope|rate|level|class|proc\w*|spec\w*|length)\b)\D* ([RUMPV]T|PAUT)$/i,
        '$1',
      )
    // "CR" and "LP" are cracks and lack of penetration there.
    const isOfDefects = /\b(?:discontinuit|defect|imperfection|indication|flaw|finding)/i.test(group)
    const isOther =
      isOfDefects || (hasAlloys && /\bcr\b/i.test(whole)) || /\bto follow\b|\bplanned\b|\brequired\b/i.test(whole)
    const method = isOther ? '' : detectMethod(whole)
    // "Penetrant PR-LP-02 Rev. 5 Result"
    const detail = method && withoutMethod(whole)
    const own = withoutMethod(withoutPoints(withMethod(label)))
      .replace(/ ?\([^()]*\)/g, '')
      .replace(/(?:\S*\d\S* |rev\b\.? )+/gi, '')
      .replace(/^[\s–-]+|\s+$/g, '')
    // "VT" over "i.O. / conf." and "n.i.O. / non conf."
    const isTicked =
      method !== '' && detectMethod(named(group)) === method && /^(?:accept|reject)$/.test(headingOf(own).kind)
    return { method, detail: method && RESULT.test(own) && !RESULT.test(detail) ? own : detail, isTicked }
  })
}

interface Part {
  method: NdeMethod | ''
  detail: string
  /** Its label is a code that the report explains as a result. */
  isCode?: boolean
  isTicked?: boolean
}

const isOfResults = ({ method, detail, isCode = false, isTicked = false }: Part): boolean =>
  method !== '' && (isCode || isTicked || RESULT.test(detail))

/** What a column tells of an examination, and is no result though it reads "OK" */
const OF_OTHER = /\b(?:date|dt|rep\w*|rpt|no|number|by|chart|density|sensitivity|film|done|required|extent|%)\b/i

/** "VT Result" tells by which method its welds were examined, where no other column has results. */
export function methodOfResults(headers: readonly string[]): NdeMethod | '' {
  const parts = methodsOf(headers.map(label => ({ label, group: '' })))
  const [method = '', other] = new Set(parts.filter(isOfResults).map(part => part.method))
  return other || headers.some((header, at) => header && !parts[at]!.method && RESULT.test(header)) ? '' : method
}

/**
 * One for each method that has results of its own. `decides`: whether a column holds results, whatever its heading;
 * `isCode`: whether the report says that a label means one.
 */
export function examinationsIn(
  written: readonly Column[],
  decides: (at: number) => boolean = () => false,
  isCode: (label: string) => boolean = () => false,
): Examination[] {
  const columns = withMethodsCalled(written, decides)
  const all = methodsOf(columns)
  const isJudged = (part: Part, at: number) =>
    isOfResults(part) || /^(?:result|status|accept|reject)$/.test(headingOf(columns[at]!.label).kind)
  const judged = new Set(all.filter(isJudged).map(({ method }) => method))
  // "MPI after PWHT", "PMI weld", and "Ext.   Int." below "Visual"
  const parts = all.map((part, at) =>
    part.method && isCode(columns[at]!.written ?? columns[at]!.label)
      ? { ...part, detail: `Result ${withoutMethod(columns[at]!.label) || columns[at]!.label}`, isCode: true }
      : part.method &&
          (detectMethod(withMethod(columns[at]!.label)) ||
            (!judged.has(part.method) &&
              withoutMethod(withMethod(columns[at]!.group)) === '' &&
              headingOf(columns[at]!.label).kind === 'other')) &&
          !isOfResults(part) &&
          // "PT observation" beside "PT result"
          !(judged.has(part.method) && headingOf(columns[at]!.label).kind === 'seen') &&
          !OF_OTHER.test(part.detail) &&
          decides(at)
        ? { ...part, detail: '' }
        : part,
  )
  const methods = [...new Set(parts.flatMap(part => (isOfResults(part) ? part.method : [])))]
  if (methods.length < 2) {
    // "VT" alone holds its results.
    const named = columns.map((column, at) =>
      // Beside "TOFD Result" the one of "Manual UT Result" is one of two.
      parts[at]!.method && !parts[at]!.detail && headingOf(column.label).kind !== 'result'
        ? { label: 'Result', group: '' }
        : column,
    )
    const method = methods[0] ?? (areOfAlloys(columns.map(({ label }) => label)) ? 'PMI' : '')
    return [{ method, columns: named, own: [] }]
  }
  // "RT Result, Report No, PT Result, Report No": each method has the one in its place.
  const shared = Map.groupBy(
    parts.keys().filter(at => !parts[at]!.method && columns[at]!.label),
    at => columns[at]!.label.replace(/ \(\d+\)$/, ''),
  )
  for (const [detail, repeated] of shared)
    if (repeated.length === methods.length)
      for (const [at, method] of methods.entries()) parts[repeated[at]!] = { method, detail }
  return methods.map(method => ({
    method,
    columns: columns.map((column, at) => {
      const part = parts[at]!
      if (!part.method) return column
      if (part.method !== method) return { ...column, isOther: true }
      // "Complies" over "VT   MT"
      return part.detail || detectMethod(named(column.group))
        ? { ...(column.written && { written: column.written }), ...ofResult(part.detail || 'Result') }
        : { label: 'Result', group: column.group }
    }),
    own: [...parts.keys().filter(at => parts[at]!.method === method)],
  }))
}

/** "Result C" and "Result NC" are ticked. */
const ofResult = (detail: string): Column => {
  const [, label = ''] = /^results? (\S{1,8})$/i.exec(detail) ?? []
  return label ? { label, group: 'Result' } : { label: detail, group: '' }
}

/** What offices call a method in the heading over its results, "Visivo   Magnetico   RX", and nobody elsewhere */
const CALLED: [NdeMethod, RegExp][] = [
  [
    'VT',
    /^(?:(?:insp\w*\.? )?vi[sz]u?\w*\.?(?: (?:exam|insp)\w*\.?)?|wizu\w*\.?|sicht\w*|silm\w*\.?|szemr\w*\.?|gorsel|v[iok]|[eic]v|evs)$/,
  ],
  ['MT', /^(?:magn\w*\.?|manyetik|mp[it]?|m[ko]|pm)$/],
  ['PT', /^(?:[dl]p[it]?|penetr\w*\.?|tunkeuma\w*|folyadek\w*|ressuage|kapil\w*)$/],
  ['RT', /^(?:rx|r[ok]|radio\w*\.?|ro(?:e)?ntgen|x-?ray)$/],
  ['UT', /^(?:u[ls]|ua|ultra\w*\.?)$/],
]

/** `decides`: whether a column holds results. One name alone may be anything. */
function withMethodsCalled(columns: readonly Column[], decides: (at: number) => boolean): readonly Column[] {
  const called = columns.map(({ label, written, group }, at) => {
    const names = group ? [] : [label, written ?? ''].map(name => withoutAccents(name).toLowerCase())
    const [method] = CALLED.find(([, words]) => names.some(name => words.test(name))) ?? []
    return method && decides(at) ? method : detectMethod(label)
  })
  return new Set(called.filter(Boolean)).size < 2
    ? columns
    : columns.map((column, at) => {
        const isNew = called[at] && !detectMethod(withMethod(column.label))
        return isNew ? { ...column, label: called[at]! } : column
      })
}

const place = (columns: readonly Column[], names: readonly RegExp[], never = /$^/): number => {
  for (const name of names) {
    const found = columns.findIndex(({ label, isOther }) => !isOther && name.test(label) && !never.test(label))
    if (found !== -1) return found
  }
  return -1
}

/** "NDE req'd" tells what is still to be done. */
export const OF_PLAN = /released|requir|\breq(?:['’]?d)?\b|extent|scope|plan/i
const PLANNED = new RegExp(`joint|weld|${OF_PLAN.source}`, 'i')

/** Reads what its row tells of an examination. */
export function factsReader(
  { method, columns, own }: Examination,
  isDayFirst: boolean,
): (cells: readonly string[]) => Facts {
  const named = place(columns, [/method/i, /\bnd[et]\b/i, /technique/i, /type/i], PLANNED)
  const date = place(
    columns,
    [/(?:exam|test|insp|nd[et]|report|\b[rump]t)\w*\s*date|date\s*of/i, /date/i, /^time$/i],
    /weld|fit/i,
  )
  const report = place(columns, [/(?:report|rpt)\s*(?:no|number|#)/i, /report|rpt/i, /^(?:pwht )?chart\b/i])
  const technician = place(columns, [/tech(?!ni(?:que|cal))|examiner|inspector/i])
  const isMethod = /method/i.test(columns[named]?.label ?? '')
  return cells => ({
    // "MT OK" below "MT / PT"; "Type" or "NDE" may hold something else.
    method:
      own.map(at => /^(?:[RUMPV]T|PAUT)\b/.exec(cells[at] ?? '')?.[0]).find(Boolean) ||
      detectMethod(cells[named]) ||
      (isMethod ? (cells[named] ?? '').toUpperCase() : '') ||
      method,
    reportNo: cells[report] ?? '',
    date: toISO(inOneOrder(cells[date] ?? '', isDayFirst)),
    technician: cells[technician] ?? '',
  })
}
