// The cut sheets of the spools: what each is, the pipe to cut, the fittings to pull, its welds, and who did each step.

import { today } from '../../../base/kernel/common/days.ts'
import { Html, html, type Value } from '../../../base/page/html.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import type { SpoolSheet } from '../common/spool-sheets.ts'
import { SHARED_STYLE } from './printed-styles.ts'

/**
 * The same for each sheet of a print. An empty client or project is left out of the band, and an
 * empty company gives way to 'Tolvex'.
 */
interface CutSheetInfo {
  project: string
  client: string
  /** The company that makes the spools. */
  company: string
}

/** One page to print. Each spool begins a sheet, and is found there by `placeOf`. */
export function cutSheetsPage(spools: SpoolSheet[], info: CutSheetInfo): string {
  // The links show nothing on paper. They point at the ids of the sheets, which are the places
  // whose page numbers `bindCutSheets` looks up in the printed PDF.
  const links = spools.map((_, at) => html`<a href="#${placeOf(at)}"></a>`)
  return html`<!doctype html><html lang="en"><head><meta charset="utf-8"><title>${info.project || 'Spools'} - Spool Cut Sheets</title>
    <style>${SHARED_STYLE}${STYLE}</style></head><body>${spools.map((spool, at) => cutSheet(spool, info, placeOf(at)))}${links}</body></html>`.toString()
}

/**
 * Counts from zero, so the first spool is 'spool-0'. The export calls it with positions in the
 * same array that it gave to `cutSheetsPage`; sorting one of them alone would put weld maps behind
 * the wrong sheets.
 */
export const placeOf = (spool: number): string => `spool-${spool}`

/** What stands over and under the sheets of a spool is a table's, which repeats it. The first sheet lays its own title over it. */
function cutSheet(spool: SpoolSheet, info: CutSheetInfo, place: string): Html {
  const company = info.company || 'Tolvex'
  // Used twice for each spool, with different titles. Filtering out empty names avoids a stray bar
  // when the client or the project is missing.
  const band = (title: string) => html`<div class="band"><div><b>${company}</b>
    <p class="accent">${[info.client, info.project].filter(Boolean).join('  |  ')}</p></div>
    <div class="right"><p>${title}</p><b class="accent">${spool.spool}</b></div></div>`
  // The head with '(continued)' is repeated on each page of the table, the first included. There
  // the `.first` band is laid exactly over it, so only later pages show the word.
  return html`<table class="sheet" id="${place}"><thead><tr><td>${band('SPOOL CUT SHEET (continued)')}</td></tr></thead>
    <tfoot><tr><td>${company} spool cut sheet  -  ${spool.spool}  -  printed ${today()}</td></tr></tfoot>
    <tbody><tr><td><div class="first">${band('SPOOL CUT SHEET')}</div>
      ${details(spool)}
      ${list('PIPE CUT PIECES', PIPE, pipeRows(spool), spool.hasBom ? ELSEWHERE : 'No pipe found in the bill of materials — write the cut pieces in by hand.')}
      ${list('FITTINGS, FLANGES & OTHER MATERIAL', MATERIAL, materialRows(spool), spool.hasBom ? ELSEWHERE : 'No bill of materials was read from this isometric.')}
      ${list('WELDS IN THIS SPOOL', WELDS, weldRows(spool), 'None listed on the isometric.')}
      ${SIGN_OFF}</td></tr></tbody></table>`
}

/**
 * For a spool whose bill of materials was read but gave no rows for the list. Where none was read,
 * the lists use other texts, so that the shop can tell the two cases apart.
 */
const ELSEWHERE = 'None for this spool in the lists of its isometric — write in what is missing.'

/**
 * Printed under the facts as soon as one cut or material of the spool is marked `confirm`.
 */
const SHARED =
  'This isometric holds more than one spool: items marked "confirm spool" are not assigned to a spool yet (Spools tab).'

/**
 * The rest, `lists`, still holds the cuts and materials, which are only searched here for open
 * items and not printed.
 */
