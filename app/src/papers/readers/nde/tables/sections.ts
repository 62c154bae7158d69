// Tells which welds each row of a table names, and where they are.
import { cellsOf } from '../../layout-tables.ts'
import { withBoxes } from '../choices.ts'
import { headsSignatures, isFooter, isLegend, isTally } from '../findings.ts'
import type { Named } from '../known-welds.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { verdictOf } from '../verdicts.ts'
import { weldsOfCell } from '../weld-cell.ts'
import type { Log } from '../weld-log.ts'
import { placeIn, weldsIn } from '../welds-in-cell.ts'
import type { Block } from './blocks.ts'
import { viewColumn } from './column-kinds.ts'
import type { Around } from './examination-reader.ts'
import { type PlaceColumns, placeColumns } from './place-columns.ts'
import type { Row } from './rows.ts'
import type { Column } from './schemes.ts'
import { drawingTold, placesTold, sheetTold } from './told-places.ts'

interface Told {
  row: Row
  named: readonly Named[]
}

/** The rows of a table below each of its headings, "ISO 0141 SHT 1 – PUMP PU-07 SUCTION", with the welds that they name. */
export function sectionsOf(block: Block, above: readonly string[], around: Around): Told[][] {
  const reader = new SectionReader(block, above, around)
  for (const row of block.rows) reader.read(row)
  return reader.sections
}

/** A row with what it says of its place */
interface RowRead {
  row: Row
  filled: readonly string[]
  text: string
  /** That of the weld */
  cell: string
  /** "Sht 2 / FW-05" */
  sheetBefore: string
  /** The drawing that it names itself */
  own: string
  /** What tells its drawing, the nearest first */
  there: readonly string[]
}

class SectionReader {
  readonly sections: Told[][] = [[]]
  readonly #block: Block
  readonly #above: readonly string[]
  readonly #around: Around
  readonly #log: Log
  readonly #columns: PlaceColumns
  readonly #isOfFilms: boolean
  /** Between its rows a number may stand alone. */
  readonly #areCentred: boolean
  /** What the last heading names, then what stands above the table */
  #near: readonly string[]
  #onSheet: string | undefined
  /** The last drawing that a row named, and its sheet */
  #place = ''
  #sheetOfPlace = ''
  #sheetAbove = ''
  #spoolAbove = ''
  /** Below the last weld */
  #isFoot = false

  constructor(block: Block, above: readonly string[], around: Around) {
    const { headers, rows, weld } = block
    this.#block = block
    this.#above = above
    this.#around = around
    this.#log = around.log
    this.#columns = placeColumns(block, above, around.log)
    this.#isOfFilms = viewColumn(headers, weld, () => true) === weld
    this.#areCentred = rows.filter(({ cells }) => !cells[weld]).length > rows.length / 2
    this.#near = above
  }

  read(row: Row): void {
    const read = this.#placed(row)
    const { filled, text, cell, own } = read
    // Rows that nobody has filled
    if (filled.length < 2 && /^\d{0,3}\.?$/.test(text) && cell === '') return
    const mentions = this.#mentionsIn(read)
    const isOfNone = this.#isOfNone(read)
    const tokens = isOfNone || this.#isHeading(read, mentions) ? [] : this.#weldsOf(read)
    const told = (mentions.length > 0 ? SHEET_TOLD : ONE_SHEET).exec(text)?.[1]
    // A further film beside the drawing of its weld
    const isFilm =
      cell === '' && own !== '' && this.#place === `${this.#columns.prefix}${own}` && filled.length > 2 && !isOfNone
    if (tokens.length > 0) this.#list(read, tokens)
    else if (isFilm) this.#goOn(row)
    else if (mentions.length > 0 || told) this.#begin(mentions, told)
    else {
      this.#isFoot ||= isOfNone || cell !== '' || this.#endsTable(read)
      // The films of a weld have nothing in its column.
      if (!this.#isFoot) this.#goOn(row)
    }
  }

  #goOn(row: Row): void {
    this.sections.at(-1)!.push({ row, named: [] })
  }

