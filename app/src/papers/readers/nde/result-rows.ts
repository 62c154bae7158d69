// Reads one row of a table of results: the welds that it names, their drawing, and what it says of them.
import { weldKey } from '../../../trade/weld-key.ts'
import type { Measured } from '../measurements/measured.ts'
import { SHEET } from './drawing-names.ts'
import { NO_NUMBERS } from './drawings-by-numbers.ts'
import { explainsNumbers, type Finding, headsSignatures, isDayOfSigning, isFooter, isLegend } from './findings.ts'
import { type KnownWeld, type Where, weldFinder, weldPrefixes } from './known-welds.ts'
import { placeReader } from './places.ts'
import {
  drawingColumn,
  hasResults,
  type ResultColumns,
  resultColumns,
  sheetColumn,
  spoolColumn,
  statedColumns,
  weldColumn,
} from './result-columns.ts'
import { resultInWords, statedInWords } from './results.ts'
import { DEFECT, verdictOfRow } from './row-verdict.ts'
import { weldsNamed } from './running-text.ts'
import { verdictOfObservation } from './sentences.ts'
import { isTick } from './ticks.ts'
import { isOfWeld } from './unknown-columns.ts'
import { isBlank, standing, type Verdict, verdictOf } from './verdicts.ts'
import { rangeOf, weldsOfCell } from './weld-cell.ts'
import { weldsAmongWords } from './welds-among-words.ts'

export interface Columns extends ResultColumns {
  weld: number
  drawing: number
  sheet: number
  spool: number
  /** Only its item numbers can be those of welds. */
  isOfItems: boolean
}

/** None when no header names welds. */
export function columnsOf(headers: readonly string[]): Columns | undefined {
  const weld = weldColumn(headers)
  if (weld === -1) return undefined
  const isOfItems = /^item\b/i.test(headers[weld]!)
  const drawing = drawingColumn(headers, weld)
  const places = { drawing, sheet: sheetColumn(headers), spool: spoolColumn(headers, drawing) }
  return { weld, isOfItems, ...places, ...resultColumns(headers, weld) }
}

/** A row without welds is one more view of a weld beside it. */
export interface ResultRow {
  welds: Finding[]
  verdict: Verdict
  view: string
  line: string
  measured?: Measured
}

/** A heading names the drawing of the rows below it; a footer says nothing of any weld. */
export type TableRow = ResultRow | 'heading' | 'footer'

/** Where the report stands. */
export interface Place {
  /** Named by headings above the table or between its rows, the nearest first. */
  drawings: readonly string[]
  /** Those of the report, where a heading between the rows names one of them in short. */
  above?: readonly string[]
  /** The last cell of the drawing column: those below it are blank, or merged with it. */
  column?: string
  /** The last drawing that stood among other words of a row. */
  beside?: string
  /** The last cells of the columns of sheets and spools. */
  sheet?: string | undefined
  spool?: string | undefined
  /** Its welds have letters, so a small number beside a film is the film's. */
  isLettered?: boolean
}

const TOTAL = /^(?:sub-?|grand )?totals?\b/i

/** "The above welds were found acceptable." below the last row is said of each. */
const OF_ALL = /^(?:all|the)\b.{0,60}\b(?:welds|joints|seams)\b/i

const PART = /^(?:pipe|ell|elbow|flange|tee|reducer|cap|valve|plate|fitting|coupling|base metal)\b/i

/** "No photos attached." */
const SENTENCE = /^\p{Lu}\p{Ll}+(?: \S+)+ \p{Ll}+\.$/u

/** "Thermocouples   4" below "Drawing   Weld" and W-11: a drawing has a number, and the welds have letters. */
const isOfOther = (cells: string[], { weld, drawing }: Columns, { isLettered = false }: Place): boolean =>
  isLettered && /^\d+\b/.test(cells[weld] ?? '') && /^\p{L}{4}\D*$/u.test(cells[drawing] ?? '')

/** "RECEIVED" and "DEPT. 04 DEC 2025" of a stamp over the blank rows tick nothing. */
function isStamped(cells: string[], { accepts, rejects, results }: Columns): boolean {
  const marks = [...accepts, ...rejects, ...results].flatMap(at => cells[at] || [])
  const isWord = (text: string) => /^\p{Lu}[\p{L}\d. ]{4,}$/u.test(text) && !DEFECT.test(text)
  return rejects.length > 0 && marks.length > 0 && marks.every(text => isWord(text) && verdictOf(text) === 'Unclear')
}

