// The mechanical tests of a procedure qualification: tension, bends and the verdict.
import { resultInWords } from '../nde/results.ts'
import { failureIn } from './failed-test.ts'
import { cols } from './lines.ts'
import { ticked } from './tick-boxes.ts'

/** Numbers as text, to three places; empty when not read. */
export interface TensionTestRead {
  /** Inches, as the thickness. */
  width: string
  thk: string
  /** Square inches. */
  area: string
  /** Pounds force. */
  load: string
  /** ksi. */
  uts: string
  breakIn: 'Weld' | 'HAZ' | 'Base metal' | ''
}

export interface BendTestRead {
  type: 'Face' | 'Root' | 'Side'
  result: 'Accept' | 'Reject' | ''
  remarks: string
}

const MOST_SPECIMENS = 8

const LINES_OF_HEADING = 4
const SECTION = /width|dimension|\bsize\b/i
const STRENGTH = /load|\bforce|\bUTL\b|stress|\buts\b|tensile\s*strength|\bRm\b/i

export function tensionTests(lines: string[]): TensionTestRead[] {
  const rows = lines.map(line => specimen(cols(line)))
  for (const [at, line] of lines.entries()) {
    const below = rows.slice(at, at + LINES_OF_HEADING + 1).findIndex(row => row.numbers.length >= 3)
    if (!SECTION.test(line) || below < 1) continue
    // Narrow forms print a heading on several lines, the units on the last.
    const heading = lines.slice(at, at + below).join('   ')
    if (!STRENGTH.test(heading)) continue
    const specimens = rows.slice(at + below, at + below + MOST_SPECIMENS)
    const end = specimens.findIndex(({ numbers }) => numbers.length < 3)
    return specimens.slice(0, end < 0 ? undefined : end).map(specimenReader(heading))
  }
  return strengthsAlone(lines)
}

/** "Transverse tensile   T1   742 N/mm²" over "T2   748 N/mm²": some laboratories' summaries give no more. */
function strengthsAlone(lines: string[]): TensionTestRead[] {
  const at = lines.findIndex(
    line => /\btens(?:ile|ion)\b/i.test(line) && specimenIn(line) && STATED_STRENGTH.test(line),
  )
  if (at < 0) return []
  return [lines[at]!, ...ofSameSpecimens(lines, at)].flatMap(line => {
    const [, strength = '', unit = ''] = STATED_STRENGTH.exec(line) ?? []
    const uts = rounded(inKsi(measured(strength), unit))
    return uts ? { width: '', thk: '', area: '', load: '', uts, breakIn: breakIn(line) } : []
  })
}

const STATED_STRENGTH = /(?<![\d.,])(\d[\d.,]*) ?(MPa|N\/mm[2²]?|[kp]si)/

/** "SB1", "TT-2" */
const SPECIMEN = /^([A-Z]{1,3})[ -]?\d{1,2}$/
const specimenIn = (line: string): string =>
  cols(line)
    .map(cell => SPECIMEN.exec(cell)?.[1])
    .find(Boolean) ?? ''

/** The name of a test may stand beside its first specimen alone, in a cell that reaches over all of them. */
function ofSameSpecimens(lines: string[], at: number): string[] {
  const kind = specimenIn(lines[at] ?? '')
  const below = lines.slice(at + 1, at + MOST_SPECIMENS)
  const end = below.findIndex(line => SPECIMEN.exec(cols(line)[0] ?? '')?.[1] !== kind)
  return kind ? below.slice(0, end < 0 ? undefined : end) : []
}

interface Specimen {
  numbers: number[]
  breakIn: TensionTestRead['breakIn']
}

/** Its numbers without its mark, which may be one too; "20.0 x 10.0" is width and thickness. */
function specimen([mark = '', ...cells]: string[]): Specimen {
  const isPair = (cell: string) => /^[\d.,]+ ?[x×*] ?[\d.,]+$/i.test(cell)
  const measures = (isPair(mark) || /^0?[.,]\d/.test(mark) ? [mark, ...cells] : cells).flatMap(cell =>
    isPair(cell) ? cell.split(/ ?[x×*] ?/i) : cell,
  )
  return {
    numbers: measures.map(measured).filter(number => !Number.isNaN(number)),
    // Behind it may stand a result.
    breakIn: cells.map(breakIn).findLast(Boolean) ?? '',
  }
}

/** Every laboratory gives width, thickness, area, load and strength in this order; some leave out the area. */
function specimenReader(heading: string): (specimen: Specimen) => TensionTestRead {
  const millimetres = /(?<!N\/)\bmm/.test(heading) ? 25.4 : 1
  const pounds = /\bkN\b/.test(heading) ? 224.809 : /\bN\b(?!\/)/.test(heading) ? 0.224809 : 1
  const hasArea = /\barea\b|\bC\.?S\.?A\b/i.test(heading)
  const hasLoad = /load|\bforce|\bUTL\b/i.test(heading)
  const isThicknessFirst = /thick.*width/is.test(heading)
  return ({ numbers: [first = Number.NaN, second = Number.NaN, ...others], breakIn }) => {
    const [width, thk] = isThicknessFirst ? [second, first] : [first, second]
    const area = hasArea ? others.shift()! : Number.NaN
    // A blank cell moves the ones behind it to the left; the area gives that away.
    const isMoved = Math.abs(width * thk - area) > 0.1 * area
    const load = hasLoad ? others.shift()! : Number.NaN
    const uts = others.shift()!
    return {
      width: rounded(width / millimetres),
      thk: rounded(thk / millimetres),
      area: isMoved ? '' : rounded(area / millimetres ** 2),
      load: isMoved ? '' : rounded(load * pounds),
      uts: isMoved ? '' : rounded(inKsi(uts, heading)),
      breakIn,
    }
  }
}