  /** Below a heading */
  #begin(mentions: readonly { text: string }[], onSheet: string | undefined): void {
    if (mentions.length > 0) this.#near = [mentions.map(mention => mention.text).join(', '), ...this.#above]
    this.#onSheet = onSheet
    this.#place = ''
    this.#sheetOfPlace = ''
    this.#isFoot = false
    this.sections.push([])
  }

  #placed(row: Row): RowRead {
    const { columns, weld } = this.#block
    const { drawing, sheet, spool, prefix } = this.#columns
    const { isAligned, drawings } = this.#around
    const { index, prefixes } = this.#log
    const { cells } = row
    const isLoose = isShifted(row, weld, columns, isAligned)
    const filled = isLoose ? cellsOf(row.line).map(cell => cell.s) : cells.filter(Boolean)
    const before = this.#place ? [this.#place, ...this.#near] : this.#near
    const isWeld = (cell: string) => {
      const tokens = /["”]/.test(cell) ? [] : weldsOfCell(cell, prefixes)
      return tokens.length > 0 && tokens.every(token => this.#log.has(token, before))
    }
    const [, sheetBefore = '', behindSheet = ''] = SHEET_AND_WELD.exec(cells[weld] ?? '') ?? []
    const written = (isLoose ? filled.find(isWeld) : behindSheet || cells[weld]) ?? ''
    // Beside its sheet "1–4" is no weld 4 of sheet 1.
    const cell = cells[sheet] ? written.replace(/^(\d+) ?[–-] ?(\d+)$/, '$1 TO $2') : written
    const isPlace = (text = '') => /\d{3}/.test(text) && index.named(text).places.size > 0
    const own =
      (isLoose ? '' : (drawings.get(cells[drawing]?.replace(/^iso /i, '') ?? '') ?? cells[drawing])) ||
      (weld > 0 && drawings.get(`item ${cells[0]}`)) ||
      drawingTold(cells, index) ||
      ([cells[sheet], cells[spool]].find(isPlace) ?? '')
    // "ISO 0033, butt welds J2, J3 & J7"
    const inCell = placeIn(cell, this.#log)
    const there = [...(inCell ? [inCell] : []), ...(own ? [`${prefix}${own}`, ...this.#near] : before)]
    return { row, filled, text: filled.join('   '), cell, sheetBefore, own, there }
  }

  /** The drawings that a row with hardly anything else names */
  #mentionsIn({ filled, text, cell }: RowRead): { text: string }[] {
    const isShort = filled.length < 6 && filled.length < 0.7 * this.#block.columns.length
    return isLabelled(filled) || isShort ? mentionsIn(text.replace(/\*+/g, ' '), cell, this.#log) : []
  }

  #isHeading({ filled, cell, own, there }: RowRead, mentions: readonly unknown[]): boolean {
    const isThere = (token: string) => this.#log.has(token, there)
    return (
      mentions.length > 0 &&
      (filled.length === 1 || !own || isLabelled(filled)) &&
      !weldsOfCell(cell, this.#log.prefixes).some(isThere) &&
      // A further film of "HC-2104-A3A / J-23"
      !(filled.length > 2 && weldsIn(cell, there, this.#log).some(isThere))
    )
  }

  /** Notes, sums, legends and signatures */
  #isOfNone({ row, filled, cell, own, there }: RowRead): boolean {
    const { headers, weld } = this.#block
    const isNote =
      filled.length < 3 &&
      (/^\S+(?: \S+){4}.*\.$/.test(cell) || (cell === '' && filled.some(text => /^(?:\S+ ){8}/.test(text))))
    if (isNote) return true
    const isOfWeld = filled.length > 2 && /^\p{L}{0,4}[- ]?\d+\w{0,3}$/u.test(cell) && this.#log.has(cell, there)
    // "H6   1   Reject   402" beside its drawing counts nothing.
    if (isOfWeld && this.#log.index.named(own).places.size > 0) return false
    return (
      isSum(row.cells, headers, weld) ||
      isOfNoWeld(filled, this.#around.legend) ||
      (!isOfWeld && isFooter(wordsInEnglish(filled[0] ?? '')))
    )
  }

  #weldsOf({ row, filled, cell, there }: RowRead): string[] {
    const isOfRow = filled.length > 2 || (filled.length === 2 && cell !== '')
    const isAlone =
      filled.length === 1 &&
      (this.#areCentred || /^\p{L}/u.test(cell)) &&
      /^\p{L}*-?\d+$/u.test(cell) &&
      this.#log.writes(cell, there)
    if (!isOfRow && !isAlone && this.sections.flat().length > 0) return []
    const written = this.#isOfFilms ? cell.replace(/(?<=\d.*)[-–/][A-Z\d]{1,3}$/i, '') : cell
    const tokens = weldsIn(written, there, this.#log)
    const [only, other] = tokens
    if (only === undefined || other !== undefined || this.#log.has(only, there)) return tokens
    // "FG-07   J1" where the log has an FG07-J1
    const pieces = row.cells.slice(0, this.#block.weld).filter(piece => /^\p{L}{1,4}-?\d+$/u.test(piece))
    return [pieces.map(piece => `${piece}-${only}`).find(token => this.#log.writes(token, there)) ?? only]
  }

  /** Text in the first column ends the table, unless it is of a box that has its lines among the films. */
  #endsTable({ row, filled }: RowRead): boolean {
    const { columns, weld } = this.#block
    return (
      weld > 0 &&
      /\p{L}{4}/u.test(row.cells[0]!) &&
      row.mergedFrom[0] === undefined &&
      filled.length < columns.length / 2
    )
  }

  #list({ row, sheetBefore, own, there }: RowRead, tokens: readonly string[]): void {
    const { cells } = row
    const { drawing, sheet, spool, prefix, isSheetOnce, isSpoolOnce } = this.#columns
    if (own) this.#place = `${prefix}${own}`
    this.#isFoot = false
    const onOwn = /\d{3}/.test(cells[sheet] ?? '') ? '' : (cells[sheet] ?? '')
    if (isSheetOnce && onOwn) this.#sheetAbove = onOwn
    if (isSpoolOnce && cells[spool]) this.#spoolAbove = cells[spool]
    // Below "ISO-101   2" a blank drawing stands for both.
    if (cells[drawing] || onOwn) this.#sheetOfPlace = onOwn
    const part = {
      sheet: sheetBefore || onOwn || sheetTold(cells) || this.#sheetAbove || this.#sheetOfPlace || this.#onSheet,
      spool: cells[spool] || this.#spoolAbove,
    }
    const isThere = tokens.some(token => this.#log.has(token, there))
    const near = [...(own || isThere ? [] : placesTold(cells, tokens, this.#log)), ...there]
    this.sections.at(-1)!.push({ row, named: tokens.map(token => ({ token, near, ...part })) })
  }
}

/** "DRAWING   BW-403-09   6" SCH 40" */
const isLabelled = ([first = '']: readonly string[]): boolean =>
  /^(?:drawing|dwg|iso\w*)\.?$/i.test(wordsInEnglish(first))

/** Also "2" drain 2215", which names a drawing where nothing else stands. */
function mentionsIn(text: string, cell: string, { index }: Log): { text: string }[] {
  const mentions = index.mentions(text)
  const isNumber = /^\d{1,2}["”″] (?:\p{L}+ )?\d{4}$/u.test(cell)
  const [number = ''] = isNumber ? /\d{4}$/.exec(cell)! : []
  return mentions.length === 0 && number && index.named(number).places.size > 0 ? [{ text: number }] : mentions
}

/** "Joints   Acc   Rej" over "10   9   1" */
function isSum(cells: readonly string[], headers: readonly string[], weld: number): boolean {
  const counts = cells.slice(weld + 1).filter(cell => /^\d+$/.test(cell))
  return (
    /^(?:weld|joint|seam)s$/i.test(headers[weld]!) &&
    counts.length > 1 &&
    counts.reduce((sum, count) => sum + Number(count), 0) === Number(cells[weld])
  )
}

/** Totals, legends, signatures and rows that nobody has filled */
const isOfNoWeld = (filled: readonly string[], legend: Around['legend']): boolean =>
  isUnfilled(filled) ||
  // "Accepted   5   Rejected   1", but "4   W05 R1   8   repair of report 0614" is of a weld.
  (/^\p{L}/u.test(filled[0] ?? '') && isTally(wordsInEnglish(filled.join('   ')))) ||
  /^(?:total|sum)\b/i.test(wordsInEnglish(filled[0] ?? '')) ||
  isLegend(filled) ||
  // "R   does not meet, repair" beside the table
  (filled.length === 2 && legend.has(filled[0]!) && /\p{L}{3}.* \p{L}/u.test(filled[1]!)) ||
  headsSignatures(filled)

/** "15   ☐ ACC ☐ REJ" */
const isUnfilled = (filled: readonly string[]): boolean =>
  filled.some(cell => /[☐□]/.test(cell)) &&
  filled.every(cell => /^\d{0,3}$/.test(cell) || (/[☐□]/.test(cell) && !/[☒☑]/.test(withBoxes(cell))))

const SHEET_TOLD = /\b(?:sheet|sht|blatt|bl|hoja|feuille|foglio|folha|fl|ark)\b\.? ?(?:no\b\.? ?)?0*(\d{1,2})\b/i
const SHEET_AND_WELD = /^(?:sheet|sht|sh|blatt|bl|hoja|folha)\b\.? ?0*(\d{1,2}) ?[/,–-] ?(\S.*)$/i
const ONE_SHEET = /^\W*(?:sheet|sht|blatt|hoja|feuille|foglio|folha)\b\.? ?(?:no\b\.? ?)?0*(\d{1,2})\W*$/i

/** "2   13   6"   Reject" has lost a blank cell: its result stands below the welds. */
export const isShifted = (
  { cells, line }: Row,
  weld: number,
  columns: readonly Column[],
  isAligned: boolean,
): boolean =>
  isAligned
    ? /^\p{L}{3,}$/u.test(cells[weld] ?? '') && /Accept|Reject/.test(verdictOf(cells[weld]))
    : cellsOf(line).length < columns.length