function details({ drawings, line, system, material, sizes, rows, shop, field, ...lists }: SpoolSheet): Html {
  const isOpen = [...lists.materials, ...lists.cuts].some(({ confirm }) => confirm)
  // Gives 'ISO-101 Rev 2 (Sht 1)', or just 'ISO-101' when both are empty. They have to be strings:
  // an undefined one would be printed as that word.
  const sheets = drawings.map(({ number, rev, sheetLabel }) => {
    return `${number}${rev && ` Rev ${rev}`}${sheetLabel && ` (Sht ${sheetLabel})`}`
  })
  // The keys are the printed labels, in this order. The grid has three columns, so the six make
  // two rows.
  const facts = {
    Drawing: sheets.join(', '),
    Line: line,
    System: system,
    Material: material,
    Sizes: sizes.map(size => `${fmtNps(size)}"`).join(' / '),
    Welds: `${rows.length}  (${shop.length} shop / ${field.length} field)`,
  }
  // An empty fact shows a dash, so the sheet says that nothing is known instead of leaving a gap.
  return html`<div class="facts">${Object.entries(facts).map(
    ([name, value]) => html`<div><span class="label">${name}</span><b>${value || '-'}</b></div>`,
  )}</div>${isOpen && html`<p class="shared">${SHARED}</p>`}`
}

interface Column {
  name: string
  /** In points. */
  width: number
  /** An empty box to sign or tick. */
  isBox?: boolean
}

/**
 * A column with text from the row's cell at the same position.
 */
const column = (name: string, width: number): Column => ({ name, width })
/**
 * A column that is drawn as an empty box whatever the row holds at its position.
 */
const box = (name: string, width: number): Column => ({ name, width, isBox: true })

/**
 * The widths add up to 736 points, the 792 of the page less its two side margins of 28. The two
 * lists below add up to the same, so widening one column means narrowing another.
 */
const PIPE = [
  column('Piece', 52),
  column('Size', 50),
  column('Description', 280),
  column('Cut length', 110),
  column('Qty', 50),
  box('Cut', 42),
  box('Initials / date', 152),
]
/**
 * The boxes stand last, so the rows of this list need no cells for them.
 */
const MATERIAL = [
  column('Mark', 52),
  column('Size', 60),
  column('Qty', 50),
  column('Description', 430),
  box('Pulled', 50),
  box('By', 94),
]
/**
 * Here the three boxes stand before the notes, so a row has to keep their places with empty cells.
 */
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

/**
 * Without rows there is no table, and `empty` tells the reader why or what to write in.
 */
function list(title: string, columns: Column[], rows: Value[][], empty: string): Html {
  if (!rows.length) return html`<h2>${title}</h2><p class="empty">${empty}</p>`
  // Goes by the columns and not by the cells. A row may therefore be shorter when only boxes
  // follow: those of `PIPE` have five cells for seven columns.
  const row = (cells: Value[]) =>
    html`<tr>${columns.map(({ isBox }, at) => html`<td>${isBox ? html`<i></i>` : cells[at]}</td>`)}</tr>`
  return html`<h2>${title}</h2><table class="list">
    <colgroup>${columns.map(({ width }) => html`<col style="width: ${width}pt">`)}</colgroup>
    <thead><tr>${columns.map(({ name }) => html`<th class="label">${name}</th>`)}</tr></thead>
    <tbody>${rows.map(row)}</tbody></table>`
}

/** Sheets number their pieces and items alike: where a spool is on several, each row names its own. */
const described = (
  desc: string,
  { drawing, confirm }: SpoolSheet['materials' | 'cuts'][number],
  { drawings }: SpoolSheet,
): Value => [drawings.length > 1 ? `${desc} - ${drawing}` : desc, confirm && html`  <b>(confirm spool)</b>`]

/** From the lists of cut pieces; pipe that is on none has its length to fill in. */
const pipeRows = (spool: SpoolSheet): Value[][] => [
  ...spool.cuts.map(cut => {
    const { piece, size, length, check } = cut
    // A known length is printed, with '(check)' behind it where it is in doubt; a missing one
    // leaves a line to write on. Each cut is one piece, so the quantity is 1.
    return [piece, size, described(cut.desc, cut, spool), length ? [length, check && CHECK] : BLANK, '1']
  }),
  ...spool.materials
    .filter(({ pipe }) => pipe)
    .map(item => [item.mark, item.size, described(item.desc, item, spool), BLANK, item.qty]),
]

/**
 * Stands for a length that somebody has to measure and write in, both for cuts without one and for
 * pipe taken from the bill of materials.
 */
