// The cut sheet of a spool: what it is, the pipe to cut, the fittings to pull, its welds, and who did each step.
// Its weld maps follow.
import { PDFDocument } from '@cantoo/pdf-lib'
import { today } from '../../../base/kernel/common/days.ts'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import { openPdf } from '../../../base/reports/host/filed-pdf.ts'
import { joinPages } from '../../../base/reports/host/join-pages.ts'
import type { SpoolSheet } from '../common/spool-sheets.ts'
import { type Fonts, GREY, INK, LINE, ORANGE, PALE, PrintedPage, standardFonts, WHITE } from './printed-page.ts'
import { drawable, widthIn } from './printed-text.ts'
import type { SheetMap } from './sheet-maps.ts'

interface CutSheetInfo {
  project: string
  client: string
  /** The company that makes the spools. */
  company: string
}

/** Weld maps by the id of their drawing. */
type SheetMaps = Record<string, SheetMap>

export async function writeCutSheets(
  file: string,
  sheets: SpoolSheet[],
  info: CutSheetInfo,
  maps: SheetMaps,
): Promise<void> {
  writeWhole(file, await cutSheetsPdf(sheets, info, maps))
}

async function cutSheetsPdf(sheets: SpoolSheet[], info: CutSheetInfo, maps: SheetMaps): Promise<Uint8Array> {
  const book = await PDFDocument.create()
  book.setTitle(`${info.project || 'Spools'} - Spool Cut Sheets`)
  book.setAuthor(info.company || 'Tolvex')
  book.setCreator('Tolvex Weld Map')
  for (const sheet of sheets) {
    joinPages(book, await cutSheet(sheet, info))
    for (const { id } of sheet.drawings) {
      const map = maps[id]
      if (map) joinPages(book, await openPdf(map.bytes))
    }
  }
  return book.save()
}

const [WIDTH, HEIGHT, MARGIN] = [792, 612, 28]
const TOP = HEIGHT - MARGIN
/** Tables end above it. */
const FOOT = 56
const ROW = 14

async function cutSheet(spool: SpoolSheet, info: CutSheetInfo): Promise<PDFDocument> {
  const document = await PDFDocument.create()
  const pages = new SpoolPages(document, await standardFonts(document), spool.spool, info)
  pages.start()
  details(pages, spool)
  pages.table('PIPE CUT PIECES', PIPE, pipeRows(spool), NO_PIPE)
  pages.table('FITTINGS, FLANGES & OTHER MATERIAL', MATERIAL, materialRows(spool), NO_MATERIAL)
  pages.table('WELDS IN THIS SPOOL', WELDS, weldRows(spool), 'None listed on the isometric.')
  signOff(pages)
  await document.flush()
  return document
}

interface Column {
  name: string
  width: number
  /** An empty box to sign or tick. */
  isBox?: boolean
}

/** A text, or one with an ending that is never cut off. */
type Cell = string | [text: string, ending: string]

const column = (name: string, width: number): Column => ({ name, width })
const box = (name: string, width: number): Column => ({ name, width, isBox: true })

const PIPE = [
  column('Piece', 52),
  column('Size', 50),
  column('Description', 300),
  column('Cut length', 90),
  column('Qty', 50),
  box('Cut', 42),
  box('Initials / date', 152),
]
const MATERIAL = [
  column('Mark', 52),
  column('Size', 60),
  column('Qty', 50),
  column('Description', 430),
  box('Pulled', 50),
  box('By', 94),
]
const WELDS = [
  column('Weld no.', 70),
  column('Client ID', 130),
  column('Size', 46),
  column('Shop / field', 70),
  column('Joint', 70),
  box('Fit-up', 72),
  box('Weld out', 72),
  box('Visual / QC', 90),
  column('Notes', 116),
]
const NO_PIPE = 'No pipe found in the bill of materials — write the cut pieces in by hand.'
const NO_MATERIAL = 'No bill of materials was read from this isometric.'
const SHARED =
  'This isometric holds more than one spool: items marked "confirm spool" are not assigned to a spool yet (Spools tab).'

