// How well the results of NDE reports are read, on folders of reports whose results are known:
//   npm run score-reports -- FOLDER … [--all]
// Beside each report, a NAME.pdf, .xlsx or .docx, lies a NAME.json with
//   log: the welds of the project, each with weldNo and drawing, and sheet or spool where its log has them
//   results: those that a person reads off the report, each with weldNo, drawing, method and result; an empty result where
//   the weld is named, and nothing decided
// It prints the reports with faults, or all of them with --all.
import { readdirSync, readFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import { dayOrder } from '../app/src/features/intake/window/day-order.ts'
import { readReport } from '../app/src/features/intake/window/nde-reading.ts'
import { readDocument } from '../app/src/papers/documents/host/read-document.ts'
import { classify } from '../app/src/papers/readers/kinds/document-kind.ts'
import type { KnownWeld } from '../app/src/papers/readers/nde/known-welds.ts'
import { EXAM_METHODS } from '../app/src/trade/nde-methods.ts'

interface Result {
  weldNo: string
  drawing: string
  sheet?: string
  spool?: string
  method?: string
  result: string
}

interface Facts {
  log: Omit<KnownWeld, 'id'>[]
  results: Result[]
}

const COUNTS = {
  results: 'results',
  right: 'right',
  open: 'left open',
  wrong: 'wrong',
  invented: 'invented',
  rejects: 'rejects',
  seen: 'of them seen',
}
type Counts = Record<keyof typeof COUNTS, number>

const ALSO_CALLED: Partial<Record<string, string>> = {
  Hardness: 'HT',
  Ferrite: 'Other',
  TOFD: 'UT',
  AUT: 'UT',
  MPI: 'MT',
  DPI: 'PT',
}

const folders = process.argv.slice(2).filter(word => !word.startsWith('--'))
const showsAll = process.argv.includes('--all')
if (folders.length === 0) {
  console.error('npm run score-reports -- FOLDER … [--all]')
  process.exit(2)
}

const total = noCounts()
for (const folder of folders) {
  const own = noCounts()
  const files = readdirSync(folder).filter(name => /\.(?:pdf|xlsx|docx)$/i.test(name))
  for (const file of files.sort()) {
    const { counts, faults } = await score(join(folder, file))
    for (const key of Object.keys(own) as (keyof Counts)[]) own[key] += counts[key]
    if (showsAll || faults.length > 0) console.log([`${join(folder, file)}: ${told(counts)}`, ...faults].join('\n  '))
  }
  for (const key of Object.keys(own) as (keyof Counts)[]) total[key] += own[key]
  console.log(`${folder}: ${told(own)}`)
}
console.log(`ALL: ${told(total)}`)
process.exit()

async function score(path: string): Promise<{ counts: Counts; faults: string[] }> {
  const { log, results } = JSON.parse(readFileSync(path.slice(0, -extname(path).length) + '.json', 'utf8')) as Facts
  const known = log.map((weld, at) => ({ ...weld, id: String(at) }))
  const content = await readDocument(path)
  const kind = classify(content.text, path, content.sheets, content.layout)
  const { rows } = readReport({ file: path, stored: path, kind, ...content }, { known, ...dayOrder([content]) })
  const counts = noCounts()
  const faults = kind === 'nde' ? [] : [`taken for ${kind || 'no known paper'}`]
  const left = new Set(rows.filter(row => !results.some(wanted => isSame(known[Number(row.weldId)]!, wanted))))
  for (const wanted of inOwnMethods(results)) {
    const { weldNo, result, method } = wanted
    const own = rows.filter(row => isSame(known[Number(row.weldId)]!, wanted))
    const ofMethod = own.filter(row => row.method === method)
    const found = ofMethod.length > 0 || own.some(row => row.method) ? ofMethod : own
    const read = found.length === 1 ? found[0]!.result : found.length === 0 ? 'not found' : worstOf(found)
    const isReject = result === 'Reject'
    counts.results++
    if (isReject) counts.rejects++
    if (isReject && read === 'Reject') counts.seen++
    if (read === result || (result === '' && found.length === 0)) counts.right++
    else {
      counts[read === '' || read === 'not found' ? 'open' : 'wrong']++
      faults.push(`${wanted.drawing} ${weldNo}: ${read || 'open'}, not ${result || 'open'}`)
    }
  }
  for (const { drawing, weldNo, result } of left) {
    if (!result) continue
    counts.invented++
    faults.push(`${drawing} ${weldNo}: ${result}, though not in the report`)
  }
  return { counts, faults }
}

/**
 * TOFD and pulse-echo are both ultrasonic: the worse of them is the weld's. Beside examinations a fit-up or an air test is
 * none.
 */
function inOwnMethods(results: readonly Result[]): Result[] {
  const all = results.map(one => ({ ...one, method: ALSO_CALLED[one.method ?? ''] ?? one.method ?? '' }))
  const examinations = all.filter(({ method }) => EXAM_METHODS.some(name => name === method))
  const named = examinations.length > 0 ? examinations : all
  const same = Map.groupBy(named, ({ result: _, ...examined }) => JSON.stringify(examined))
  return Array.from(same.values(), all => ({ ...all[0]!, result: worstOf(all) }))
}

function worstOf(rows: readonly { result: string }[]): string {
  // Each report of a log has a row of its own, that of the repair is the last one.
  if (rows.at(-1)?.result === 'Repaired - Accept') return 'Repaired - Accept'
  const results = new Set(rows.map(({ result }) => result))
  return ['Reject', '', 'Repaired - Accept', 'Accept'].find(result => results.has(result)) ?? ''
}

function isSame(weld: KnownWeld, wanted: Result): boolean {
  const keys = ['weldNo', 'drawing', 'sheet', 'spool'] as const
  return keys.every(key => wanted[key] === undefined || !weld[key] || weld[key] === wanted[key])
}

function noCounts(): Counts {
  return { results: 0, right: 0, open: 0, wrong: 0, invented: 0, rejects: 0, seen: 0 }
}

function told(counts: Counts): string {
  const share = counts.results > 0 ? ` (${((100 * counts.right) / counts.results).toFixed(1)} %)` : ''
  return (Object.keys(COUNTS) as (keyof Counts)[])
    .map(key => `${counts[key]} ${COUNTS[key]}${key === 'right' ? share : ''}`)
    .join(', ')
}
