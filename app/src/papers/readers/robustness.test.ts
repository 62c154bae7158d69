// No reader may crash, hang or answer with a wrong type, whatever it is handed. Each one in the table below
// gets every fixture cut at every line, shuffled words, odd values, endless lines and 1,000 pages.
// A new reader needs one line in the table, a new paper a text in fixtures/KIND/, its pages parted by form feeds.
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseSpec } from '../../features/specs/common/parse-spec.ts'
import { parseCert } from './certificate/person-certificate.ts'
import { parseContinuityText } from './continuity/lines.ts'
import { continuityTables } from './continuity/tables.ts'
import { parseLetter } from './correspondence/letter.ts'
import { parseNCR } from './correspondence/ncr.ts'
import { toISO } from './dates.ts'
import type { ReadDocument } from './document.ts'
import { parsePQR } from './forms/pqr.ts'
import { parseWPQ } from './forms/wpq.ts'
import { parseWPS } from './forms/wps.ts'
import { parseIso } from './isometric/drawing.ts'
import { classify } from './kinds/document-kind.ts'
import { tables } from './layout-tables.ts'
import { readMTR } from './mill-tests/report.ts'
import { readMtrSheet } from './mill-tests/sheets.ts'
import { parseMTR } from './mill-tests/summary.ts'
import { parseNDEReport } from './nde/report.ts'
import { parseNDESheet } from './nde/sheet.ts'
import { expandWide } from './sheets/continuity-columns.ts'
import { table } from './sheets/table.ts'
import { printed } from './testing/printed-page.ts'

const KNOWN_WELDS = ['W-1', 'W-12', 'W-13', '7', '12'].map(weldNo => ({ id: weldNo, weldNo, drawing: 'LOM-ISO-101' }))

const READERS: Record<string, (document: ReadDocument) => unknown> = {
  continuityTables: ({ layout, text }) => continuityTables(layout, text),
  parseContinuityText: ({ text }) => parseContinuityText(text, ['12', 'K207']),
  parseCert: ({ text, file }) => parseCert(text, file),
  parseIso: ({ text }) => parseIso(text),
  parseLetter: ({ text, layout }) => parseLetter(text, { knownWelds: KNOWN_WELDS, layout }),
  parseMTR: ({ text }) => parseMTR(text),
  parseNCR: ({ text }) => parseNCR(text, { knownWelds: KNOWN_WELDS }),
  parsePQR: ({ text }) => parsePQR(text),
  parseSpec: ({ text }) => parseSpec(text),
  parseWPQ: ({ text }) => parseWPQ(text),
  parseWPS: ({ text }) => parseWPS(text),
  readMTR,
  readMtrSheet: ({ sheets }) => readMtrSheet(sheets?.[0]?.aoa ?? sheets?.[0]?.rows),
  toISO: ({ text }) => toISO(text),
  sheetTables: ({ sheets }) => (sheets ?? []).map(({ aoa }) => table(aoa ?? [], ['Weld No', 'Date'])),
  continuitySheets: ({ sheets }) =>
    (sheets ?? []).map(({ rows }) => expandWide(rows ?? [], Object.keys(rows?.[0] ?? {}), row => row, { year: 2026 })),
  tables: ({ layout }) => tables(layout),
  classify: ({ text, file, layout }) => classify(text, file, null, layout),
  'classify sheets': ({ sheets }) => classify('', '', sheets),
  parseNDEReport: ({ text, layout }) => parseNDEReport(text, KNOWN_WELDS, layout),
  parseNDESheet: ({ sheets }) => parseNDESheet(sheets?.[0]?.rows, KNOWN_WELDS),
}

const folder = join(import.meta.dirname, 'fixtures')
const fixtures = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  .filter(name => name.endsWith('.txt'))
  .sort()
  .map(name => readFileSync(join(folder, name), 'utf8'))

