// How different offices draw the same isometric.
import type { Cut, Material, TableColumn } from './drawn-tables.ts'
import type { PlotOptions } from './plot.ts'

export interface HouseStyle extends Omit<PlotOptions, 'width' | 'height'> {
  name: string
  /** Width and height as seen. */
  page: [number, number]
  /** Of everything but the pen; by the page's width when it is not given. */
  scale?: number
  /** Widths of the pen. */
  line: number
  frame?: number
  /** A speck on the corner of the frame. */
  speck?: number
  /** Some pieces are wider than others by `uneven`. */
  pipe: {
    as: 'stroke' | 'outline' | 'shaded' | 'triangles' | 'many strokes' | 'two lines'
    width: number
    branch?: number
    uneven?: number
  }
  /** Between the two lines of the pipe. */
  centreLine?: boolean
  /** A bar closes pipe that is drawn as two lines. */
  dot: {
    as: 'circle' | 'ring' | 'polygon' | 'triangles' | 'hatch' | 'thick ring' | 'pen' | 'cross' | 'bar'
    size: number
  }
  /** Of a field weld: a symbol on its dot or in its place, or a text with its number. */
  field: 'cross' | 'bare cross' | 'ring' | 'box' | 'flag' | 'open' | 'square' | 'diamond' | 'FW' | 'FW-' | 'F.W.'
  /** Pen of its symbol. */
  fieldLine?: number
  arrow: 'filled' | 'open' | 'dot'
  /** Of leaders, where dimensions end otherwise. */
  leader?: HouseStyle['arrow']
  marks: 'box' | 'diamond' | 'circle' | 'none'
  /** Points on A3. */
  text?: number
  sizes(size: number): string
  plainSize(size: number): string
  lineNumber(size: number): string
  bom: TableColumn<Material>[]
  /** How many of its tables stand side by side. */
  cuts?: { columns: TableColumn<Cut>[]; sets?: number }
  /** Lines of the tables, in type sizes. */
  pitch?: number
  /** The bill lists all fittings too. */
  wholeBill?: boolean
  instruments?: boolean
  /** Flow arrows, supports, ruled tables and the like. */
  furniture?: boolean
  bends?: 'round'
  /** The seed of a sheet that shows what is special here; most do. */
  telling?: number
  /** Degrees by which the last leg of the pipe is turned off its axis. */
  offset?: number
  /** The run ends in an eccentric reducer with a flange. */
  ending?: 'reducer'
  /** Branch fittings have an outline and a weld at both ends. Where the pipe goes on elsewhere, it is dashed. */
  branches?: 'dashed' | 'fitted'
  /** Valves and reducers drawn with the pen of the pipe. */
  heavyFittings?: boolean
  /** Valves with a dot in their middle, as large as that of a weld. */
  globes?: boolean
  /** A piece of pipe with a dot that explains what dots are, or the marks of both kinds of weld. */
  legend?: 'level' | 'sloping' | 'marks'
  /** Weld numbers in circles, beside the dots or without any, or upon the pipe. */
  numbers?: 'too' | 'only' | 'on pipe'
  /** Before each weld number. */
  numberPrefix?: string
  /** In place of the circles. */
  numberFrame?: 'box' | 'diamond' | 'none'
  /** Each size stands once on the sheet, beside its longest pipe. */
  sizesOnce?: boolean
  /** The first pipe has its size, and then each fitting that changes it has both. */
  sizesAtChanges?: boolean
}

const A4: [number, number] = [842, 595]
const A3: [number, number] = [1191, 842]
const A2: [number, number] = [1684, 1191]
const A1: [number, number] = [2384, 1684]
const ANSI_B: [number, number] = [1224, 792]

const FRACTIONS: Record<number, string> = { 0.5: '1/2', 0.75: '3/4', 1.5: '1 1/2' }
const inches = (size: number): string => FRACTIONS[size] ?? String(size)
const hyphened = (size: number): string => inches(size).replace(' ', '-')
const DN: Record<number, number> = {
  0.5: 15,
  0.75: 20,
  1: 25,
  1.5: 40,
  2: 50,
  3: 80,
  4: 100,
  6: 150,
  8: 200,
  10: 250,
  12: 300,
  16: 400,
}

const usual: Omit<HouseStyle, 'name'> = {
  page: A3,
  line: 0.5,
  pipe: { as: 'stroke', width: 1.4 },
  dot: { as: 'circle', size: 4 },
  field: 'cross',
  arrow: 'filled',
  marks: 'box',
  sizes: size => `${inches(size)}"NB`,
  plainSize: inches,
  lineNumber: size => `${hyphened(size)}"-PW-7869-A1A`,
  bom: [
    ['PT', 0, 'mark'],
    ['DESCRIPTION', 0.02, 'desc'],
    ['N.B.', 0.19, 'size'],
    ['QTY', 0.24, 'qty'],
  ],
}

