// What the papers of a weld map package say of it: legend on the maps, cover sheet, and notes in the weld log.

import { today } from '../../../base/kernel/common/days.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import type { WeldMapDrawing, WeldMapProject, WeldMapSettings } from './records.ts'
import { sizesOf } from './spools.ts'
import { drawingTokens, fill, type NumberedRow, pad } from './weld-numbers.ts'

/** How the tokens of a joint are shown where no certain joint is meant. */
const ANY = { n: 'n', n2: 'nn', n3: 'nnn', seq: '' }
/**
 * Stops in the middle of a phrase: legendLines goes on with "-fit weld (FFW)" and howToRead with "
 * fit (FFW)", so a new wording has to suit both endings.
 */
const COLOURS = 'blue = shop, green = field weld (FW), magenta = field'

/** "W-001 to W-014"; blank without joints. */
export const rangeOf = (rows: NumberedRow[]): string =>
  rows.length ? `${rows[0]!.weldNo} to ${rows.at(-1)!.weldNo}` : ''

/**
 * Lines for the legend of a single sheet, so the rows have to be those of this drawing alone. An
 * empty line is filtered out at the end, which is how the second line goes missing when mapLine2
 * is blank.
 */
export function legendLines(settings: WeldMapSettings, drawing: WeldMapDrawing, rows: NumberedRow[]): string[] {
  const { company, client, mapLine2, clientTemplate, shortStrip } = settings
  // The first row is taken for the lowest number, so rows must come in weld order. Starting at
  // W-001 this reads "(W-001... continuous across the package)"; without joints only the number
  // falls away.
  const first = rows.length ? `${rows[0]!.weldNo}... ` : ''
  // Drawing and sheet are blanked because this side shows just the pattern of the tag: {n2} stands
  // as "nn", whichever joint it is.
  const second = fill(mapLine2, { ...ANY, client: 'client ID', short: '', drawing: '', sheet: '' })
  // ANY is spread last so that the joint number stays a pattern even if the tokens of the drawing
  // have the same names.
  const clientId = fill(clientTemplate, { ...drawingTokens(drawing, shortStrip), ...ANY })
  return [
    `${company || 'Tolvex'} WELD MAP  -  ${drawing.number}${drawing.rev && `  REV ${drawing.rev}`}`,
    `${client && `Client: ${client}   `}Joints on sheet: ${rows.length}`,
    `Top line: Tolvex weld no. (${first}continuous across the package)`,
    mapLine2 && `Second line: ${second} = ${clientId}`,
    `Circle colour: ${COLOURS}-fit weld (FFW)`,
    'Drawing FW/FFW numbers are kept as drawn. Full detail: see the weld log.',
  ].filter(Boolean)
}

export interface CoverInfo {
  title: string
  /** The company that made the maps. */
  brand: string
  subtitle: string
  packageNo: string
  rev: string
  status: string
  /** Names and values. */
  project: [string, string][]
  tiles: { label: string; value: number; isWarning?: boolean }[]
  /** One row for each drawing. */
  index: string[][]
  howTo: string[]
  /** Roles and names. */
  signOff: [string, string][]
  footer: [left: string, right: string]
  /** A PNG. */
  logoPath?: string
}

/**
 * The rows have to leave out excluded sheets already: the tiles count every row they are given,
 * while the index takes just those whose drawingId belongs to a sheet that is kept.
 */
export function coverInfo({ name, settings, drawings }: WeldMapProject, rows: NumberedRow[]): CoverInfo {
  const { client, company, jointType, system } = settings
  const sheets = drawings.filter(({ excluded }) => !excluded)
  // Facts with an empty value are dropped below, so a package with few settings gets a shorter
  // list and no blank lines.
  const facts: [string, string][] = [
    ['Client', client],
    ['Owner', settings.owner],
    ['Site', settings.site],
    ['Engineer', settings.engineer],
    ['System', system],
    ['Code', settings.code],
    ['Material', settings.material],
    ['Joining', jointType],
  ]
  return {
    title: `${client || name} - Weld Map Package`,
    brand: company || 'Tolvex',
    subtitle: [jointType, system].filter(Boolean).join('  -  '),
    packageNo: settings.packageNo,
    rev: settings.rev || '0',
    status: settings.status || 'Issued for review',
    project: facts.filter(([, value]) => value),
    tiles: tilesOf(rows, sheets.length),
    index: sheets.map((drawing, at) =>
      indexRow(
        drawing,
        rows.filter(({ drawingId }) => drawingId === drawing.id),
        at + 2,
      ),
    ),
    howTo: howToRead(settings, rows),
    signOff: [
      ['Prepared by', settings.preparedBy],
      ['Reviewed by', ''],
      ['Client acceptance', client],
    ],
    footer: [settings.footer, `Prepared ${today()}`],
    logoPath: settings.logoPath,
  }
}

/**
 * Kinds are compared letter by letter. A row of some other kind would show in the total of joints
 * but under none of the three kinds.
 */
const countOf = (rows: NumberedRow[], kind: string): number => rows.filter(row => row.kind === kind).length