const described = (text: string, confirm: boolean): Cell => [text, confirm ? '  (confirm spool)' : '']

/** From the list of cut pieces; without one, the pipes of the bill of materials with their lengths to fill in. */
function pipeRows({ cuts, materials }: SpoolSheet): Cell[][] {
  const pipes = materials.filter(({ pipe }) => pipe)
  if (cuts.length) {
    return cuts.map(({ piece, size, length, confirm }) => {
      const desc = pipes.find(pipe => pipe.size === size)?.desc ?? 'Pipe'
      return [piece, size, described(desc, confirm), length || BLANK, '1']
    })
  }
  return pipes.map(({ mark, size, desc, qty, confirm }) => [mark, size, described(desc, confirm), BLANK, qty])
}

const BLANK = '________'

const materialRows = ({ materials }: SpoolSheet): Cell[][] =>
  materials
    .filter(({ pipe }) => !pipe)
    .map(({ mark, size, qty, desc, confirm }) => [mark, size, qty, described(desc, confirm)])

const weldRows = ({ rows }: SpoolSheet): Cell[][] =>
  rows.map(({ weldNo, clientId, size, shopField, jointType, notes }) => {
    return [weldNo, clientId, String(size), shopField, jointType, '', '', '', notes]
  })

function details(pages: SpoolPages, spool: SpoolSheet): void {
  const drawings = spool.drawings.map(({ number, rev, sheetLabel }) => {
    return `${number}${rev && ` Rev ${rev}`}${sheetLabel && ` (Sht ${sheetLabel})`}`
  })
  const facts = {
    Drawing: drawings.join(', '),
    Line: spool.line,
    System: spool.system,
    Material: spool.material,
    Sizes: spool.sizes.map(size => `${size}"`).join(' / '),
    Welds: `${spool.rows.length}  (${spool.shop.length} shop / ${spool.field.length} field)`,
  }
  Object.entries(facts).forEach(([name, value], at) => {
    const x = MARGIN + (at % 3) * 248
    const y = pages.y - Math.floor(at / 3) * 26
    pages.text(name.toUpperCase(), x, y, { size: 7, color: GREY })
    pages.text(pages.fitted(value || '-', 248, 10), x, y - 11, { size: 10, bold: true })
  })
  pages.y -= 52
  if (!spool.shared) return
  pages.text(SHARED, MARGIN, pages.y, { size: 7.5, color: ORANGE })
  pages.y -= 20
}

function signOff(pages: SpoolPages): void {
  pages.need(44, 26)
  pages.title('SIGN-OFF')
  const steps = ['Cut / prep', 'Fit-up', 'Weld out / inspection', 'Ready for loadout']
  steps.forEach((step, at) => {
    const x = MARGIN + at * 184
    const line = pages.y - 20
    pages.text(step, x, pages.y - 2, { size: 8, bold: true })
    for (const [label, start, width] of [
      ['NAME', x, 110],
      ['DATE', x + 116, 54],
    ] as const) {
      pages.rule(start, start + width, line, 0.6, INK)
      pages.text(label, start, line - 7, { size: 6, color: GREY })
    }
  })
}

/** The pages of one spool, filled from top to bottom. */
class SpoolPages {
  /** Where the next thing goes. */
  y = 0
  readonly #document: PDFDocument
  readonly #fonts: Fonts
  readonly #spool: string
  readonly #info: CutSheetInfo
  #page!: PrintedPage

  constructor(document: PDFDocument, fonts: Fonts, spool: string, info: CutSheetInfo) {
    this.#document = document
    this.#fonts = fonts
    this.#spool = spool
    this.#info = info
  }

