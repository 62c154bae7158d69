// Compares the joints on the weld maps with a weld log, and lists everything on which they do not agree.
import { NUMCMP, plural } from '../../../base/kernel/common/text.ts'
import { nominalSize } from '../../../trade/pipe-sizes.ts'
import { placeNamed } from '../../welding/common/made-where.ts'
import { type LogRow, textOf } from './weld-log-table.ts'
import { type NumberedRow, printedNo } from './weld-numbers.ts'

/**
 * Label and severity of each kind of finding. The types below are derived from these literals,
 * which is what `as const` is for. A kind added here must also be named in one of the counts in
 * compare, or the summary leaves it out.
 */
const FINDINGS = {
  missing: ['Missing from log', 'high'],
  extra: ['Not on weld map', 'high'],
  'dup-log': ['Duplicate in log', 'high'],
  'dup-map': ['Duplicate on map', 'high'],
  size: ['Size', 'medium'],
  shopfield: ['Shop / field', 'medium'],
  spool: ['Spool', 'medium'],
  hold: ['HOLD', 'medium'],
  line: ['Line no.', 'low'],
  sheet: ['Sheet', 'low'],
  other: ['Other drawing', 'info'],
} as const

type FindingType = keyof typeof FINDINGS

export const TYPE_LABEL = Object.fromEntries(
  Object.entries(FINDINGS).map(([type, [label]]) => [type, label]),
) as Record<FindingType, string>

/**
 * The order is the sort order of the issues, since compare sorts by the index in this list.
 */
const SEVERITIES = ['high', 'medium', 'low', 'info'] as const

/**
 * The optional fields tell which side a finding comes from: the map for missing and dup-map, the
 * log for extra and dup-log, both for a difference, neither for other. mapWeld is the running weld
 * number even where the log was matched by another one.
 */
export interface Finding {
  type: FindingType
  sev: (typeof SEVERITIES)[number]
  drawing: string
  msg: string
  mapWeld?: string
  logWeld?: string
  logRow?: number
  jointId?: string
  drawingId?: string
}

export interface CheckResult {
  /** The number of the weld maps that the log goes by. */
  matchedBy: string
  /**
   * Counts joints of the map, not rows of the log, so two joints that share a matching number both
   * count.
   */
  matched: number
  mapJoints: number
  logRows: number
  hasDrawingColumn: boolean
  /** The gravest first. */
  issues: Finding[]
  /**
   * Counts findings, not welds: a weld with another size and another sheet adds 2 to mismatch.
   */
  summary: { missing: number; extra: number; mismatch: number; duplicates: number; other: number }
}

/**
 * The order matters, because pairUp takes the earlier kind where two find equally many welds. The
 * mixed kinds therefore stand last and win only when they find more than the plain ones.
 */
const ID_KINDS: readonly (readonly [label: string, idOf: (row: NumberedRow) => string | number])[] = [
  ['Tolvex weld no.', ({ weldNo }) => weldNo],
  ['client weld ID', ({ clientId }) => clientId],
  ['drawing weld tag', ({ epcId }) => epcId],
  ['joint no. on sheet', ({ n }) => n],
  // Where a drawing numbers some of its joints, the log has the others from the builder, or counts them itself.
  ['drawing weld tag or Tolvex weld no.', row => printedNo(row) || row.weldNo],
  ['drawing weld tag or joint no. on sheet', row => printedNo(row) || row.n],
]

/**
 * pairUp settles first which number the log goes by, and the four lists of findings all work from
 * its keys. Sorting is stable, so findings of the same severity and drawing stay in the order in
 * which the lists are joined here.
 */
export function compare(mapRows: NumberedRow[], logRows: LogRow[]): CheckResult {
  const pairs = pairUp(mapRows, logRows)
  const issues = [...twiceInLog(pairs), ...twiceOnMap(pairs), ...differing(pairs), ...onlyInLog(pairs)]
  const count = (...types: FindingType[]) => issues.filter(({ type }) => types.includes(type)).length
  return {
    matchedBy: pairs.idLabel,
    matched: pairs.keys.filter(key => pairs.inLog.has(key)).length,
    mapJoints: mapRows.length,
    logRows: logRows.length,
    hasDrawingColumn: pairs.hasDrawingColumn,
    issues: issues.sort(
      (a, b) => SEVERITIES.indexOf(a.sev) - SEVERITIES.indexOf(b.sev) || NUMCMP(a.drawing, b.drawing),
    ),
    summary: {
      missing: count('missing'),
      extra: count('extra'),
      mismatch: count('size', 'shopfield', 'spool', 'line', 'sheet', 'hold'),
      duplicates: count('dup-log', 'dup-map'),
      other: count('other'),
    },
  }
}

