// Draws what else stands on isometrics: flow arrows, supports, the pipe beyond the sheet, north, and ruled tables.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import { ahead, direction, distance, middle } from '../../documents/common/geometry.ts'
import { textSize } from './drawn-labels.ts'
import { across } from './drawn-pipe.ts'
import type { Sheet } from './drawn-sheet.ts'

export function drawFurniture(sheet: Sheet, pipe: { line: Segment }[], legs: Segment[]): void {
  const { plot, style, scale } = sheet
  plot.pen(style.line)
  const long = pipe.map(({ line }) => line).filter(line => distance(...line) > 45 * scale)
  long.forEach((line, at) => {
    at % 2 ? support(sheet, line) : flowArrow(sheet, line)
  })
  beyond(sheet, legs[0]!)
  const [x, y]: Point = [70 * scale, 60 * scale]
  plot.line([
    [x, y],
    [x + 26 * scale, y + 15 * scale],
  ])
  plot.fill([
    [x, y],
    [x + 10 * scale, y + 2 * scale],
    [x + 7 * scale, y + 8 * scale],
  ])
  plot.text('N', [x - 12 * scale, y], 1.5 * textSize(sheet))
  // The grid of the bill of materials.
  for (const at of [0.72, 0.89, 0.94])
    plot.line([
      [at * plot.width, 24 * scale],
      [at * plot.width, 0.3 * plot.height],
    ])
  plot.line([
    [0.7 * plot.width, 0.3 * plot.height],
    [plot.width - 24 * scale, 0.3 * plot.height],
  ])
}

function flowArrow({ plot, scale }: Sheet, line: Segment): void {
  const [way, at] = [direction(...line), middle(line)]
  const back = ahead(at, way, -11 * scale)
  plot.fill([at, ahead(back, across(way), 3.6 * scale), ahead(back, across(way), -3.6 * scale)])
}

/** A guide: two short lines beside the pipe, and its number in a box. */
function support(sheet: Sheet, line: Segment): void {
  const { plot, scale } = sheet
  const [way, at] = [direction(...line), ahead(line[0], direction(...line), 0.55 * distance(...line))]
  for (const side of [5, -5]) {
    const beside = ahead(at, across(way), side * scale)
    plot.line([ahead(beside, way, -5 * scale), ahead(beside, way, 5 * scale)])
  }
}

/** Dashed, with the name of the next sheet. */
function beyond(sheet: Sheet, [end, next]: Segment): void {
  const { plot, scale } = sheet
  const way = direction(next, end)
  for (const dash of [3, 12, 21]) plot.line([ahead(end, way, dash * scale), ahead(end, way, (dash + 6) * scale)])
  const at = ahead(end, way, 40 * scale)
  const size = textSize(sheet)
  for (const [row, text] of ['CONT. ON', 'ISO-74-PW-7869-02', 'E 104200', 'N 26851', 'EL +104499'].entries())
    plot.text(text, [at[0], at[1] + 1.2 * row * size], size)
}
