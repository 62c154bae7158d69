// How well the joints of isometric drawings are found, on a folder of sheets whose joints are known:
//   npm run score-isometrics -- FOLDER [FOLDER FOR PICTURES]
// Beside each NAME.pdf lies a NAME.json with its `joints` in their order: x, y (points from the top left), kind, size.
// It may have the rows of its tables too: `material` with mark, size and qty, `cuts` with piece, size and length.
// Pictures show the sheets with faults: red what was missed, orange what is no joint, blue what was misread.
// The last lines tell how its tables were read, and how the weld maps of these sheets would come out.
import { mkdirSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { useBrowser } from '../app/src/base/desktop/testing/shared-browser.ts'
import { type MapFaults, mapFaults } from '../app/src/features/weld-maps/testing/map-faults.ts'
import { analyse } from '../app/src/papers/isometrics/common/analyse.ts'
import { readBom, readCuts } from '../app/src/papers/isometrics/common/bill-of-materials.ts'
import type { DetectedJoint } from '../app/src/papers/isometrics/common/records.ts'
import { uprightView } from '../app/src/papers/isometrics/common/usual-view.ts'
import { readPdf } from '../app/src/papers/isometrics/host/read-pages.ts'
import { drawMarks, drawPage, type Mark, picture, preparePage } from './drawn-pages.ts'

interface Known {
  x: number
  y: number
  kind: string
  size: number
}

interface KnownSheet {
  joints: Known[]
  material?: Record<string, unknown>[]
  cuts?: Record<string, unknown>[]
}

interface Score {
  known: number
  missed: number
  false: number
  kind: number
  size: number
  order: number
}

/** Points between a joint and what is taken for it. */
const NEAR = 5

const [folder, pictures] = process.argv.slice(2)
if (!folder) {
  console.error('npm run score-isometrics -- FOLDER [FOLDER FOR PICTURES]')
  process.exit(2)
}

const total: Score = { known: 0, missed: 0, false: 0, kind: 0, size: 0, order: 0 }
const maps: MapFaults = { untagged: 0, covering: 0, crossing: 0 }
const tables = { 'Bills of materials': [0, 0, 0], 'Cut lists': [0, 0, 0] }
const faulty: { name: string; marks: Mark[] }[] = []
for (const file of readdirSync(folder).filter(name => name.endsWith('.pdf'))) {
  const name = file.slice(0, -4)
  const [page] = await readPdf(readFileSync(join(folder, file)))
  const facts = JSON.parse(readFileSync(join(folder, `${name}.json`), 'utf8')) as KnownSheet
  const { joints: known, material = [], cuts = [] } = facts
  const { runs } = uprightView(page!).page
  countRows(tables['Bills of materials'], material, readBom(runs).items, ['mark', 'size', 'qty'])
  countRows(tables['Cut lists'], cuts, readCuts(runs), ['piece', 'size', 'length'])
  const { joints } = analyse(page!)
  const { score, marks } = compare(known, joints)
  const faults = mapFaults(page!, joints)
  for (const key of Object.keys(maps) as (keyof MapFaults)[]) maps[key] += faults[key]
  for (const key of Object.keys(total) as (keyof Score)[]) total[key] += score[key]
  if (marks.length) {
    faulty.push({ name, marks })
    print(name, score)
  }
}
print('ALL', total)
console.log(
  `Weld maps: ${Object.entries(maps)
    .map(([fault, count]) => `${count} ${fault}`)
    .join(', ')}`,
)
for (const [name, [all, right, invented]] of Object.entries(tables))
  console.log(`${name}: ${right} of ${all} rows right, ${invented} invented`)
if (pictures) await drawFaults(pictures)

function countRows(counts: number[], known: object[], found: object[], names: string[]): void {
  // A piece may be marked <1> or P1 on the drawing.
  const textOf = (row: object) =>
    names
      .map(name => String((row as Record<string, unknown>)[name] ?? ''))
      .join('|')
      .replace(/^[<P]+(?=\d)|>/g, '')
  const left = found.map(textOf)
  const right = known.map(row => left.indexOf(textOf(row))).filter(at => at >= 0)
  counts[0]! += known.length
  counts[1]! += right.length
  counts[2]! += Math.max(0, found.length - known.length)
}

function compare(known: Known[], found: DetectedJoint[]): { score: Score; marks: Mark[] } {
  const marks: Mark[] = []
  const left = new Set(found)
  const pairs = known.flatMap((joint, order) => {
    const { x, y, kind, size } = joint
    const apart = ({ at, pt }: DetectedJoint) => Math.hypot((at ?? pt)[0] - x, (at ?? pt)[1] - y)
    const nearest = [...left].sort((a, b) => apart(a) - apart(b))[0]
    if (!nearest || apart(nearest) > NEAR) {
      marks.push({ x, y, color: 'red', text: `${order + 1} ${kind} ${size}"` })
      return []
    }
    left.delete(nearest)
    return [{ joint, nearest }]
  })
  for (const { pt, source } of left) marks.push({ x: pt[0], y: pt[1], color: 'darkorange', text: source })
  const inOrder = longestRise(pairs.map(({ nearest }) => found.indexOf(nearest)))
  const wrong = { kind: 0, size: 0 }
  pairs.forEach(({ joint, nearest }, at) => {
    const faults: string[] = []
    if (nearest.kind !== joint.kind) faults.push(`${nearest.kind}, not ${joint.kind}`)
    if (nearest.size !== joint.size) faults.push(`${nearest.size}", not ${joint.size}"`)
    if (!inOrder.has(at)) faults.push(`${found.indexOf(nearest) + 1}, not ${known.indexOf(joint) + 1}`)
    if (nearest.kind !== joint.kind) wrong.kind++
    if (nearest.size !== joint.size) wrong.size++
    if (faults.length) marks.push({ x: joint.x, y: joint.y, color: 'blue', text: faults.join('; ') })
  })
  const counts = { known: known.length, missed: known.length - pairs.length, false: left.size }
  return { score: { ...counts, ...wrong, order: pairs.length - inOrder.size }, marks }
}

/** Positions of the longest part whose values rise: what is out of order is the rest. */
function longestRise(values: number[]): Set<number> {
  const best: number[][] = []
  values.forEach((value, at) => {
    const before = best.filter(rise => values[rise.at(-1)!]! < value)
    const longest = before.reduce((a, b) => (b.length > a.length ? b : a), [] as number[])
    best.push([...longest, at])
  })
  return new Set(best.reduce((a, b) => (b.length > a.length ? b : a), []))
}

function print(name: string, { known, missed, false: wrong, ...faults }: Score): void {
  const found = known - missed
  const share = (right: number, all: number) => `${((100 * right) / (all || 1)).toFixed(1)} %`
  const rest = Object.entries(faults).map(([what, count]) => `${what} ${share(found - count, found)}`)
  const joints = `${found} of ${known} joints (${share(found, known)}), ${wrong} false (${share(found, found + wrong)} right)`
  console.log(`${name}: ${joints}, ${rest.join(', ')}`)
}

async function drawFaults(into: string): Promise<void> {
  mkdirSync(into, { recursive: true })
  const { browser, leave } = await useBrowser()
  const page = await browser.newPage()
  await preparePage(page)
  for (const { name, marks } of faulty) {
    await drawPage(page, readFileSync(join(folder!, `${name}.pdf`)), 1, 1.5)
    await drawMarks(page, marks, 1.5)
    await picture(page, join(into, `${name}.png`))
  }
  await leave()
}