type Pairs = ReturnType<typeof pairUp>

/** A weld is known by its number, and by its drawing where the log names drawings. */
function pairUp(mapRows: NumberedRow[], logRows: LogRow[]) {
  // One row that names a drawing is enough to make drawings part of the keys. A row that leaves it
  // blank then has a key such as "#W.3", where the map has "ISO1#W.3".
  const hasDrawingColumn = logRows.some(({ drawing }) => drawing)
  // "iso 1" with "w1" gives "ISO1#W.1", or "#W.1" in a log without drawings. Neither half can
  // contain "#", so the two cannot run into each other. An id without letters or digits gives an
  // empty key.
  const keyOf = (drawing: string, id: unknown) => {
    const weld = normWeld(id)
    return weld && `${hasDrawingColumn ? normDwg(drawing) : ''}#${weld}`
  }
  // Rows of one key stay in the order of the log, so the first of a group is the topmost row. The
  // functions below rely on that when they compare or quote a weld.
  const inLog = Map.groupBy(logRows, ({ drawing, weldNo }) => keyOf(drawing, weldNo))
  // Each kind is tried on the whole map and scored by the distinct keys that the log knows.
  // Without the set, joint 1 of ten sheets in a log without drawings would score ten for the one
  // key "#1".
  const kinds = ID_KINDS.map(([idLabel, idOf]) => {
    const keys = mapRows.map(row => keyOf(row.drawing, idOf(row)))
    return { idOf, idLabel, keys, hits: new Set(keys.filter(key => inLog.has(key))).size }
  })
  // Only a higher score replaces the kind before it, so a log that matches nothing goes by the
  // first kind.
  const best = kinds.reduce((a, b) => (b.hits > a.hits ? b : a))
  const on = (drawing: string) => (hasDrawingColumn && drawing ? ` on ${drawing}` : '')
  return { ...best, mapRows, inLog, hasDrawingColumn, on }
}

const finding = (type: FindingType, drawing: string, msg: string, rest: Partial<Finding> = {}): Finding => ({
  type,
  sev: FINDINGS[type][1],
  drawing,
  msg,
  ...rest,
})

const inMap = ({ weldNo, id, drawingId }: NumberedRow) => ({ mapWeld: weldNo, jointId: id, drawingId })

const twiceInLog = ({ inLog, on }: Pairs): Finding[] =>
  [...inLog.values()]
    .filter(rows => rows.length > 1)
    .map(rows => {
      const { weldNo, drawing, row } = rows[0]!
      const places = rows.map(({ row }) => row).join(', ')
      const msg = `Weld ${weldNo}${on(drawing)} is in the log ${rows.length} times (rows ${places})`
      return finding('dup-log', drawing, msg, { logWeld: weldNo, logRow: row })
    })

/**
 * keys runs parallel to mapRows, so the index finds the key of each joint. Joints with an empty
 * key are left out: having no tag is not sharing one.
 */
const twiceOnMap = ({ mapRows, keys, idOf, idLabel, on }: Pairs): Finding[] =>
  [...Map.groupBy(mapRows, (_, at) => keys[at]!)]
    .filter(([key, rows]) => key && rows.length > 1)
    .map(([, rows]) => {
      const row = rows[0]!
      const msg = `${rows.length} joints on the weld map share ${idLabel} ${idOf(row)}${on(row.drawing)}`
      return finding('dup-map', row.drawing, msg, inMap(row))
    })

/**
 * A joint gives no finding, one or several. Only the first log row of its key is compared; further
 * rows are reported by twiceInLog.
 */
const differing = ({ mapRows, keys, inLog, idOf, idLabel }: Pairs): Finding[] =>
  mapRows.flatMap((row, at) => {
    const { weldNo, drawing, sheet } = row
    const log = inLog.get(keys[at]!)?.[0]
    if (log) {
      const joint = { ...inMap(row), logWeld: log.weldNo, logRow: log.row }
      return differences(row, log).map(([type, what]) => finding(type, drawing, weldNo + what, joint))
    }
    // Names the number that the log should have shown, as in "W-004 (client weld ID ISO-1-04)",
    // unless it is empty or the weld number itself.
    const id = idOf(row) && idOf(row) !== weldNo ? ` (${idLabel} ${idOf(row)})` : ''
    const msg = `On the weld map but not in the log: ${weldNo}${id} on ${drawing}, sheet ${sheet}`
    return finding('missing', drawing, msg, inMap(row))
  })

