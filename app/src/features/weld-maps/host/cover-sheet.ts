// The first page of a weld map package: what it is, what it holds, how to read it, and who signed it.
// It is laid out 1224 units wide and drawn as large as the isometrics.
import { readFile } from 'node:fs/promises'
import { PDFDocument } from '@cantoo/pdf-lib'
import type { CoverInfo } from '../common/package-texts.ts'
import { GREY, INK, LINE, ORANGE, PALE, PrintedPage, standardFonts, WHITE } from './printed-page.ts'

const W = 1224
const CREATOR = 'Tolvex Weld Map'
const ICON = new URL('../../../base/page/icon.svg', import.meta.url)

export async function coverSheet(
  info: CoverInfo,
  { width, height } = { width: 2448, height: 1584 },
): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  document.setTitle(info.title || 'Weld Map Package')
  document.setAuthor(info.brand || 'Tolvex')
  document.setCreator(CREATOR)
  const scale = width / W
  const top = height / scale
  const sheet = new PrintedPage(document.addPage([width, height]), await standardFonts(document), scale)

  sheet.box(24, 24, W - 48, top - 48, { border: INK, line: 1.5 })
  heading(sheet, top, info)
  await drawLogo(document, sheet, info.logoPath, 48 * scale, (top - 138) * scale, 102 * scale)
  facts(sheet, top - 190, info.project)
  summary(sheet, top - 190, info.tiles)
  drawingIndex(sheet, 376, info.index)
  section(sheet, 'HOW TO READ THE WELD MAPS', 48, 600, 200)
  info.howTo.forEach((line, at) => {
    sheet.text(line, 48, 174 - at * 18, { size: 11, bold: at === 0 })
  })
  signOff(sheet, 200, info.signOff)
  sheet.text(info.footer[0], 40, 34, { size: 9, color: GREY })
  sheet.text(info.footer[1], W - 40, 34, { size: 9, color: GREY, right: true })
  return document.save()
}

function section(sheet: PrintedPage, title: string, x: number, end: number, y: number): void {
  sheet.text(title, x, y, { size: 14, bold: true })
  sheet.rule(x, end, y - 6, 2, ORANGE)
}

function heading(sheet: PrintedPage, top: number, { brand, subtitle, packageNo, rev, status }: CoverInfo): void {
  sheet.box(24, top - 150, W - 48, 126, { fill: INK })
  sheet.text(brand || 'Tolvex', 170, top - 82, { size: 40, bold: true, color: WHITE })
  sheet.text('QUALITY MANAGEMENT  |  WELD MAPPING  |  WELD LOGS', 172, top - 106, { size: 15, color: ORANGE })
  const right = W - 48
  sheet.text('WELD MAP & WELD LOG PACKAGE', right, top - 76, { size: 22, bold: true, color: WHITE, right: true })
  sheet.text(subtitle, right, top - 98, { size: 13, color: WHITE, right: true })
  const issue = `Package ${packageNo}   Rev ${rev}   ${status}`
  sheet.text(issue, right, top - 118, { size: 13, color: ORANGE, right: true })
}

/** The company's own, or that of the app. A picture that cannot be read is left out. */
async function drawLogo(
  document: PDFDocument,
  { page }: PrintedPage,
  file: string | undefined,
  x: number,
  y: number,
  size: number,
): Promise<void> {
  const place = { x, y, width: size, height: size }
  try {
    if (file) page.drawImage(await document.embedPng(await readFile(file)), place)
    // Its place is its upper corner.
    else page.drawSvg(await readFile(ICON, 'utf8'), { ...place, y: y + size })
  } catch {}
}

function facts(sheet: PrintedPage, y: number, pairs: CoverInfo['project']): void {
  section(sheet, 'PROJECT', 48, 560, y)
  pairs.slice(0, 8).forEach(([name, value], at) => {
    sheet.text(name.toUpperCase(), 48, y - 30 - at * 22, { size: 10, color: GREY })
    sheet.text(value, 158, y - 30 - at * 22, { size: 13, bold: true })
  })
}

function summary(sheet: PrintedPage, y: number, tiles: CoverInfo['tiles']): void {
  section(sheet, 'SUMMARY', 620, W - 48, y)
  const width = (W - 698) / 4
  tiles.slice(0, 8).forEach(({ label, value, isWarning }, at) => {
    const x = 620 + (at % 4) * (width + 10)
    const bottom = y - 92 - Math.floor(at / 4) * 84
    sheet.box(x, bottom, width, 74, { fill: PALE })
    sheet.text(String(value), x + 12, bottom + 30, { size: 30, bold: true, color: isWarning ? ORANGE : INK })
    sheet.text(label.toUpperCase(), x + 12, bottom + 12, { size: 11, color: GREY })
  })
}

/** Heading, where it starts, and how many letters of a cell it shows. */
const INDEX = [
  ['Page', 48, 6],
  ['Isometric', 98, 30],
  ['Rev', 330, 6],
  ['Joints', 380, 7],
  ['Sizes', 440, 12],
  ['Shop / FW / FFW', 530, 16],
  ['Tolvex weld nos.', 660, 18],
  ['Client weld IDs', 800, 34],
  ['Notes', 1010, 26],
] as const
/** More would not end above the next section. */
const MOST_ROWS = 6
const PITCH = 18

function drawingIndex(sheet: PrintedPage, y: number, rows: string[][]): void {
  section(sheet, 'DRAWING INDEX', 48, W - 48, y)
  for (const [name, x] of INDEX) sheet.text(name.toUpperCase(), x, y - 26, { size: 10, bold: true, color: GREY })
  rows.slice(0, MOST_ROWS).forEach((cells, at) => {
    const line = y - 48 - at * PITCH
    if (at % 2) sheet.box(44, line - 5, W - 88, PITCH, { fill: PALE })
    cells.forEach((cell, column) => {
      const [name, x, letters] = INDEX[column]!
      const text = cell.length > letters ? `${cell.slice(0, letters - 1)}…` : cell
      sheet.text(text, x, line, { size: 11, bold: name === 'Isometric' })
    })
  })
  const more = rows.length - MOST_ROWS
  if (more > 0) {
    const where = 'full list in the weld log (Drawing Register tab)'
    sheet.text(`+ ${more} more isometrics — ${where}`, 48, y - 48 - MOST_ROWS * PITCH, { size: 10, color: GREY })
  }
}

function signOff(sheet: PrintedPage, y: number, roles: CoverInfo['signOff']): void {
  section(sheet, 'SIGN-OFF', 640, W - 48, y)
  roles.forEach(([role, name], at) => {
    const line = y - 46 - at * 40
    sheet.text(role.toUpperCase(), 640, line + 12, { size: 10, color: GREY })
    sheet.text(name, 640, line - 2, { size: 11 })
    for (const [label, x, end] of [
      ['SIGNATURE', 800, 1010],
      ['DATE', 1030, W - 48],
    ] as const) {
      sheet.rule(x, end, line, 1, LINE)
      sheet.text(label, x, line - 10, { size: 8, color: GREY })
    }
  })
}
