// Reads hardness numbers: of base metal, heat-affected zone and weld, one or several in a cell.
import { SCALES, scalesIn } from '../../../trade/hardness.ts'
import type { Measured, MeasurementReader } from './measured.ts'

/** Zones of a weld, places and numbers of readings. */
const READING =
  /\bread|\bhardness|\bvalues?\b|\bbase\b|\bparent\b|\bweld|\bdeposit|\bfusion|\bfondu|\bd[eé]pos|\bsolda\b|\bh\.? ?a\.? ?z\b|heat[ -]affected|\b[bpw]\.? ?m\b|\b(?:gw|wez|sg|zat|zac|zta|swc)\b|(?:^| )[rpt]?-?\d{1,2}$|\b(?:point|pos(?:ition)?|spot|shot|impression)s? ?\d|o['’ ]?clock/i
/** Numbers that are none, and those that say the same again. */
const OTHER =
  /\b(?:no|nos|number|id|ident\w*|size|dia\w*|od|nps|dn|thk|thick\w*|wall|sch\w*|date|time|temp\w*|spec\w*|crit\w*|lim\w*|allow\w*|permi\w*|req\w*|accept\w*|zul\w*|length|distance|depth|load|block|reference|standard|page|rev\w*|cal\w*)\b|#/i
/**
 * In a table a column with such a header counts only when no single reading has a column; in a
 * line such a label is dropped, so "Max. hardness: 225 BHN" gives no reading.
 */
const SUMMARY = /\b(?:av(?:e?ra?)?ge?|mean|mittel\w*|max\w*|highest|peak|min\w*|lowest)\b/i

/** What a test can give. */
const PLAUSIBLE: Record<string, [least: number, most: number]> = { HRC: [1, 70], HRB: [30, 105], HL: [200, 950] }

/**
 * The scale of the whole report is worked out once, and stands in wherever a header or a label
 * names none. It can be empty: then the numbers are written without a scale.
 */
export function hardnessReadings(text: string): MeasurementReader {
  const ofReport = scaleOfReport(text)
  return {
    inRow(headers, weld) {
      const columns = headers.map((header, index) => ({ index, header, scale: scalesIn(header)[0] ?? ofReport }))
      const isReading = ({ index, header }: (typeof columns)[number]) =>
        index !== weld && !OTHER.test(header) && (READING.test(header) || scalesIn(header).length > 0)
      const all = columns.filter(isReading)
      const single = all.filter(({ header }) => !SUMMARY.test(header))
      const own = single.length > 0 ? single : all
      // A rebound number stands beside what it was converted to.
      const scale = (own.find(column => column.scale !== 'HL') ?? own[0])?.scale
      // One row is written in one scale. With HL and HB columns side by side, 462 and 209, the
      // scale is HB and only 209 stays.
      const used = own.filter(column => column.scale === scale)
      return cells =>
        written(
          used.flatMap(({ index }) => numbersIn(cells[index] ?? '', scale)),
          scale,
        )
    },
    inLine(cells) {
      const found = cells.flatMap((cell, at) => {
        // A label needs a letter before the mark, so "12:00" is not split. A cell without a mark
        // is a label as a whole, and its values are looked for in the cells after it.
        const [, label = cell, values = ''] = /^([^:=]*?\p{L}[^:=]*?)\s*[:=]\s*(.*)$/u.exec(cell) ?? []
        if (!(READING.test(label) || scalesIn(label).length > 0) || OTHER.test(label) || SUMMARY.test(label)) return []
        const scale = scalesIn(`${label} ${values}`)[0] ?? ofReport
        if (values) return { scale, numbers: numbersIn(values, scale) }
        // The run of values ends at the first cell that gives no numbers: "HAZ", "198", "205",
        // "Acc" gives 198 and 205.
        const end = cells.findIndex((next, place) => place > at && numbersIn(next, scale).length === 0)
        const beside = cells.slice(at + 1, end === -1 ? undefined : end).flatMap(next => numbersIn(next, scale))
        // "Weld   214" may be the number of a weld.
        return beside.length > 1 || /h\.? ?a\.? ?z|hardness|reading/i.test(label) ? { scale, numbers: beside } : []
      })
      const readings = written(
        found.flatMap(({ numbers }) => numbers),
        found[0]?.scale,
      )
      return { ...limitIn(cells), ...readings }
    },
  }
}

const LIMIT = /\bm[aá]x\w*|\blim\w*|≤|<|\b(?:allow|permi|exceed|crit|req|zul)\w*/i
/**
 * Holds one capturing group, so WITH_SCALE has the number before the scale in its first group and
 * the one after in its second. A capturing group within SCALES would shift the second.
 */
const NUMBER = String.raw`(\d{2,3}(?:[.,]\d)?)`
const WITH_SCALE = new RegExp(
  `${NUMBER}\\s*(?:${SCALES.source})|(?:${SCALES.source})\\s*(?:≤|<|max\\.?)\\s*${NUMBER}`,
  'i',
)

/** "Max. allowable: 241 BHN", "HB ≤ 200", or the label in the cell before. */
function limitIn(cells: readonly string[]): Measured {
  for (const [at, cell] of cells.entries()) {
    const [found, before, after] = WITH_SCALE.exec(cell) ?? []
    // A cell before that has a digit carries a value of its own, so it cannot label this one.
    const label = /\d/.test(cells[at - 1] ?? '') ? '' : cells[at - 1]
    if (found && LIMIT.test(`${label} ${cell}`)) return { specified: `${before ?? after} ${scalesIn(cell)[0]}` }
  }
  return {}
}

/** Empty where the report names several, or none. */
function scaleOfReport(text: string): string {
  const lines = text.split('\n')
  // Lines that speak of units or readings are asked first; the whole text decides only if they
  // leave no single scale. HL gives way to another scale named with it.
  const units = lines.filter(line => /\b(?:units?|scale|readings?|values?|hardness \()/i.test(line)).join('\n')
  for (const named of [scalesIn(units), scalesIn(text)]) {
    const scales = named.length > 1 ? named.filter(scale => scale !== 'HL') : named
    if (scales.length === 1) return scales[0]!
  }
  return ''
}

/** None when anything else stands there. */
function numbersIn(cell: string, scale = ''): string[] {
  // Names of scales go first, as their letters would fail the test below. "21,5" becomes 21.5,
  // while "198,205" remains two numbers, because two digits follow the comma.
  const plain = cell.replace(SCALES, ' ').replace(/(\d),(?=\d(?!\d))/g, '$1.')
  if (/[^\d\s.,;/()<>|&+-]/.test(plain)) return []
  const [least, most] = PLAUSIBLE[scale] ?? [60, 940]
  const numbers = plain.match(/\d+(?:\.\d+)?/g) ?? []
  // All or nothing: one number out of range empties the cell, since it then probably holds
  // something else.
  return numbers.every(number => Number(number) >= least && Number(number) <= most) ? numbers : []
}

const written = (numbers: readonly string[], scale = ''): Measured =>
  numbers.length > 0 ? { readings: `${numbers.join(', ')}${scale && ` ${scale}`}` } : {}