  start(): void {
    const { project, client, company } = this.#info
    const isFirst = this.#document.getPageCount() === 0
    this.#page = new PrintedPage(this.#document.addPage([WIDTH, HEIGHT]), this.#fonts)
    this.#page.box(MARGIN, TOP - 46, WIDTH - 2 * MARGIN, 46, { fill: INK })
    const [left, right] = [MARGIN + 12, WIDTH - MARGIN - 12]
    this.text(company || 'Tolvex', left, TOP - 20, { size: 14, bold: true, color: WHITE })
    this.text([client, project].filter(Boolean).join('  |  '), left, TOP - 36, { size: 9, color: ORANGE })
    const name = isFirst ? 'SPOOL CUT SHEET' : 'SPOOL CUT SHEET (continued)'
    this.text(name, right, TOP - 17, { size: 11, bold: true, color: WHITE, right: true })
    this.text(this.#spool, right, TOP - 37, { size: 18, bold: true, color: ORANGE, right: true })
    const day = today()
    const printed = `${company || 'Tolvex'} spool cut sheet  -  ${this.#spool}  -  printed ${day}`
    this.text(printed, MARGIN, 10, { size: 6.5, color: GREY })
    this.y = TOP - 62
  }

  /** Starts a new page when fewer points are left above the foot. Answers whether it did. */
  need(points: number, foot = FOOT): boolean {
    const isFull = this.y - points < foot
    if (isFull) this.start()
    return isFull
  }

  text(text: string, ...place: [number, number, Parameters<PrintedPage['text']>[3]]): void {
    this.#page.text(plain(text), ...place)
  }

  rule(...line: Parameters<PrintedPage['rule']>): void {
    this.#page.rule(...line)
  }

  title(title: string): void {
    this.text(title, MARGIN, this.y, { size: 10, bold: true })
    this.rule(MARGIN, WIDTH - MARGIN, this.y - 4, 1.5, ORANGE)
    this.y -= 14
  }

  table(title: string, columns: Column[], rows: Cell[][], empty: string): void {
    this.need(50)
    this.title(title)
    if (!rows.length) {
      this.text(empty, MARGIN, this.y, { size: 8, color: GREY })
      this.y -= 22
      return
    }
    this.#headings(columns)
    rows.forEach((cells, at) => {
      if (this.need(16)) this.#headings(columns)
      this.#row(columns, cells, at % 2 === 1)
    })
    this.y -= 10
  }

  #headings(columns: Column[]): void {
    eachColumn(columns, ({ name }, x) => {
      this.text(name.toUpperCase(), x, this.y, { size: 7, bold: true, color: GREY })
    })
    this.rule(MARGIN, WIDTH - MARGIN, this.y - 3, 0.6, LINE)
    this.y -= ROW
  }

  #row(columns: Column[], cells: Cell[], isPale: boolean): void {
    if (isPale) this.#page.box(MARGIN, this.y - 4, WIDTH - 2 * MARGIN, ROW, { fill: PALE })
    eachColumn(columns, ({ width, isBox }, x, at) => {
      if (isBox) {
        this.#page.box(x, this.y - 2, width - 10, 10, { fill: WHITE, border: LINE, line: 0.6 })
        return
      }
      const bold = at === 0
      this.text(this.fitted(cells[at] ?? '', width, 8.5, bold), x, this.y, { size: 8.5, bold })
    })
    this.y -= ROW
  }

  /** What a column of this width has room for. */
  fitted(cell: Cell, width: number, size: number, bold = true): string {
    const font = bold ? this.#fonts.bold : this.#fonts.regular
    const [text, ending] = (typeof cell === 'string' ? [cell, ''] : cell).map(part => drawable(plain(part!), font))
    const fits = (part: string) => widthIn(font, part, size) <= width - 6
    if (fits(text + ending!)) return text + ending!
    let letters = text!.length
    while (letters > 0 && !fits(`${text!.slice(0, letters)}...${ending}`)) letters--
    return `${text!.slice(0, letters)}...${ending}`
  }
}

function eachColumn(columns: Column[], draw: (column: Column, x: number, at: number) => void): void {
  let x = MARGIN
  columns.forEach((column, at) => {
    draw(column, x, at)
    x += column.width
  })
}

/** Quotes and dashes as a typewriter has them. */
const plain = (text: string): string => text.replace(/[‘’]/g, "'").replace(/[“”]/g, '"').replace(/[–—]/g, '-')
