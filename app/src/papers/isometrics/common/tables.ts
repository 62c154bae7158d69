// Finds the tables of a drawing by their headings, which stand over the numbers of the rows.
import type { TextRun } from '../../documents/common/drawn-page.ts'
import { boxAround, sidesOf } from '../../documents/common/geometry.ts'
import { type Heading, type Row, rowsOf } from './table-rows.ts'
import { gapTo, heightOf, isLevel, isOnLine, middleOf } from './text-places.ts'

/** One table, or one of several side by side under one row of headings. */
export interface Table {
  headings: Heading[]
  rows: Row[]
}

/** The heading over the numbers of the rows. */
interface Start {
  text: TextRun
  keys: TextRun[]
  /** Where the next table begins. */
  foot: number
}

/**
 * All tables with a heading that matches `first`, over the numbers of the rows, and with the others beside it.
 * `key` is what numbers a row.
 */
export function tablesWith(runs: TextRun[], first: RegExp, others: RegExp[], key: RegExp): Table[] {
  const level = runs.filter(isLevel)
  const texts = level.flatMap(run => run.parts ?? run)
  const starts = startsIn(texts, first, key)
  const hasOthers = (headings: Heading[]) => others.every(other => headings.some(({ str }) => other.test(str)))
  return starts.flatMap(start => {
    const line = starts.filter(({ text }) => isOnLine(text, start.text)).sort((a, b) => a.text.x0 - b.text.x0)
    if (line[0] !== start) return []
    // The numbers may be headed by the lower line of the headings alone.
    const headings = [0.75, 2].map(rise => headingsOver(line, texts, rise)).find(hasOthers)
    return headings ? sideBySide(line, headings, first, hasOthers).flatMap(table => tableOf(table, level, others)) : []
  })
}

/** Some tables grow upwards from their headings. Answers the texts with these headings over the rows, as elsewhere. */
export function withHeadingsOnTop(runs: TextRun[], first: RegExp, key: RegExp): TextRun[] {
  const level = runs.filter(isLevel).flatMap(run => run.parts ?? run)
  const named = level.filter(({ str }) => first.test(str))
  const feet = named.flatMap(text => {
    if (named.some(above => isSecondLine(text, above))) return []
    const height = heightOf(text)
    const numbers = inColumn(
      text,
      level.filter(run => key.test(run.str) && run.y1 < text.y0 + 1),
    )
    const rows: TextRun[] = []
    for (const run of numbers.sort((a, b) => b.y0 - a.y0)) {
      // The table above may be another one.
      const gap = (rows.at(-1) ?? text).y0 - run.y1
      if (gap > (rows.length ? 6 : 3) * height || rows.some(({ str }) => str === run.str)) break
      rows.push(run)
    }
    const top = rows.at(-1)?.y0 ?? 0
    return rows.length > 1 ? { text, top, by: text.y0 - top + 3 * height } : []
  })
  /** The title of the table, what stands below it, and the headings of others. */
  const isInTheWay = (run: TextRun) =>
    first.test(run.str) ||
    feet.some(
      ({ text, top, by }) =>
        (run.y1 < top + 1 && run.y1 > text.y0 - by - 1) || (run.y0 > text.y1 - 1 && run.x1 > text.x0),
    )
  const raised = (run: TextRun, by: number): TextRun => {
    const parts = run.parts && { parts: run.parts.map(part => raised(part, by)) }
    return { ...run, y0: run.y0 - by, y1: run.y1 - by, ...parts }
  }
  return runs.flatMap(run => {
    const foot = feet.find(({ text }) => isLevel(run) && (isOnLine(run, text) || isRightUnder(run, text)))
    return foot ? raised(run, foot.by) : isInTheWay(run) ? [] : run
  })
}