const BLANK = '________'

const CHECK = html` <b>(check)</b>`

/**
 * Takes what `pipeRows` leaves. Both test the same flag, one for and one against, so each item of
 * the materials is in exactly one of the two lists.
 */
const materialRows = (spool: SpoolSheet): Value[][] =>
  spool.materials
    .filter(({ pipe }) => !pipe)
    .map(item => [item.mark, item.size, item.qty, described(item.desc, item, spool)])

/**
 * Lists the welds in the order in which the spool has them.
 */
const weldRows = ({ rows }: SpoolSheet): Value[][] =>
  rows.map(({ weldNo, clientId, size, shopField, jointType, notes }) => {
    // An empty size stays empty and is not formatted. The three empty texts stand under the boxes
    // for fit-up, weld out and visual check; without them the notes would land under a box and not
    // be printed.
    return [weldNo, clientId, size && fmtNps(size), shopField, jointType, '', '', '', notes]
  })

/**
 * The same for each spool, so it is built once. The `.sign` grid has four columns, one for each
 * step; a fifth step would begin a second row.
 */
const SIGN_OFF = html`<div class="sign"><h2>SIGN-OFF</h2><div>${[
  'Cut / prep',
  'Fit-up',
  'Weld out / inspection',
  'Ready for loadout',
].map(
  step => html`<div><b>${step}</b><span class="label">Name</span><span class="label">Date</span></div>`,
)}</div></div>`

/**
 * Several sizes depend on each other. The band is 46 points high and the head adds 12 below it, so
 * `.first` lifts its band by 58 to cover the one in the head, and its own height of 0 takes no
 * room. Of the 612 points of the page the margins leave 574 and the head 516; the body cell takes
 * at least 490, which keeps the foot near the bottom even on a short sheet. Change one of these
 * and the others have to follow.
 */
const STYLE = new Html(`
  @page { size: 792pt 612pt; margin: 28pt 28pt 10pt }
  body { font-size: 8.5pt }
  .band p, .facts b, .sheet > tfoot td { white-space: pre-wrap }
  .sheet:not(:first-child) { break-before: page }
  .sheet > thead td { padding-bottom: 12pt }
  .sheet > tfoot td { padding-top: 6pt; color: var(--grey); font-size: 6.5pt }
  .sheet > tbody > tr > td { height: 490pt }
  .first { position: relative; height: 0 }
  .first .band { position: absolute; inset: -58pt 0 auto }
  .band { height: 46pt; padding: 0 12pt; font-size: 9pt }
  .band b { font-size: 14pt }
  .band .right { font-size: 11pt; font-weight: 700 }
  .band .right b { font-size: 18pt; line-height: 1.1 }
  .facts { display: grid; grid-template-columns: repeat(3, 1fr); gap: 6pt 12pt; margin-bottom: 12pt }
  .facts .label, .sign .label { font-size: 7pt }
  .facts b { display: block; font-size: 10pt; overflow-wrap: anywhere }
  .shared { margin-bottom: 10pt; color: var(--orange); font-size: 7.5pt }
  h2 { margin-bottom: 4pt; padding-bottom: 2pt; border-width: 0 0 1.5pt; font-size: 10pt; break-after: avoid }
  .list { margin-bottom: 12pt }
  .list th { padding: 0 6pt 2pt 0; border-bottom: .6pt solid var(--line); font-size: 7pt; font-weight: 700 }
  .list td { padding: 2pt 6pt 2pt 0 }
  .list td:first-child { font-weight: 700 }
  .list tbody tr { break-inside: avoid }
  .list tbody tr:nth-child(even) td { background: var(--pale) }
  .list i { display: block; height: 10pt; border: .6pt solid var(--line); background: #fff }
  .empty { margin-bottom: 12pt; color: var(--grey); font-size: 8pt }
  .sign { break-inside: avoid }
  .sign > div { display: grid; grid-template-columns: repeat(4, 1fr); gap: 12pt }
  .sign > div > div { display: grid; grid-template-columns: 2fr 1fr; gap: 16pt 6pt; font-size: 8pt }
  .sign b { grid-column: 1 / -1 }
  .sign span { padding-top: 1pt; border-top: .6pt solid var(--ink); font-size: 6pt }
`)
