// Draws the bill of materials, the list of cut pieces and the title block in the manner of an office.
import type { Point } from '../../documents/common/drawn-page.ts'
import { textSize } from './drawn-labels.ts'
import type { Sheet } from './drawn-sheet.ts'
import type { Fitting } from './pipe-route.ts'

/**
 * One row as it is written in the bill, all of it text. A line break in a cell makes the row
 * taller.
 */
export interface Material {
  mark: string
  size: string
  desc: string
  qty: string
}

export interface Cut {
  piece: string
  size: string
  length: string
}

/** The lines of its heading, where it starts as a share of the page's width, and what stands in it. */
export type TableColumn<Cell> = [heading: string, at: number, cell: keyof Cell]

/**
 * Writes from the top down with one shared `y`, which `write` reads and `table` moves on, so the
 * order of the calls is the order on the page. Returns the very rows that were drawn. The first
 * pipe has to exist, as its size is the main one.
 */
export function drawTables(sheet: Sheet, pipe: number[], fittings: Fitting[]): { material: Material[]; cuts: Cut[] } {
  const { plot, style, scale, random } = sheet
  const size = textSize(sheet)
  const left = 0.705 * plot.width
  // `pitch` is the height of a row in type sizes.
  const row = (style.pitch ?? 1.35) * size
  const main = pipe[0]!
  let y = 24 * scale + row
  const write = (text: string, at: number) => plot.text(text, [left + at * plot.width, y], size)
  /** One or several tables of the same columns side by side. */
  const table = <Cell extends object>(columns: TableColumn<Cell>[], rows: Cell[], sets = 1, apart = 0) => {
    // The tallest heading decides how many lines all headings take.
    const lines = Math.max(...columns.map(([heading]) => heading.split('\n').length))
    for (let line = 0; line < lines; line++, y += row)
      for (let set = 0; set < sets; set++)
        for (const [heading, at] of columns) {
          const all = heading.split('\n')
          // Short headings stand on the bottom line: beside one of two lines, a single line gets
          // index -1 first, which writes nothing, and then index 0.
          write(all[line - lines + all.length] ?? '', at + set * apart)
        }
    y += (style.pitch ? 0.5 : 0) * row
    // Each round fills one row across all sets, so pieces run from left to right before they go
    // down.
    for (let first = 0; first < rows.length; first += sets, y += row) {
      let next = y
      rows.slice(first, first + sets).forEach((cells, set) => {
        for (const [, at, name] of columns) {
          // Each cell starts again at the top of the row and moves `y` for its own lines; `next`
          // keeps the lowest line any cell has reached.
          const top = y
          for (const line of String(cells[name] ?? '').split('\n')) {
            write(line, at + set * apart)
            next = Math.max(next, y)
            y += row
          }
          y = top
        }
      })
      // The last line written, to which the loop adds one row: after a cell of two lines the next
      // row starts two rows down.
      y = next
    }
    y += row
  }

  write('BILL OF MATERIALS', 0)
  y += row
  // The marks count the distinct sizes in order of first appearance, as `noteSizes` does beside
  // the pipe.
  const sizes = [...new Set(pipe)]
  const pipes = sizes.map((size, at) => ({
    mark: String(at + 1),
    desc: 'PIPE SMLS A106 GR.B SCH 40',
    size: style.plainSize(size),
    qty: String(Math.round(900 + 9000 * random())),
  }))
  // Marks of the fittings go on where those of the pipes end.
  const material = style.wholeBill ? [...pipes, ...others(sheet, fittings, pipes.length)] : pipes
  table(style.bom, material)

  const cuts: Cut[] = []
  if (style.cuts) {
    write('CUT PIPE LIST', 0)
    y += row
    const { sets = 1, columns } = style.cuts
    // At least six pieces, rounded up to full rows: four sets give 8, three sets give 6.
    const pieces = sets * Math.ceil(6 / sets)
    for (let piece = 1; piece <= pieces; piece++)
      cuts.push({
        piece: `<${piece}>`,
        length: String(Math.round(100 + 3000 * random())),
        size: style.plainSize(main),
      })
    table(columns, cuts, sets, 0.095)
  }
  titleBlock(sheet, main)
  return { material, cuts }
}

/** Fittings, and a support that has no size. */
function others({ style }: Sheet, fittings: Fitting[], pipes: number): Material[] {
  // The break in the text of the elbow gives its row two lines in the bill.
  const names = {
    elbow: 'ELBOW 90 DEG LR A234 WPB\nASME B16.9 SCH 40',
    'flanged valve': 'GATE VALVE RF CL150',
    valve: 'GATE VALVE BW',
    reducer: 'REDUCER CONC A234 WPB',
    'eccentric reducer': 'REDUCER ECC A234 WPB',
    tee: 'TEE A234 WPB',
    olet: 'WELDOLET A105',
  }
  const items = fittings.map(({ kind, sizes }) => ({
    desc: names[kind],
    size: sizes.map(size => style.plainSize(size)).join(' X '),
  }))
  // Same text and same sizes make one row, with their number as the quantity. Groups keep the
  // order in which they first occur.
  const counted = [...Map.groupBy(items, ({ desc, size }) => `${desc} ${size}`).values()]
  return [
    ...counted.map(alike => ({ ...alike[0]!, qty: String(alike.length) })),
    { desc: 'SPRING HANGER', size: '', qty: '1' },
  ].map((item, at) => ({ mark: String(pipes + at + 1), ...item }))
}

function titleBlock(sheet: Sheet, main: number): void {
  const { plot, style } = sheet
  const size = textSize(sheet)
  const left = 0.705 * plot.width
  const foot = 0.86 * plot.height + 2 * size
  // The last value of each is a factor on the type size, applied when the text is written below.
  const texts: [text: string, at: Point, size: number][] = [
    ['PIPING ISOMETRIC', [left, foot], 1],
    ['LINE NO.', [left, foot + 1.5 * size], 0.8],
    [style.lineNumber(main), [left, foot + 3 * size], 1.2],
    ['ISO-74-PW-7869-01', [left, foot + 6 * size], 1.6],
    ['REV. 0', [0.92 * plot.width, foot + 6 * size], 1],
    ['SHEET 1 OF 2', [0.92 * plot.width, foot + 4 * size], 1],
  ]
  for (const [text, at, by] of texts) plot.text(text, at, by * size)
}
