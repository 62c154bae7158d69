// Tells which welds each row of a table names, and where they are.
import { cellsOf } from '../../layout-tables.ts'
import { isWrittenOnce } from '../../sheets/drawing-rows.ts'
import { AND } from '../and-words.ts'
import { withBoxes } from '../choices.ts'
import { headsSignatures, isFooter, isLegend, isTally } from '../findings.ts'
import type { Named } from '../known-welds.ts'
import { wordsInEnglish } from '../other-languages.ts'
import type { PlaceIndex } from '../places.ts'
import { drawingColumn, sheetColumn, spoolColumn } from '../result-columns.ts'
import { verdictOf } from '../verdicts.ts'
import { weldsOfCell } from '../weld-cell.ts'
import type { Log } from '../weld-log.ts'
import { placeIn, weldsIn } from '../welds-in-cell.ts'
import type { Block } from './blocks.ts'
import { headingOf, viewColumn } from './column-kinds.ts'
import type { Around } from './examination-reader.ts'
import type { Row } from './rows.ts'
import type { Column } from './schemes.ts'
import { drawingTold, placesTold, sheetTold } from './told-places.ts'

const LISTS = new RegExp(`, | & | (?:${AND}) `, 'i')

/** Whatever its heading, "Item" or "System", a column is that of the drawings where it names the project's. */
const columnOfDrawings = (
  columns: readonly Column[],
  rows: readonly Row[],
  weld: number,
  index: PlaceIndex,
  above: readonly string[],
): number => {
  // "117" below "3402-117 and 3402-118"
  const listed = new Set(above.filter(text => LISTS.test(text)).flatMap(text => text.split(/\D+/)))
  const areListed = (cells: readonly string[]) =>
    cells.length > 1 && cells.every(cell => /^\d{3,}$/.test(cell) && listed.has(cell))
  return columns.findIndex(({ label, group }, at) => {
    // "Film identification" may name the drawing alone.
    const isOther = at === weld || (headingOf(label, group).kind !== 'other' && !/\bident/i.test(label))
    const cells = isOther ? [] : rows.flatMap(({ cells }) => cells[at] || [])
    const names = new Set(
      cells.filter(
        cell =>
          // "-03" below "LP-0417-03, LP-0417-04"
          (/^(?:\p{L}{2,3})?-\d{2,3}$/u.test(cell) || (/\d{3}/.test(cell) && /\p{L}|^\d{3,}-\d{2,}$/u.test(cell))) &&
          !/\d ?(?:mm|cm|m|in|kv|°c)\b|\d ?x ?\d/i.test(cell) &&
          index.named(cell).places.size > 0,
      ),
    )
    return (names.size > 0 && cells.filter(cell => names.has(cell)).length > 0.6 * cells.length) || areListed(cells)
  })
}

interface Told {
  row: Row
  named: readonly Named[]
}

