// What the title block of an isometric says: drawing number, revision, sheet and line number.
import type { DrawnPage, TextRun } from '../../documents/common/drawn-page.ts'
import { centreOf, nearBox, sidesOf } from '../../documents/common/geometry.ts'
import { readBom } from './bill-of-materials.ts'
import { referencesIn } from './references.ts'
import { inchesOf } from './sizes.ts'

type Page = Pick<DrawnPage, 'runs' | 'width' | 'height'>

/** The lower right part of the page. */
const isInTitleBlock = ({ x0, y0 }: TextRun, { width, height }: Page): boolean => x0 > width / 2 && y0 > 0.62 * height

/** Letters and digits without a blank; neither a length in feet nor a dotted number. */
const CODE = /^(?=.*[A-Z])(?=.*\d)(?![-+]?\d+['’])(?!\d+(?:\.\d+)+$)\S{8,}$/i

const DRAWING_LABEL =
  /^(?:(?:ISO(?:METRIC)?|CLIENT)\s+)?(?:DRAWING|DWG|DRG|DOC(?:UMENT)?|ISO(?:METRIC)?)\.?\s*(?:NUMBER|NO|#)(?![A-Z])[\s.:]*/i
const LINE_LABEL = /^(?:PIPE\s*)?LINE\s*(?:NUMBER|NO|NR|#|IDENT\w*|DESIGNATION)(?![A-Z])[\s.:]*/i

/** What its label names; else the largest code in the title block, then the longest. Blank without any. */
export function drawingNumber(page: Page): string {
  const isNumber = (text: string) => /^(?=.*\d)(?=.*[A-Z-])\S{5,}$/i.test(text)
  const titles = page.runs.filter(run => isInTitleBlock(run, page)).map(withoutStars)
  const labelled = named(titles, DRAWING_LABEL, isNumber)
  if (labelled) return labelled
  const isReference = referencesIn(page.runs)
  const codes = titles
    .filter(run => CODE.test(run.str.trim()) && !isReference(run))
    .map(({ str, size }) => ({ text: str.trim(), size }))
    // Sizes are read from the drawing, so equal ones differ by a hair.
    .sort((a, b) => Math.round(10 * (b.size - a.size)) || b.text.length - a.text.length)
  return codes[0]?.text ?? ''
}

/** A barcode's text stands between stars. */
const withoutStars = (run: TextRun): TextRun =>
  /^\*.+\*$/.test(run.str.trim()) ? { ...run, str: run.str.trim().slice(1, -1) } : run

/** The one in the title block; else the first on the page that is its own. A drawing number such as 6_-CW-2001-03 holds one too. */
export function lineNumber(page: Page, pattern: RegExp, drawing: string): string {
  const titled = named(page.runs, LINE_LABEL, text => pattern.test(text))
  // A sheet with two lines names both.
  if (titled) return titled.split(/\s+[/&+]\s+|,\s*/)[0]!
  const [own] = linesOn(page, pattern)
  if (own) return own.text
  // Some offices write it without an inch mark.
  const labelled = named(page.runs, LINE_LABEL, isNumbered)
  if (labelled) return labelled
  const [, size, rest] = /^(\d+(?:\.\d+)?)["_]-(.+?)(?:-\d{1,2})?$/.exec(drawing) ?? []
  return size ? `${size}"-${rest}` : ''
}

/** 150 CHW 279001 A1AA07 CI: most of its parts have digits. */
function isNumbered(text: string): boolean {
  const parts = text.split(/[\s-]+/)
  return text.length >= 8 && text.length < 50 && 2 * parts.filter(part => /\d/.test(part)).length >= parts.length
}

/** The first line number of each pipe size. */
export function linesBySize(page: Page, pattern: RegExp): Record<string, string> {
  const lines: Record<string, string> = {}
  for (const { text, size } of linesOn(page, pattern)) if (size) lines[size] ??= text
  return lines
}

/** The sheet's own. The bill of materials lists supports, whose tags have a size too. */
function linesOn({ runs }: Page, pattern: RegExp): { text: string; size: number | undefined }[] {
  const isReference = referencesIn(runs)
  const { region } = readBom(runs)
  return runs.flatMap(run => {
    const text = run.str.trim().replace(LINE_LABEL, '')
    const [whole, size] = pattern.exec(text) ?? []
    if (!whole || isReference(run) || (region && nearBox(centreOf(sidesOf(run)), region, 0))) return []
    const rest = text.replace(whole, '').replace(/\s*-\s*/g, '-')
    const isLine = !/\s/.test(rest) && (rest.match(/\d/g)?.length ?? 0) > 1
    return isLine ? { text, size: inchesOf(size ?? '') } : []
  })
}

/** The text of its kind behind a label, else the nearest under one. */
function named(runs: TextRun[], label: RegExp, isValue: (text: string) => boolean): string | undefined {
  const labels = runs.filter(({ str }) => label.test(str.trim()))
  const behind = labels.map(({ str }) => str.trim().replace(label, '')).find(isValue)
  if (behind) return behind
  const values = runs.filter(run => isValue(run.str.trim()))
  const pairs = labels.flatMap(label => values.filter(run => isUnder(run, label)).map(run => ({ run, label })))
  const apart = ({ run, label }: (typeof pairs)[0]) => run.y0 - label.y1
  return pairs.sort((a, b) => apart(a) - apart(b))[0]?.run.str.trim()
}

const isUnder = (run: TextRun, { x0, x1, y1 }: TextRun): boolean =>
  run.y0 >= y1 - 1 && run.y0 < y1 + roomUnder(run) && run.x0 > x0 - 10 && run.x0 < x1 + 10

/** Between a label and its value, by the size of the letters. */
const roomUnder = ({ size }: TextRun): number => Math.max(28, 5 * size)

const middle = ({ x0, x1 }: TextRun): number => (x0 + x1) / 2

/** What stands under the label, else to its right. */
export function revision(page: Page): string {
  const labels = page.runs.filter(({ str }) => /^REV(?:ISION)?\.?\s*:?$/i.test(str.trim()))
  const values = page.runs.filter(({ str }) => /^(?:[A-Z0-9]{1,3}|-)$/i.test(str.trim()))
  const inOrder = [
    ...labels.filter(label => isInTitleBlock(label, page)),
    ...labels.filter(label => !isInTitleBlock(label, page)),
  ]
  for (const label of inOrder) {
    const below = values
      .filter(value => value.y0 >= label.y1 - 1 && value.y0 < label.y1 + roomUnder(value))
      .filter(value => Math.abs(middle(value) - middle(label)) <= 20)
      .sort((a, b) => a.y0 - b.y0)
    const right = values
      .filter(({ x0 }) => x0 >= label.x1 - 2 && x0 < label.x1 + 80)
      .filter(({ y0 }) => Math.abs(y0 - label.y0) <= 8)
      .sort((a, b) => a.x0 - b.x0)
    const value = below[0] ?? right[0]
    if (value) return value.str.trim()
  }
  const whole = page.runs
    .filter(run => isInTitleBlock(run, page))
    .map(({ str }) => WHOLE_REVISION.exec(str.trim())?.[1])
  return whole.find(Boolean) ?? ''
}

/** Label and value in one text: "REV. 0", but not "REV BY". */
const WHOLE_REVISION = /^REV(?:ISION)?\b\.?\s*:?\s*(\d[A-Z0-9]?|[A-Z]\d?)$/i

/** SHEET 2 OF 4, SHT. NO. 2/4 */
const NUMBERED_SHEET = /\b(?:SHEET|SHT|PAGE|PG)\b\.?\s*(?:NO\b\.?\s*)?:?\s*(\d{1,3})\s*(?:OF|\/)\s*(\d{1,3})\b/i

/** "2 of 4", from one text or from numbers stacked over each other. */
export function sheetLabel({ runs }: Page): string {
  // "CONT. ON ISO-9 SHEET 2 OF 3" names another one.
  const isReference = referencesIn(runs)
  const own = runs.filter(run => !isReference(run))
  const [, first, last] = NUMBERED_SHEET.exec(own.map(({ str }) => str).join(' ')) ?? []
  if (first) return `${first} of ${last}`
  const numbers = runs.filter(({ str }) => /^\d{1,3}$/.test(str.trim()))
  for (const of of runs.filter(({ str }) => /^(?:von\s*\/\s*)?of$/i.test(str.trim()))) {
    const stacked = numbers.filter(number => Math.abs(middle(number) - middle(of)) <= 16)
    const isNext = (gap: number) => gap >= -2 && gap < 16
    const above = stacked.find(({ y1 }) => isNext(of.y0 - y1))
    const below = stacked.find(({ y0 }) => isNext(y0 - of.y1))
    if (above && below) return `${above.str.trim()} of ${below.str.trim()}`
  }
  return ''
}