/**
 * Gives six fixed tiles and up to two for sizes, so between six and eight. They overlap on purpose
 * of counting: a shop joint on hold is in Joints, Shop, On HOLD and perhaps a size.
 */
function tilesOf(rows: NumberedRow[], drawings: number): CoverInfo['tiles'] {
  const bySize = Map.groupBy(rows, ({ size }) => size)
  // Each size from sizesOf must occur in the rows, or the lookup in bySize finds no group and
  // throws. With 12 joints of size 2, 5 of size 4 and 3 of size 6, the tiles show 12 and 5. Equal
  // counts keep the order of sizesOf.
  const common = sizesOf(rows)
    .map(size => ({ label: `${fmtNps(size)} in`, value: bySize.get(size)!.length }))
    .sort((a, b) => b.value - a.value)
  const onHold = rows.filter(({ hold }) => hold).length
  return [
    { label: 'Joints', value: rows.length },
    { label: 'Shop', value: countOf(rows, 'Shop') },
    { label: 'Field (FW)', value: countOf(rows, 'FW') },
    { label: 'Field fit (FFW)', value: countOf(rows, 'FFW') },
    ...common.slice(0, 2),
    { label: 'On HOLD', value: onHold, isWarning: onHold > 0 },
    { label: 'Isometrics', value: drawings },
  ]
}

/**
 * Nine cells that are told apart by position alone, so whatever prints them depends on this order.
 * The page is the place among the kept sheets plus 2: the first sheet is on page 2, behind one
 * cover page.
 */
function indexRow({ number, rev }: WeldMapDrawing, rows: NumberedRow[], page: number): string[] {
  const onHold = rows.filter(({ hold }) => hold).length
  // The ID range shortens its end to what follows the last hyphen, hyphen included: ISO-7-J-01 and
  // ISO-7-J-14 give "ISO-7-J-01 to -14". An ID without a hyphen is repeated whole; the pattern
  // matches any text, so the result is not null.
  return [
    String(page),
    number,
    rev,
    String(rows.length),
    sizesOf(rows)
      .map(size => `${fmtNps(size)}"`)
      .join(' / '),
    ['Shop', 'FW', 'FFW'].map(kind => countOf(rows, kind)).join(' / '),
    rangeOf(rows),
    // The drawing number is not said twice.
    rows.length ? `${rows[0]!.clientId} to ${/-?[^-]*$/.exec(rows.at(-1)!.clientId)![0]}` : '',
    onHold ? `${onHold} on HOLD` : '',
  ]
}

function howToRead({ mapLine2, clientTemplate }: WeldMapSettings, rows: NumberedRow[]): string[] {
  const numbers = rows.length ? ` (${rangeOf(rows)})` : ''
  // The cover speaks for all sheets, so here the drawing and the sheet are placeholders too,
  // unlike in legendLines, where one drawing fills them in.
  const clientId = fill(clientTemplate, { ...ANY, drawing: '<drawing>', short: '<drawing>', sheet: '<sheet>' })
  return [
    'Every joint is circled and tagged:',
    `Top line - Tolvex weld no.${numbers}, continuous across the package.`,
    mapLine2
      ? `Second line - the drawing-based ID (full form in the weld log: ${clientId}).`
      : 'Drawing-based IDs are listed in the weld log.',
    `Circle colour: ${COLOURS} fit (FFW).`,
    'FW / FFW numbers from the drawings are kept as drawn.',
    'Markups are editable PDF annotations placed clear of all drawing text.',
  ]
}

/** Lines of the weld log's last sheet. Those that begin with "# " are headings. */
export function buildNotes({ settings, drawings }: WeldMapProject, rows: NumberedRow[]): string[] {
  const { weldPrefix, weldStart, weldDigits, clientTemplate, startAtFFW } = settings
  // A start or a digit count that is zero, blank or no number falls back to 1 and 3. Prefix "W-"
  // with both fallbacks gives W-001.
  const first = weldPrefix + pad(Number(weldStart) || 1, Number(weldDigits) || 3)
  // The revision is added only where there is one: "ISO-7 Rev 1", but plain "ISO-7" for a blank
  // one.
  const sources = drawings.filter(({ excluded }) => !excluded).map(({ number, rev }) => number + (rev && ` Rev ${rev}`))
  const start = startAtFFW ? 'the field-fit weld end where there is one' : 'the first pipe end'
  const flagged = rows.filter(({ check }) => check).map(row => `${row.weldNo} (${row.clientId}): ${row.notes}`)
  return [
    '# Basis',
    `Source drawings: ${sources.join(', ')}.`,
    'Scope: every weld joint shown on the isometrics (shop, field and field-fit).',
    '# Numbering',
    `Tolvex weld no.: ${first} onwards, continuous across the package in drawing order.`,
    `Drawing-based ID: ${clientTemplate} (restarts at 1 on each sheet; joint 1 is ${start}).`,
    'FW / FFW numbers from the drawings are kept exactly as drawn.',
    '# To confirm',
    ...(flagged.length ? flagged : ['Nothing flagged.']),
    ...drawings.flatMap(({ number, warnings }) => warnings.map(warning => `${number}: ${warning}`)),
  ]
}