/** One by one, unless their whole drawing is not in the package. */
function onlyInLog({ mapRows, keys, inLog, hasDrawingColumn, on }: Pairs): Finding[] {
  const onMap = new Set(keys)
  const drawings = new Set(mapRows.map(({ drawing }) => normDwg(drawing)))
  // One row stands for each key, so a weld that is in the log twice is one extra weld.
  const extra = [...inLog].filter(([key]) => !onMap.has(key)).map(([, rows]) => rows[0]!)
  const isHere = ({ drawing }: LogRow) => !hasDrawingColumn || drawings.has(normDwg(drawing))
  // Grouped by the normalized number, so "ISO-77" and "iso 77" make one finding, which shows the
  // spelling of the first row.
  const elsewhere = Map.groupBy(
    extra.filter(row => !isHere(row)),
    ({ drawing }) => normDwg(drawing),
  )
  return [
    ...extra.filter(isHere).map(({ weldNo, drawing, row }) => {
      const msg = `In the log but not on the weld map: ${weldNo}${on(drawing)} (row ${row})`
      return finding('extra', drawing, msg, { logWeld: weldNo, logRow: row })
    }),
    ...[...elsewhere.values()].map(rows => {
      const drawing = rows[0]!.drawing || '(blank)'
      const welds = plural(rows.length, 'weld')
      return finding('other', drawing, `${welds} in the log for ${drawing}, which is not in this weld map package`)
    }),
  ]
}

/** What map and log say otherwise of one weld. Where one of them says nothing, there is nothing to compare. */
function differences(map: NumberedRow, log: LogRow): [FindingType, string][] {
  const size = nominalSize(log.size)
  const word = placeNamed(log.shopField)
  const [line, logLine] = [normLine(map.line), normLine(log.line)]
  const [sheet, logSheet] = [firstNumber(map.sheet), firstNumber(log.sheet)]
  // Each entry holds the kind, whether it applies, and the text that follows the weld number. A
  // size, place or sheet that cannot be read is falsy and ends its condition. For lines the blank
  // needs no test, since every string includes the empty one. Sizes may differ by 0.01 before they
  // count as different.
  const all: [FindingType, unknown, string][] = [
    [
      'size',
      map.size && size && Math.abs(size - map.size) > 0.01,
      `: size ${map.size}" on the map, ${log.size} in the log`,
    ],
    ['shopfield', word && word !== map.shopField, `: ${map.shopField} weld on the map, ${word} in the log`],
    [
      'spool',
      map.spool && log.spool && normWeld(map.spool) !== normWeld(log.spool),
      `: spool ${map.spool} on the map, ${log.spool} in the log`,
    ],
    [
      'line',
      !line.includes(logLine) && !logLine.includes(line),
      `: line ${map.line} on the map, ${log.line} in the log`,
    ],
    ['sheet', sheet && logSheet && sheet !== logSheet, `: sheet ${map.sheet} on the map, ${log.sheet} in the log`],
    ['hold', map.hold && isDone(log.status), ` is on HOLD on the drawing but the log shows "${log.status}"`],
  ]
  return all.filter(([, isSo]) => isSo).map(([type, , what]) => [type, what])
}

/** W-004, W004 and w 4 are one weld; FW-4 is another. */
export const normWeld = (weldNo: unknown): string =>
  (
    textOf(weldNo)
      .toUpperCase()
      .match(/\p{L}+|\d+/gu) ?? []
  )
    .map(run => run.replace(/^0+(?=\d)/, ''))
    .join('.')

/**
 * "iso 1" and "ISO-1" both become ISO1. Unlike normWeld it keeps leading zeros, so ISO-01 is
 * another drawing.
 */
export const normDwg = (drawing: unknown): string =>
  textOf(drawing)
    .toUpperCase()
    .replace(/[^\p{L}\p{N}]/gu, '')

/**
 * Hyphens stay, so 2"-CW-101-A becomes 2-CW-101-A.
 */
const normLine = (line: string): string => line.toUpperCase().replace(/[^\p{L}\p{N}-]/gu, '')

/**
 * "2 of 4" gives 2. A text without digits gives NaN, which is falsy and so is not compared.
 */
const firstNumber = (text: string): number => Number(/\d+/.exec(text)?.[0] ?? Number.NaN)

/**
 * The second pattern overrules the first: "Weld rejected" contains WELD, but REJ makes it not
 * done.
 */
const isDone = (status: string): boolean =>
  /WELD|ACC|COMPLETE|DONE|FUSED|PASS/i.test(status) && !/HOLD|REJ|OPEN|PEND/i.test(status)