const CUTS: TableColumn<Cut>[] = [
  ['PIECE', 0, 'piece'],
  ['LENGTH', 0.03, 'length'],
  ['N.S.', 0.065, 'size'],
]

export const HOUSE_STYLES: HouseStyle[] = [
  { ...usual, name: 'plain' },
  {
    ...usual,
    name: 'thin-pipe',
    line: 0.7,
    pipe: { as: 'stroke', width: 0.95 },
    dot: { as: 'polygon', size: 3.2 },
    field: 'ring',
  },
  {
    ...usual,
    name: 'outlines',
    page: A2,
    pipe: { as: 'outline', width: 3 },
    dot: { as: 'polygon', size: 5 },
    field: 'FW-',
    cuts: { columns: CUTS, sets: 2 },
  },
  {
    ...usual,
    name: 'triangles',
    line: 0.35,
    pipe: { as: 'triangles', width: 1.8 },
    dot: { as: 'triangles', size: 4 },
    arrow: 'open',
    marks: 'diamond',
  },
  {
    ...usual,
    name: 'one-pen',
    line: 0.6,
    pipe: { as: 'many strokes', width: 1.5 },
    dot: { as: 'hatch', size: 4 },
    field: 'FW',
    arrow: 'open',
    cuts: { columns: CUTS, sets: 3 },
  },
  { ...usual, name: 'on-its-side', turned: 90, texts: 'words', field: 'F.W.', marks: 'circle', font: 'TimesRoman' },
  {
    ...usual,
    name: 'other-side',
    page: ANSI_B,
    turned: 270,
    texts: 'letters',
    font: 'Courier',
    text: 5.5,
    dot: { as: 'thick ring', size: 4.4 },
    sizes: size => `${inches(size)}" NPS`,
  },
  {
    ...usual,
    name: 'on-its-head',
    turned: 180,
    page: A4,
    line: 0.25,
    pipe: { as: 'stroke', width: 0.7 },
    dot: { as: 'pen', size: 4 },
  },
  { ...usual, name: 'instruments', field: 'FW-', marks: 'circle', instruments: true, frame: 1.4 },
  {
    ...usual,
    name: 'large-sheet',
    page: A1,
    line: 1,
    pipe: { as: 'stroke', width: 4 },
    dot: { as: 'circle', size: 4.5 },
    frame: 4,
    field: 'ring',
  },
  {
    ...usual,
    name: 'reduced',
    page: A4,
    scale: 0.5,
    line: 0.2,
    pipe: { as: 'stroke', width: 0.5 },
    dot: { as: 'circle', size: 3.6 },
  },
  { ...usual, name: 'heavy-fittings', heavyFittings: true, bends: 'round', cuts: { columns: CUTS, sets: 2 } },
  { ...usual, name: 'single-pen', line: 0.5, pipe: { as: 'stroke', width: 0.5 }, dot: { as: 'circle', size: 3 } },
  { ...usual, name: 'single-pen-offset', line: 0.5, pipe: { as: 'stroke', width: 0.5 }, field: 'open', offset: 17 },
  { ...usual, name: 'level-offset', offset: 30, field: 'flag' },
  { ...usual, name: 'offset-along-cross', offset: -15, telling: 14 },
  {
    ...usual,
    name: 'two-widths',
    telling: 7,
    pipe: { as: 'stroke', width: 2, branch: 1 },
    legend: 'level',
    field: 'ring',
  },
  { ...usual, name: 'open-circles', field: 'open', legend: 'sloping', arrow: 'open' },
  { ...usual, name: 'numbered', numbers: 'too', marks: 'diamond' },
  { ...usual, name: 'only-numbers', numbers: 'only', marks: 'box', field: 'FW-' },
  { ...usual, name: 'text-as-lines', texts: 'lines', line: 0.4, pipe: { as: 'stroke', width: 1.2 }, field: 'cross' },
  {
    ...usual,
    name: 'metric-sizes',
    sizes: size => `DN${DN[size]}`,
    plainSize: size => String(DN[size]),
    lineNumber: size => `DN${DN[size]}-PW-7869-A1A`,
    bom: [
      ['ITEM', 0, 'mark'],
      ['DN', 0.03, 'size'],
      ['DESCRIPTION', 0.06, 'desc'],
      ['QTY', 0.24, 'qty'],
    ],
  },
  { ...usual, name: 'bare-crosses', field: 'bare cross', arrow: 'dot', dot: { as: 'circle', size: 4.6 } },
  { ...usual, name: 'circled-crosses', field: 'ring', dot: { as: 'cross', size: 4 } },
  {
    ...usual,
    name: 'globes',
    globes: true,
    heavyFittings: true,
    field: 'flag',
    sizes: size => `${inches(size)}"`,
    bom: [
      ['QTY', 0, 'qty'],
      ['SIZE', 0.04, 'size'],
      ['DESCRIPTION', 0.08, 'desc'],
      ['ITEM', 0.25, 'mark'],
    ],
  },
  { ...usual, name: 'boxed-numbers', numbers: 'only', numberFrame: 'box', marks: 'circle', field: 'FW-' },
  { ...usual, name: 'numbers-on-pipe', numbers: 'on pipe', field: 'FW-' },
  { ...usual, name: 'numbers-without-frame', numbers: 'too', numberFrame: 'none', marks: 'diamond' },
  { ...usual, name: 'sizes-once', sizesOnce: true, marks: 'none', telling: 16 },
  { ...usual, name: 'line-by-line', isLineByLine: true, numbers: 'too', marks: 'diamond', arrow: 'open' },
  { ...usual, name: 'lying', turned: 90, isLying: true },
  { ...usual, name: 'two-lines', pipe: { as: 'two lines', width: 5 }, dot: { as: 'circle', size: 6 }, field: 'FW-' },
  {
    ...usual,
    name: 'two-lines-with-centre',
    telling: 17,
    page: A1,
    line: 1,
    pipe: { as: 'two lines', width: 14, branch: 10 },
    centreLine: true,
    bends: 'round',
  },
  { ...usual, name: 'two-lines-with-bars', pipe: { as: 'two lines', width: 6 }, dot: { as: 'bar', size: 6 } },
  {
    ...usual,
    name: 'two-line-headings',
    page: A1,
    wholeBill: true,
    pitch: 1.1,
    bom: [
      ['PT\nNO', 0, 'mark'],
      ['DESCRIPTION', 0.02, 'desc'],
      ['DIAM.\n(NS)', 0.17, 'size'],
      ['QTY', 0.24, 'qty'],
    ],
    cuts: {
      // As one text, with blanks between them.
      columns: [
        [' PIECE  CUT LENGTH\n  NO', 0, 'piece'],
        ['\n     (mm)', 0.03, 'length'],
        ['  N.B.\n  (INS)', 0.065, 'size'],
      ],
      sets: 2,
    },
  },
  {
    ...usual,
    name: 'sizes-without-unit',
    wholeBill: true,
    sizes: size => `${DN[size]}NPD`,
    plainSize: size => String(DN[size]),
    lineNumber: size => `${DN[size]} CHW 279001 A1AA07 CI`,
    cuts: {
      columns: [
        ['PIECE', 0, 'piece'],
        ['N.S.', 0.03, 'size'],
        ['TRIM', 0.065, 'length'],
      ],
    },
  },
  {
    ...usual,
    name: 'speck-on-frame',
    line: 0.51,
    frame: 0.68,
    speck: 2,
    fieldLine: 0.68,
    dot: { as: 'circle', size: 3.2 },
    pipe: { as: 'stroke', width: 1.02 },
  },
  {
    ...usual,
    name: 'uneven-hatching',
    telling: 10,
    line: 0.25,
    pipe: { as: 'many strokes', width: 0.78, uneven: 0.24 },
    dot: { as: 'hatch', size: 3 },
  },
  { ...usual, name: 'rings-and-squares', dot: { as: 'ring', size: 4.4 }, field: 'square' },
  {
    ...usual,
    name: 'marks-with-legend',
    dot: { as: 'ring', size: 4.4 },
    field: 'square',
    legend: 'marks',
    telling: 46,
  },
  { ...usual, name: 'dots-and-diamonds', field: 'diamond', furniture: true },
  {
    ...usual,
    name: 'shaded-pipe',
    pipe: { as: 'shaded', width: 4 },
    dot: { as: 'circle', size: 2.8 },
    field: 'FW-',
    numbers: 'too',
    numberFrame: 'diamond',
    numberPrefix: 'W',
    leader: 'dot',
    marks: 'circle',
  },
  {
    ...usual,
    name: 'mixed-pens',
    page: A1,
    line: 1,
    pipe: { as: 'triangles', width: 2 },
    dot: { as: 'triangles', size: 4 },
    field: 'bare cross',
    heavyFittings: true,
    bends: 'round',
    sizesAtChanges: true,
    furniture: true,
  },
  {
    ...usual,
    name: 'dotted-dimensions',
    page: A2,
    pipe: { as: 'stroke', width: 2.8 },
    dot: { as: 'circle', size: 5 },
    field: 'square',
    arrow: 'dot',
    heavyFittings: true,
    globes: true,
    furniture: true,
  },
  { ...usual, name: 'bars', dot: { as: 'bar', size: 8 }, field: 'FW-' },
  {
    ...usual,
    name: 'boxed-dots',
    field: 'box',
    page: A2,
    line: 0.35,
    pipe: { as: 'stroke', width: 0.5 },
    dot: { as: 'circle', size: 5 },
  },
  { ...usual, name: 'eccentric-ends', ending: 'reducer' },
  { ...usual, name: 'dashed-branches', branches: 'dashed' },
  { ...usual, name: 'fitted-branches', branches: 'fitted', marks: 'none', sizesAtChanges: true },
]