/** Under "Iso sheet" it may be the sheet alone. */
function drawingIn(cells: string[], { drawing, sheet }: Columns): string {
  const cell = cells[drawing] ?? ''
  return drawing === sheet && /^\d{1,2}$/.test(cell) ? '' : cell
}

type RowReader = (cells: string[], columns: Columns, place: Place) => TableRow

/** Each weld carries the row that it was read from; a page read as one row would fill the memory. */
const LONGEST_LINE = 1000

/** "Drawing No: ISO-102" over the rows of its welds. */
const SUB_HEADING =
  /^(?:drawing|dwg|isometric|iso|line)\.? ?(?:(?:no\.?|#)? ?[:-] ?|(?:no\b\.?|#) ?)(?=\S*\d)([a-z\d][\w/.-]+)/i

/** "W1 (FG.1)" */
const SHEET_BEHIND = new RegExp(String.raw`\((?:${SHEET})[ .]?0*(\d{1,2})\)$`, 'i')

/** "sht 1 W-1", and "W-2" below it */
const SHEET_BEFORE = /^(?:sheet|sht)\.? ?0*(\d{1,2})[ ,]+(?=[A-Z]{0,4}-?\d)/i

/** "Sheet 2" over the rows of its welds */
const ONE_SHEET = new RegExp(String.raw`^(?:${SHEET})[ .]?0*(\d{1,2})$`, 'i')

/** "Line 8"-AM-1203-C1   Isometric 41-AM-1203 sheet 1" */
const HEADS_ROWS = /^(?:drawing|dwg|isometric|iso|line)\b/i

/** "ISO P-1043 SHT 1 — FW-4 is 2 inch" */
const DRAWING_LABEL = /^(?:(?:drawing|dwg|isometric|iso|line)\b\W*){1,2}(?:no\b\W*)?$/i

export function rowReader(known: readonly KnownWeld[], legend: ReadonlyMap<string, Verdict>): RowReader {
  const { findDrawing, placesIn, placesAmong, isNamedBelow } = placeReader(known)
  const findWeld = weldFinder(known)
  const prefixes = weldPrefixes(known)
  const numbers = new Set(known.map(({ weldNo }) => weldKey(weldNo)))

  return (cells, columns, place) => {
    const text = cells.find(cell => cell !== '') ?? ''
    const line = cells.filter(Boolean).join('  ')
    // Its cells were merged with those of the row above, or "cont. next page" stands below the ticks.
    const lone = [...columns.accepts, ...columns.rejects].some(at => cells[at] === line) ? line : ''
    if (!line || (/\S \S/.test(lone) && verdictOf(lone) === 'Unclear'))
      return { welds: [], verdict: '', view: '', line }
    const where = whereIn(cells, columns, place)
    const isAlone = cells.filter(Boolean).length === 1
    const tokens = isOfOther(cells, columns, place)
      ? []
      : weldsNamedIn(cells[columns.weld] ?? '', place, where, isAlone)
    // Under "Weld No." it has the number of welds, and "1 = accept" is no weld 1.
    const explains = /^\w{1,3} ?= ?\p{L}{3}/u.test(text) || explainsNumbers(cells)
    // "Weld no." below "Lasnr.", in another language
    const isHeading = /^(?:weld|joint|seam)\b\D*$/i.test(cells[columns.weld] ?? '')
    if (TOTAL.test(text) || isDayOfSigning(text) || explains || isHeading) return 'footer'
    const named = text === cells[columns.drawing] ? undefined : findDrawing(text)
    const isLabelled = named?.drawing && DRAWING_LABEL.test(text.split(named.drawing)[0]!)
    const isWeld = tokens.length > 0 && !((isAlone || isLabelled) && !findWeld(tokens[0]!, where))
    const subHeading = isWeld || text === cells[columns.drawing] ? null : SUB_HEADING.exec(text)
    if (subHeading) {
      place.drawings = [findDrawing(text).drawing || subHeading[1]!.toUpperCase()]
      return 'heading'
    }
    const sheet = isAlone && !isWeld ? ONE_SHEET.exec(text)?.[1] : undefined
    if (sheet) {
      place.sheet = sheet
      return 'heading'
    }
    // "ISO HC-2204-01", but a merged cell may stand beside the middle of its welds.
    const isOfDrawing =
      isLabelled ||
      (isAlone && HEADS_ROWS.test(text)) ||
      (isAlone && !/\d/.test(named?.rest.replace(NO_NUMBERS, '') ?? ''))
    if (named?.drawing && !isWeld && isOfDrawing) {
      place.drawings = [named.drawing]
      return 'heading'
    }
    // "ISO-1" below "3302-ISO-1 & 3302-ISO-2"
    if (isAlone && !isWeld && /\d/.test(text) && placesAmong(text, place.above ?? place.drawings)?.size) {
      place.above ??= place.drawings
      place.drawings = [text, ...place.above]
      return 'heading'
    }
    const isFoot =
      // Rows of a form that nobody filled in: "15   ☐ ACC ☐ REJ"
      cells.every(cell => /^\d{0,3}$/.test(cell) || (/^[☐□]/.test(cell) && !/[☒☑]/.test(cell))) ||
      // The heat of a fitting beside its weld.
      PART.test(cells[columns.weld] ?? '') ||
      isFooter(text) ||
      isLegend(cells) ||
      headsSignatures(cells) ||
      // "Camera lock: yes   Time in: 5:30"
      cells.filter(cell => /^\p{L}[^:]{1,30}: ?\S/u.test(cell)).length > 1 ||
      (isAlone && OF_ALL.test(text)) ||
      (SENTENCE.test(text) && resultInWords(line) !== 'Reject')
    if (!isWeld && isFoot) return 'footer'

    if (!isWeld && isStamped(cells, columns)) return 'footer'

    const { verdict, ofEach } = verdictsOf(tokens, cells, columns)
    const view = (tokens.length > 0 || columns.view !== columns.weld ? cells[columns.view] : '') ?? ''
    if (tokens.length > 0) {
      const drawing = drawingIn(cells, columns)
      if (isBlank(drawing)) place.column ??= ''
      else if (place.column !== '') place.column = drawing
      place.sheet = where.sheet
      place.spool = where.spool
    }
    const [drawing = ''] = where.drawings
    const isLogged = placesIn(drawing) !== undefined
    // Without results, a table of numbered items may list anything.
    const isListed = hasResults(columns) || !columns.isOfItems
    const welds = asKnown(tokens, columns, cells[columns.weld] ?? '', where).map((token, at): Finding => {
      // The heading may name several drawings.
      const weld = findWeld(token, where) ?? findWeld(token, { ...where, drawings: [where.drawings.join(', ')] })
      return {
        token,
        weld,
        drawing,
        isLogged,
        part: `${where.sheet ?? ''} ${where.spool ?? ''}`,
        verdict: ofEach[at] ?? verdict,
        view,
        isListed,
        line: line.slice(0, LONGEST_LINE),
      }
    })
    return { welds, verdict, view, line }
  }

  /** Where the first cell is blank, each drawing may stand beside the middle of its welds. */
  function whereIn(cells: string[], columns: Columns, place: Place): Where {
    const drawing = drawingIn(cells, columns)
    const beside = besideWeld(cells, place)
    // "As above. Butt weld W07"
    place.beside = beside || (place.beside ?? '')
    const own =
      (isBlank(drawing) ? place.column : drawing) || beside || (AS_ABOVE.test(cells.join(' ')) && place.beside)
    return {
      drawings: own ? [own, ...place.drawings] : place.drawings,
      sheet:
        cells[columns.sheet] ||
        ([SHEET_BEHIND, SHEET_BEFORE].map(told => told.exec(cells[columns.weld] ?? '')?.[1]).find(Boolean) ??
          place.sheet),
      spool: cells[columns.spool] || place.spool,
    }
  }

  function besideWeld(cells: string[], place: Place): string {
    const { drawing } = findDrawing(cells.join('   '))
    return isNamedBelow(drawing, place.drawings) ? drawing : ''
  }

  /** "ISO 2201-A W1" */
  function withoutDrawing(cell: string): string {
    // "0471-01 / W1", "P-0711-01 / SP01 / J03"
    const [, part = '', number = ''] =
      /^(\S*\d{3}\S*)(?: \/ \S+)? \/ ([A-Z]{0,4}-?\d+[A-Z]?(?: ?R\d)?)$/i.exec(cell) ?? []
    if (part && findWeld(number, part)) return number
    // "PG-2003 / sht 1 / S01"
    const behind = /^(.*\d{3}.*) \/ ([A-Z]{1,4}-?\d+[A-Z]?)$/i.exec(cell)
    if (behind && findWeld(behind[2]!, behind[1]!)) return behind[2]!
    const { drawing, rest } = findDrawing(cell)
    const weld = rest.replace(/^\W*(?:(?:iso(?:metric)?|drawing|dwg|line)\b\W*)?/i, '').trim()
    const isNumber = findWeld(cell, drawing) !== undefined || numbers.has(weldKey(cell))
    return drawing && /^[A-Z]{0,4}-?\d+[A-Z]?$/i.test(weld) && !isNumber ? weld : cell
  }

  /** None for one more view of the weld beside it. */
  function tokensOf(cell: string, place: Place, where: Where): string[] {
    // "Weld / Drawing" heads both: the drawing stands under the weld's number.
    if (/\d/.test(cell) && !/\d/.test(findDrawing(cell).rest) && !findWeld(cell, where)) return []
    const tokens = weldsOfCell(withoutDrawing(cell.replace(SHEET_BEFORE, '')), prefixes)
    place.isLettered ||= tokens.some(token => /^[A-Z]/.test(token))
    // Some shops call the seams of a vessel A, B and C, or "N1 NECK".
    if (!tokens.length && /^[A-Z]/.test(cell) && findWeld(cell, where)) return [cell]
    const isFilm = place.isLettered && /^\d{1,2}$/.test(cell) && !findWeld(cell, where)
    return isFilm ? [] : tokens
  }

  function weldsNamedIn(cell: string, place: Place, where: Where, isAlone: boolean): string[] {
    const tokens = inRange(cell, tokensOf(cell, place, where), where)
    const isKnown = (token: string) => findWeld(token, where) !== undefined
    const isTold = isAlone || tokens.some(isKnown) || !/\S \S/.test(cell)
    const named = isTold ? [] : weldsAmongWords(findDrawing(cell).rest, isKnown)
    return named.length > 0 ? named : tokens
  }

  /** "11-14" and "11 – 14" are four welds where the log has all of them, and none of that number. */
  function inRange(cell: string, tokens: string[], where: Where): string[] {
    const [, from, to] = /^(\d{1,4}) ?[-–] ?(\d{1,4})(?: \(\d+ \p{L}+\.?\))?$/u.exec(cell) ?? []
    if (!to || (/^\S+$/.test(cell) && findWeld(cell, where))) return tokens
    const welds = rangeOf(`${from} TO ${to}`) ?? []
    return welds.length > 0 && welds.every(weld => findWeld(weld, where)) ? welds : tokens
  }

  /** "SP-11 / W1" and "SP02 W7" name the spool too; "B3-NW TF" is one number. */
  function asKnown(tokens: string[], columns: Columns, cell: string, where: Where): string[] {
    if (tokens.length !== 1 || findWeld(tokens[0]!, where)) return tokens
    if (findWeld(cell, where)) return [cell]
    const ofFilm = weldOfFilm(tokens[0]!, columns.view === columns.weld, where)
    if (ofFilm) return [ofFilm]
    const welds = cell.split(/\s*\/\s*|\s+(?=[A-Z]+\d)/).filter(part => findWeld(part, where))
    return welds.length === 1 && welds[0] !== cell ? welds : tokens
  }

  /** "S10-AB" and "S10-BC" are films of S10, and "12-1" is one of 12 where the heading names films. */
  function weldOfFilm(token: string, namesFilms: boolean, where: Where): string | undefined {
    const [, weld = ''] =
      (namesFilms ? /^(.*\d.*?)[-–/][A-Z\d]{1,3}$/ : /^(.*\d.*)[-–/](?:AB|BC|CD|DE|EF|FG|[B-G]A)$/).exec(token) ?? []
    return weld && findWeld(weld, where) ? weld : undefined
  }

  /** What the row says of all its welds, and what it says of each where it tells them apart. */
  function verdictsOf(tokens: string[], cells: string[], columns: Columns) {
    // "FW-1, FW-2   FW-3" below the table sums up which were accepted, and which not.
    const listsOthers = (cell: string) =>
      tokens.length > 1 &&
      weldsOfCell(cell, prefixes).some(token => /^[A-Z]/.test(token) && numbers.has(weldKey(token)))
    const stated = new Set(statedColumns(columns))
    const withoutOthers = (cells: string[]) =>
      cells.map((cell, at) => (stated.has(at) && listsOthers(cell) ? '' : cell))
    const read = (cells: string[]) =>
      hasResults(columns) ? verdictOfRow(withoutOthers(cells), columns, legend) : resultInOthers(cells, columns)
    if (tokens.length < 2) return { verdict: read(cells), ofEach: [] }

    // "1, 2, 3, 4" with "1, 2, 4" under Accepted and "3" under Rejected
    const listedIn = (places: number[]) =>
      new Set(places.flatMap(place => weldsOfCell(cells[place] ?? '', prefixes)).map(weldKey))
    const [accepted, rejected] = [listedIn(columns.accepts), listedIn(columns.rejects)]
    const keys = tokens.map(weldKey)
    // "1, 2, 3, 4   4   0" counts them.
    const countIn = (places: number[]) => places.reduce((sum, place) => sum + (Number(cells[place]) || 0), 0)
    const [good, bad] = [countIn(columns.accepts), countIn(columns.rejects)]
    if (good + bad === tokens.length)
      return { verdict: bad > 0 ? ('Unclear' as const) : ('Accept' as const), ofEach: [] }
    if (keys.some(key => accepted.has(key) || rejected.has(key))) {
      const ofEach = keys.map(key => (rejected.has(key) ? 'Reject' : accepted.has(key) ? 'Accept' : 'Unclear'))
      return { verdict: '' as const, ofEach }
    }
    // "W-4 thru W-6   Accept   W-5 crack, rejected"
    const remarks = columns.remarks.map(index => cells[index]).join('; ')
    const remarked = new Map(weldsNamed(remarks, prefixes).map(weld => [weldKey(weld.token), weld.result]))
    const isRemark = (index: number) => remarked.size > 0 && columns.remarks.includes(index)
    const verdict = read(cells.map((cell, index) => (isRemark(index) ? '' : cell)))
    return { verdict, ofEach: keys.map(key => standing(verdict, remarked.get(key) ?? '')) }
  }
}

const AS_ABOVE = /\b(?:as above|ditto|same (?:drawing|iso\w*|line))\b/i

/** "Acceptable", and "Acceptable, minor porosity", but not "Acceptable, film 2 to be reshot". */
const OWN_ACCEPT =
  /^(?:\w+\.?|no (?:\w+ ){1,4}[–,;:-] ?accept(?:ed|able)\.?|accept(?:ed|able)[,;](?!.*\b(?:re-?(?:sh|t|ex|in|x|p)\w*|to be|but|except|pending|after|if|not)\b) .+)$/i

/** By the acceptance criteria, where "No indications" only tells what was seen. */
const NO_INDICATIONS = /^no rejectable (?:indications?|defects?|discontinuit(?:y|ies))\W*$/i

/** Without a column of results any cell may hold one, but what was seen accepts no weld, and a tick says nothing. */
function resultInOthers(cells: string[], { weld, drawing, remarks, conditions, areOfMethods }: Columns): Verdict {
  if (areOfMethods) return 'Unclear'
  const others = cells.map((cell, index) => ([weld, drawing, ...conditions].includes(index) ? '' : cell))
  if (others.some(isTick)) return 'Unclear'
  // "One indication, 40 mm long. The weld is not acceptable."
  const said = remarks.map(at => verdictOfObservation(cells[at] ?? '', false)).reduce(standing, '')
  if (said) return said
  // "keine" beside "i.O." is no "keine i.O."
  const result = resultInWords(others.join('; '))
  // One film to be shot again leaves the weld open.
  if (result !== 'Reject' && others.some(cell => /^\S+$/.test(cell) && verdictOf(cell) === 'Retake')) return 'Retake'
  if (result === 'Accept' && others.some(cell => NO_INDICATIONS.test(cell))) return 'Accept'
  if (others.some(cell => OWN_ACCEPT.test(cell) && statedInWords(cell) === 'Accept'))
    return result !== 'Accept' || isOfWeld(others) ? result : 'Unclear'
  return result === 'Accept' ? resultInWords(others.filter((_, index) => !remarks.includes(index)).join('; ')) : result
}