/** Whatever stands before a colon, or alone in a cell of words. */
const LABELS = [
  ...new Set(
    fixtures.flatMap(
      text => text.match(/(?<=^|\s{2})[A-Za-z][A-Za-z.'/&#-]*(?: [A-Za-z.'/&#-]+){0,3}(?=:|\s{2}|$)/gm) ?? [],
    ),
  ),
]

for (const [name, read] of Object.entries(READERS)) {
  const blank = read(documentOf(''))

  const tryOn = (document: ReadDocument) => {
    const answer = read(document)
    const wrong = wrongValues(answer, 'answer') || differentKind(answer, blank)
    assert.equal(wrong, '', `${name}, given:\n${String(document.text).slice(-2000)}`)
  }

  test(`${name}: every fixture, cut at every line`, () => {
    for (const text of fixtures) {
      for (let end = text.length; end > 0; end = text.lastIndexOf('\n', end - 1)) tryOn(documentOf(text.slice(0, end)))
    }
  })

  test(`${name}: shuffled words and odd values`, () => {
    const random = seededRandom(20260408)
    const words = [...fixtures.join(' ').split(/(\s+)/), '\u0000', '🧲', '\ud800', '((', '\\', '$&', '__proto__', 'NaN']
    for (let round = 0; round < 300; round++) {
      const text = Array.from({ length: 200 }, () => words[Math.floor(random() * words.length)]).join('')
      tryOn(documentOf(text))
    }
    const missing = { text: null, layout: null, sheets: null }
    for (const odd of [{}, missing, { text: 42 }, { layout: [] }, { layout: [{ page: 1 }] }, { sheets: [{}] }]) {
      tryOn({ file: 'odd.pdf', ...odd } as ReadDocument)
    }
  })

  test(`${name}: time grows in step with the text`, () => {
    const pages = fixtures.flatMap(text => text.split('\f'))
    const book = (length: number) => Array.from({ length }, (_, page) => pages[page % pages.length]).join('\n\f\n')
    growsInStep(book, 125, 'pages')
    growsInStep(log, 375, 'rows of one log')
    for (const piece of ENDLESS) growsInStep(length => piece.repeat(length), 2500, JSON.stringify(piece))
  })

  test(`${name}: endless text behind labels`, () => {
    for (const piece of [' ', '1', '-', ',', '1 ', '\n']) {
      const page = (length: number) => LABELS.map(label => `${label}${piece.repeat(length)} A  Accept  2#`).join('\n')
      growsInStep(page, 250, `${JSON.stringify(piece)} behind each label`)
    }
  })

  // Eight times the text may take 8 times as long, with slack for a machine whose memory others use too; a quadratic
  // rule takes 64 times.
  function growsInStep(make: (length: number) => string, length: number, what: string) {
    const [small, large] = [documentOf(make(length)), documentOf(make(8 * length))]
    const times: string[] = []
    for (let attempt = 0; attempt < 3; attempt++) {
      const before = Math.max(
        cpuTime(() => read(small)),
        10,
      )
      const after = cpuTime(() => read(large))
      if (after < 40 * before) return
      times.push(`${before.toFixed()} and ${after.toFixed()} ms`)
    }
    assert.fail(`${name} on ${length} and ${8 * length} ${what}: ${times.join(', ')}`)
  }
}

const log = (length: number) =>
  `Weld No   Drawing   Result\n${Array.from({ length }, (_, at) => `W-${at}   LOM-ISO-101   Accept`).join('\n')}`

/** Pieces that a careless pattern goes through again and again when they fill one endless line. */
const ENDLESS = [
  ' ',
  'A',
  '1',
  '-',
  '. ',
  'A ',
  '1 ',
  '1/',
  'Ab ',
  'W-1 ',
  'No. ',
  '1, ',
  'Date ',
  'Report: ',
  'JAN ',
  '"\t',
  'Heat: ',
  'A106 GR ',
  ' \n',
  'ultraschall',
]

/** The same text in every shape that a reader may ask for. */
function documentOf(text: string): ReadDocument {
  const aoa = text.split('\n').map(line => line.trim().split(/ {2,}|\t/))
  const [header = [], ...body] = aoa
  const rows = body
    .slice(0, 1000)
    .map(row => Object.fromEntries(header.slice(0, 50).map((key, i) => [key, row[i] ?? ''])))
  return { file: 'scan.pdf', text, layout: printed(text), sheets: [{ name: 'Sheet1', aoa, rows }] }
}

/** The path of the first value that a caller could trip over: nothing, or no number. Empty when there is none. */
function wrongValues(value: unknown, path: string): string {
  if (value === null || value === undefined || Number.isNaN(value)) return `${path} is ${value}`
  if (typeof value !== 'object') return ''
  for (const [key, part] of Object.entries(value)) {
    const wrong = wrongValues(part, `${path}.${key}`)
    if (wrong) return wrong
  }
  return ''
}

/** Every field that the answer to a blank document has is there, and of the same type. */
function differentKind(answer: unknown, blank: unknown): string {
  if (kindOf(answer) !== kindOf(blank)) return `${kindOf(answer)} in place of ${kindOf(blank)}`
  if (kindOf(blank) !== 'object') return ''
  const fields = answer as Record<string, unknown>
  const different = Object.entries(blank as object).find(([key, value]) => kindOf(fields[key]) !== kindOf(value))
  return different ? `${different[0]} is ${kindOf(fields[different[0]])} in place of ${kindOf(different[1])}` : ''
}

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)

function cpuTime(work: () => unknown): number {
  const before = process.cpuUsage()
  work()
  const { user, system } = process.cpuUsage(before)
  return (user + system) / 1000
}

/** Mulberry32: the same sequence in every run. */
function seededRandom(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let t = Math.imul(state ^ (state >>> 15), 1 | state)
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296
  }
}