function startsIn(texts: TextRun[], first: RegExp, key: RegExp): Start[] {
  const named = texts.filter(({ str }) => first.test(str))
  const tops = named.filter(run => !named.some(above => isSecondLine(run, above)))
  const numbers = texts.filter(({ str }) => key.test(str))
  return tops.flatMap(text => {
    const foot = Math.min(...tops.filter(other => other.y0 > text.y1 && gapTo(other, text) < 0).map(({ y0 }) => y0))
    const under = inColumn(
      text,
      numbers.filter(run => run.y0 > text.y1 - 1 && run.y0 < foot),
    )
    // Below this table may stand the headings of another, whose numbers are something else.
    const others = texts.filter(
      run => gapTo(run, text) < 0 && !key.test(run.str) && tops.some(top => top !== text && isOnLine(run, top)),
    )
    const end = Math.min(...others.filter(({ y0 }) => y0 > text.y1).map(({ y0 }) => y0))
    const keys = unbroken(under.filter(({ y0 }) => y0 < end))
    // Quantities may be headed "NO." too, but come again.
    const isNumbering = new Set(keys.map(({ str }) => str)).size > 0.8 * keys.length
    return keys.length && isNumbering ? [{ text, keys, foot }] : []
  })
}

/** Numbers may stand beside their heading, but not where it has others. */
function inColumn(heading: TextRun, numbers: TextRun[]): TextRun[] {
  const own = numbers.filter(run => gapTo(run, heading) < 0)
  return own.length ? own : numbers.filter(run => gapTo(run, heading) < heightOf(heading))
}

/** "PT" over "NO" is one heading. */
const isSecondLine = (run: TextRun, above: TextRun): boolean => gapTo(run, above) < 0 && isRightUnder(run, above)

const isRightUnder = (run: TextRun, above: TextRun): boolean => run.y0 > above.y0 && run.y0 - above.y1 < heightOf(run)

/** A table ends where nothing stands for many lines, or numbers come again after a gap: those of revisions. */
function unbroken(keys: TextRun[]): TextRun[] {
  keys.sort((a, b) => a.y0 - b.y0)
  const end = keys.findIndex((run, at) => {
    const gap = at > 0 ? (run.y0 - keys[at - 1]!.y1) / heightOf(run) : 0
    return gap > 12 || (gap > 1.5 && (run.str === '0' || keys.slice(0, at).some(({ str }) => str === run.str)))
  })
  return end < 0 ? keys : keys.slice(0, end)
}

/** All that stands level with these starts, and from there down to the first row, column by column. */
function headingsOver(line: Start[], texts: TextRun[], rise: number): Heading[] {
  const [{ text }] = line as [Start]
  const top = middleOf(text)[1] - rise * heightOf(text)
  const keys = line.map(({ keys }) => keys[0]!)
  const row = keys.reduce((a, b) => (b.y0 < a.y0 ? b : a))
  const isAbove = (run: TextRun) => middleOf(run)[1] > top && middleOf(run)[1] < row.y0 && !isOnLine(run, row)
  // The table beside it may have its first row there already.
  const above = texts.filter(run => isAbove(run) && !/^<?\d/.test(run.str))
  const columns: Heading[] = []
  for (const run of above.sort((a, b) => a.y0 - b.y0)) {
    const over = columns.filter(column => gapTo(run, column) < 0)
    // Units stand in brackets, sometimes not quite under their heading.
    const isUnit = !over.length && columns.length > 0 && /^\(.*\)$/.test(run.str)
    const [column] = isUnit ? columns.toSorted((a, b) => gapTo(run, a) - gapTo(run, b)) : over
    if (!column) columns.push({ str: run.str, x0: run.x0, y0: run.y0, x1: run.x1, y1: run.y1 })
    // What stands under several is the title of a section.
    else if (over.length < 2) {
      const [x0, y0, x1, y1] = boxAround([column, run].map(sidesOf))
      Object.assign(column, { str: `${column.str} ${run.str}`, x0, y0, x1, y1 })
    }
  }
  return columns.sort((a, b) => a.x0 - b.x0)
}

/** One of the tables that stand side by side. */
interface SingleTable extends Start {
  headings: Heading[]
  /** That over the numbers. */
  first: Heading
  /** Where the next table begins beside it. */
  right: number
}