/** The rows of a table below each of its headings, "ISO 0141 SHT 1 – PUMP PU-07 SUCTION", with the welds that they name. */
export function sectionsOf(
  { columns, headers, rows, weld }: Block,
  above: readonly string[],
  { log, legend, isAligned, drawings }: Around,
): Told[][] {
  // "Rys. 441-" over 215 and 216
  const isBegun = (header: string, at: number) => {
    const begin = /\S+-$/.exec(header)?.[0]
    return (
      begin !== undefined &&
      rows.some(({ cells }) => /^\d+$/.test(cells[at]!) && log.index.named(begin + cells[at]).places.size > 0)
    )
  }
  const begun = headers.findIndex((header, at) => at !== weld && (/\d-$/.test(header) || isBegun(header, at)))
  const named = begun !== -1 ? begun : drawingColumn(headers, weld)
  const drawing = named !== -1 ? named : columnOfDrawings(columns, rows, weld, log.index, above)
  const [sheet, spool] = [sheetColumn(headers), spoolColumn(headers, drawing)]
  const isOfFilms = viewColumn(headers, weld, () => true) === weld
  // Between its rows a number may stand alone.
  const areCentred = rows.filter(({ cells }) => !cells[weld]).length > rows.length / 2
  const isOnce = (at: number) =>
    isWrittenOnce(rows.filter(({ cells }) => cells[weld]).map(({ cells }) => cells[at] ?? ''))
  const [isSheetOnce, isSpoolOnce] = [sheet, spool].map(isOnce)
  let [sheetAbove, spoolAbove] = ['', '']
  const prefix = /\S*\S-$/.exec(headers[drawing] ?? '')?.[0] ?? ''
  const sections: Told[][] = [[]]
  let near = above
  let place = ''
  let sheetOfPlace = ''
  let onSheet: string | undefined
  let isFoot = false
  for (const row of rows) {
    const { cells } = row
    const isLoose = isShifted(row, weld, columns, isAligned)
    const filled = isLoose ? cellsOf(row.line).map(cell => cell.s) : cells.filter(Boolean)
    const text = filled.join('   ')
    const isWeld = (cell: string) => {
      const tokens = /["”]/.test(cell) ? [] : weldsOfCell(cell, log.prefixes)
      return tokens.length > 0 && tokens.every(token => log.has(token, place ? [place, ...near] : near))
    }
    // "Sht 2 / FW-05"
    const [, sheetBefore = '', behindSheet = ''] = SHEET_AND_WELD.exec(cells[weld] ?? '') ?? []
    const written = (isLoose ? filled.find(isWeld) : behindSheet || cells[weld]) ?? ''
    // Beside its sheet "1–4" is no weld 4 of sheet 1.
    const cell = cells[sheet] ? written.replace(/^(\d+) ?[–-] ?(\d+)$/, '$1 TO $2') : written
    const own =
      (isLoose ? '' : (drawings.get(cells[drawing]?.replace(/^iso /i, '') ?? '') ?? cells[drawing])) ||
      (weld > 0 && drawings.get(`item ${cells[0]}`)) ||
      drawingTold(cells, log.index) ||
      ([cells[sheet], cells[spool]].find(text => /\d{3}/.test(text ?? '') && log.index.named(text!).places.size > 0) ??
        '')
    const isOfRow = filled.length > 2 || (filled.length === 2 && cell !== '')
    // "ISO 0033, butt welds J2, J3 & J7"
    const inCell = placeIn(cell, log)
    const beside = own ? [`${prefix}${own}`, ...near] : place ? [place, ...near] : near
    const there = inCell ? [inCell, ...beside] : beside
    // Rows that nobody has filled
    if (filled.length < 2 && /^\d{0,3}\.?$/.test(text) && cell === '') continue
    // "DRAWING   BW-403-09   6" SCH 40"
    const isLabelled = /^(?:drawing|dwg|iso\w*)\.?$/i.test(wordsInEnglish(filled[0] ?? ''))
    const mentions =
      isLabelled || (filled.length < 6 && filled.length < 0.7 * columns.length)
        ? mentionsIn(text.replace(/\*+/g, ' '), cell, log)
        : []
    const isHeading =
      mentions.length > 0 &&
      (filled.length === 1 || !own || isLabelled) &&
      !weldsOfCell(cell, log.prefixes).some(token => log.has(token, there)) &&
      // A further film of "HC-2104-A3A / J-23"
      !(filled.length > 2 && weldsIn(cell, there, log).some(token => log.has(token, there)))
    const isOfWeld = filled.length > 2 && /^\p{L}{0,4}[- ]?\d+\w{0,3}$/u.test(cell) && log.has(cell, there)
    const isNote =
      filled.length < 3 &&
      (/^\S+(?: \S+){4}.*\.$/.test(cell) || (cell === '' && filled.some(text => /^(?:\S+ ){8}/.test(text))))
    // "H6   1   Reject   402" beside its drawing counts nothing.
    const isSurely = isOfWeld && log.index.named(own).places.size > 0
    const isTotal =
      !isSurely &&
      (isSum(cells, headers, weld) ||
        isOfNoWeld(filled, legend) ||
        (!isOfWeld && isFooter(wordsInEnglish(filled[0] ?? ''))))
    const tokens =
      !isHeading &&
      !isTotal &&
      !isNote &&
      (isOfRow ||
        (filled.length === 1 &&
          (areCentred || /^\p{L}/u.test(cell)) &&
          /^\p{L}*-?\d+$/u.test(cell) &&
          log.writes(cell, there)) ||
        !sections.flat().length)
        ? weldsIn(isOfFilms ? cell.replace(/(?<=\d.*)[-–/][A-Z\d]{1,3}$/i, '') : cell, there, log)
        : []
    // "FG-07   J1" where the log has an FG07-J1
    const whole =
      tokens.length === 1 && !log.has(tokens[0]!, there)
        ? cells.slice(0, weld).flatMap(piece => (/^\p{L}{1,4}-?\d+$/u.test(piece) ? `${piece}-${tokens[0]}` : []))
        : []
    const pieced = whole.find(token => log.writes(token, there))
    if (pieced) tokens[0] = pieced
    if (!tokens.length) {
      // A further film beside the drawing of its weld
      if (cell === '' && own !== '' && place === `${prefix}${own}` && filled.length > 2 && !isTotal && !isNote) {
        sections.at(-1)!.push({ row, named: [] })
        continue
      }
      const told = (mentions.length > 0 ? SHEET_TOLD : ONE_SHEET).exec(text)?.[1]
      if (mentions.length > 0 || told) {
        if (mentions.length > 0) near = [mentions.map(mention => mention.text).join(', '), ...above]
        onSheet = told
        place = ''
        sheetOfPlace = ''
        isFoot = false
        sections.push([])
        continue
      }
      // The films of a weld have nothing in its column.
      isFoot ||=
        isTotal ||
        isNote ||
        cell !== '' ||
        // A box beside the table may have its lines among the films.
        (weld > 0 &&
          /\p{L}{4}/u.test(cells[0]!) &&
          row.mergedFrom[0] === undefined &&
          filled.length < columns.length / 2)
      if (!isFoot) sections.at(-1)!.push({ row, named: [] })
      continue
    }
    if (own) place = `${prefix}${own}`
    isFoot = false
    const onOwn = /\d{3}/.test(cells[sheet] ?? '') ? '' : (cells[sheet] ?? '')
    if (isSheetOnce && onOwn) sheetAbove = onOwn
    if (isSpoolOnce && cells[spool]) spoolAbove = cells[spool]
    // Below "ISO-101   2" a blank drawing stands for both.
    if (cells[drawing] || onOwn) sheetOfPlace = onOwn
    const part = {
      sheet: sheetBefore || onOwn || sheetTold(cells) || sheetAbove || sheetOfPlace || onSheet,
      spool: cells[spool] || spoolAbove,
    }
    const elsewhere = own || tokens.some(token => log.has(token, there)) ? [] : placesTold(cells, tokens, log)
    sections.at(-1)!.push({ row, named: tokens.map(token => ({ token, near: [...elsewhere, ...there], ...part })) })
  }
  return sections
}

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