/** A comma parts thousands, "27,300", unless it can only be a decimal one, "0,375" or "19,05". */
function measured(cell: string): number {
  const number = cell.replace(/ ?(?:["”″]|in\.?)$/, '')
  if (!/^[.,]?\d[\d.,]*$/.test(number)) return Number.NaN
  return Number(/^0?,|,\d{1,2}$/.test(number) ? number.replace(',', '.') : number.replaceAll(',', ''))
}

const KSI_IN = { MPa: 0.145038, psi: 0.001, ksi: 1 }

/** The load in the place of the strength is none of any metal. */
const possible = (ksi: number): number => (ksi < 400 ? ksi : Number.NaN)

/** Forms print "(psi or MPa)", or no unit; then the size of the number tells, as metals lie between 20 and 200 ksi. */
function inKsi(strength: number, units: string): number {
  const named = [/MPa|N\/mm/.test(units) && 'MPa', /psi/i.test(units) && 'psi', /ksi/i.test(units) && 'ksi'] as const
  const [unit, other] = named.filter(name => name !== false)
  if (unit && !other) return possible(strength * KSI_IN[unit])
  if (strength >= 10_000) return strength * KSI_IN.psi
  if (strength >= 250) return strength * KSI_IN.MPa
  return strength < 120 ? strength : Number.NaN
}

const rounded = (value: number): string => (Number.isFinite(value) ? String(Math.round(value * 1000) / 1000) : '')

function breakIn(text: string): TensionTestRead['breakIn'] {
  if (/weld/i.test(text) && !/base/i.test(text)) return 'Weld'
  if (/haz|heat.affected/i.test(text)) return 'HAZ'
  return /base|parent/i.test(text) ? 'Base metal' : ''
}

/** In a table of bends the type stands alone in its cell or with a figure or number: "Face QW-462.3(a)", "Side 2". */
const BEND =
  /\b(face|root|side)(?:\s*bend|(?=(?: \S{1,16})?(?:\s{3}\d+ ?°)?\s{3}(?:acc|pass|sat|ok|rej|fail|unsat|unacc|not?\b)))/gi
const TYPES = { face: 'Face', root: 'Root', side: 'Side' } as const

export const bendTests = (lines: string[]): BendTestRead[] =>
  lines.flatMap((line, at) => {
    const tests = bendsOn(line)
    const last = tests.at(-1)
    // "Side bend   Result" over "SB1   Pass"
    const specimens =
      last && /\bresults?(?: {3}(?:remarks?|comments?))?$/i.test(line) ? ofSameSpecimens(lines, at + 1) : []
    if (specimens.length > 0)
      return [lines[at + 1]!, ...specimens].map(row => ({ type: last!.type, result: verdict(row), remarks: '' }))
    // "Face bend   Root bend" over "Pass   Fail"
    const below = cols(lines[at + 1] ?? '').map(verdict)
    if (tests.length > 1 && below.length === tests.length && below.every(Boolean) && !tests.some(test => test.result))
      return tests.map((test, place) => ({ ...test, result: below[place]! }))
    // Some PDFs put the result on the next line.
    if (last && !last.result) last.result = verdict(/^(?:not\s+)?\w+/i.exec(lines[at + 1] ?? '')?.[0] ?? '')
    if (!last || tests.length > 1) return tests
    const more = ofSameSpecimens(lines, at)
    const isNamed = more.some(line => bendsOn(line).length > 0)
    return [last, ...(isNamed ? [] : more.map(line => ({ type: last.type, result: verdict(line), remarks: '' })))]
  })

function bendsOn(line: string): BendTestRead[] {
  const hasNoResult =
    /^type\s+and\s+figure/i.test(line) || (/QW-462$/i.test(line) && !/acc|pass|rej|fail|sat/i.test(line))
  const bends = hasNoResult ? [] : [...line.matchAll(BEND)]
  const parts = bends.map((found, at) => line.slice(found.index, bends[at + 1]?.index))
  return bends.map((found, at) => {
    const type = TYPES[found[1]!.toLowerCase() as keyof typeof TYPES]
    const sharesNext = /bends?\s*(?:and|&|,|\/)\s*$/i.test(parts[at]!)
    const result = verdict(parts.slice(at, sharesNext ? at + 2 : at + 1).join(''))
    return { type, result, remarks: sharesNext ? '' : behindResult(cols(parts[at]!)) }
  })
}

const behindResult = (cells: string[]): string => cells.slice(cells.findIndex(verdict) + 1 || cells.length).join(', ')

function verdict(text: string): BendTestRead['result'] {
  // "No open defects"
  const result = resultInWords(ticked(text).replace(/\bno open\b/gi, 'accept'))
  return result === 'Repaired - Accept' ? 'Accept' : result
}

/** "Result   Pass No." is a table's heading. */
const STATED = /\bresults?\s*[:-]?\s*(?!pass\s*(?:no|\d|process))(\S.*)/i

const OTHER_EXAMINATION = /^(?:radiogra|x-?ray|[rvu]t\b|visual|ultrasonic|macro|fracture)/i

/**
 * A rejected bend or radiograph decides; without one, all bends must be accepted or the form must say that the result is.
 */
export function overallResult(lines: string[], bends: BendTestRead[]): 'Accepted' | 'Rejected' | '' {
  const stated = lines.map(line => verdict(STATED.exec(line)?.[1] ?? ''))
  const failed = failureIn(lines.filter(line => OTHER_EXAMINATION.test(line)))
  if (bends.some(bend => bend.result === 'Reject') || stated.includes('Reject') || failed) return 'Rejected'
  const allAccept = bends.length > 0 && bends.every(bend => bend.result === 'Accept')
  return allAccept || stated.includes('Accept') ? 'Accepted' : ''
}