function sideBySide(
  line: Start[],
  headings: Heading[],
  first: RegExp,
  hasOthers: (headings: Heading[]) => boolean,
): SingleTable[] {
  const places = line.map(({ text }) => headings.findIndex(heading => gapTo(heading, text) < 0))
  const [one, last] = [places[0]!, places.at(-1)!]
  // Some offices number the rows in the last column.
  const isLast = !hasOthers(headings.slice(last)) && hasOthers(headings.slice(0, one + 1))
  const sets: SingleTable[] = []
  line.forEach((start, at) => {
    const place = places[at]!
    const all = isLast ? headings.slice((places[at - 1] ?? -1) + 1, place + 1) : headings.slice(place, places[at + 1])
    // Beside it may stand a table whose rows are marked in another way.
    const foreign = all.findIndex((heading, at) => at > 0 && first.test(heading.str) && hasOthers(all.slice(at)))
    const own = !isLast && foreign > 0 && hasOthers(all.slice(0, foreign)) ? all.slice(0, foreign) : all
    const before = sets.at(-1)
    const leftOf = (heading: Heading) => heading.x0 - 0.5 * heightOf(start.text)
    if (hasOthers(own)) {
      if (before) before.right = Math.min(before.right, leftOf(own[0]!))
      const right = own === all ? Infinity : leftOf(all[foreign]!)
      sets.push({ ...start, headings: own, first: headings[place]!, right })
      // "NO." over quantities is one more column.
    } else if (!isLast) before?.headings.push(...own)
  })
  return sets
}

function tableOf(table: SingleTable, level: TextRun[], others: RegExp[]): Table[] {
  const { first, keys, text, foot } = table
  const headings = withinTable(table, level, others)
  const height = heightOf(text)
  const left = Math.min(headings[0]!.x0, ...keys.map(({ x0 }) => x0)) - 2 * height
  const right = Math.min(table.right, headings.at(-1)!.x1 + (headings.at(-1) === first ? 2 : 12) * height)
  const below = level
    .filter(run => run.y0 > text.y1 - 1 && run.y0 < foot && run.x1 > left && run.x0 < right)
    // A whole row may be one text, but a description may have wide blanks too.
    .flatMap(run => {
      const over = headings.filter(heading => gapTo(heading, run) < 0)
      return over.length > 1 ? (run.parts ?? partedAt(run, over[1]!.x0)) : run
    })
    .filter(run => run.x0 >= left && run.x0 < right && !keys.includes(run))
  const rows = rowsOf(
    headings.filter(heading => heading !== first),
    keys,
    below,
  )
  return rows.length ? [{ headings, rows }] : []
}

/** Cells that stand close may be one text. It is parted at the blank where the next column begins, if there is one. */
function partedAt(run: TextRun, start: number): TextRun[] {
  const letter = (run.x1 - run.x0) / run.str.length
  const placeOf = (at: number) => run.x0 + (at + 1) * letter
  const blanks = Array.from(run.str.matchAll(/ /g), ({ index }) => index)
  const [blank] = blanks.sort((a, b) => Math.abs(placeOf(a) - start) - Math.abs(placeOf(b) - start))
  if (blank === undefined || Math.abs(placeOf(blank) - start) > heightOf(run)) return [run]
  return [
    { ...run, str: run.str.slice(0, blank), x1: placeOf(blank) - letter },
    { ...run, str: run.str.slice(blank + 1), x0: start },
  ]
}

/** Texts of the drawing may stand level with the headings, but have no column of cells below them. */
function withinTable({ headings, first, keys }: SingleTable, level: TextRun[], others: RegExp[]): Heading[] {
  const isHeading = (heading: Heading) => {
    if (heading === first || others.some(other => other.test(heading.str))) return true
    const column = level.filter(cell => cell.y0 > heading.y1 - 1 && gapTo(cell, heading) < heightOf(keys[0]!))
    return 2 * keys.filter(row => column.some(cell => isOnLine(cell, row))).length >= keys.length
  }
  return headings.slice(headings.findIndex(isHeading), headings.findLastIndex(isHeading) + 1)
}
