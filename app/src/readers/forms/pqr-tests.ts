// The mechanical tests of a procedure qualification: tension, bends and the verdict.
import { isUnit } from '../cell-kinds.ts'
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

export function tensionTests(lines: string[]): TensionTestRead[] {
  const start = lines.findIndex(line => /width/i.test(line) && /load|stress|uts|tensile/i.test(line))
  if (start < 0) return []
  const header = lines[start]!
  // Narrow forms print the units on a line of their own.
  const below = cols(lines[start + 1] ?? '')
  const hasUnitLine = below.length > 0 && below.every(isUnit)
  const first = start + (hasUnitLine ? 2 : 1)
  const specimens = lines.slice(first, first + MOST_SPECIMENS).map(cols)
  const end = specimens.findIndex(cells => cells.filter(cell => /^[\d.,]+$/.test(cell)).length < 3)
  const read = specimenReader(cols(header), hasUnitLine ? `${header} ${below.join(' ')}` : header)
  return specimens.slice(0, end < 0 ? undefined : end).map(read)
}

function specimenReader(header: string[], units: string): (cells: string[]) => TensionTestRead {
  const column = (name: RegExp) => header.findIndex(cell => name.test(cell))
  const at = {
    width: column(/width/i),
    thk: column(/thick/i),
    area: column(/area/i),
    load: column(/load/i),
    uts: column(/stress|uts|tensile\s*strength/i),
  }
  const millimetres = /(?<!N\/)\bmm/.test(units) ? 25.4 : 1
  const pounds = /\bkN\b/.test(units) ? 224.809 : /\bN\b(?!\/)/.test(units) ? 0.224809 : 1
  return cells => {
    const number = (index: number) => measured(cells[index])
    const [width, thk, area] = [number(at.width), number(at.thk), number(at.area)]
    // A blank cell moves the ones behind it to the left; the area gives that away.
    const isMoved = Math.abs(width * thk - area) > 0.1 * area
    return {
      width: rounded(width / millimetres),
      thk: rounded(thk / millimetres),
      area: isMoved ? '' : rounded(area / millimetres ** 2),
      load: isMoved ? '' : rounded(number(at.load) * pounds),
      uts: isMoved ? '' : rounded(inKsi(number(at.uts), units)),
      breakIn: breakIn(cells.slice(1).findLast(cell => /[a-z]{3}/i.test(cell)) ?? ''),
    }
  }
}

/** A comma parts thousands, "27,300", unless it can only be a decimal one, "0,375" or "19,05". */
function measured(cell = ''): number {
  if (!/^[.,]?\d[\d.,]*$/.test(cell)) return Number.NaN
  return Number(/^0?,|,\d{1,2}$/.test(cell) ? cell.replace(',', '.') : cell.replaceAll(',', ''))
}

const KSI_IN = { MPa: 0.145038, psi: 0.001, ksi: 1 }

/** Forms print "(psi or MPa)", or no unit; then the size of the number tells, as metals lie between 20 and 200 ksi. */
function inKsi(strength: number, units: string): number {
  const named = [/MPa|N\/mm/.test(units) && 'MPa', /psi/i.test(units) && 'psi', /ksi/i.test(units) && 'ksi'] as const
  const [unit, other] = named.filter(name => name !== false)
  if (unit && !other) return strength * KSI_IN[unit]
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

const BEND = /\b(face|root|side)\s*bend/gi
const TYPES = { face: 'Face', root: 'Root', side: 'Side' } as const

export const bendTests = (lines: string[]): BendTestRead[] =>
  lines.flatMap((line, at) => {
    const tests = bendsOn(line)
    const last = tests.at(-1)
    // Some PDFs put the result on the next line.
    if (last && !last.result) last.result = verdict(/^(?:not\s+)?\w+/i.exec(lines[at + 1] ?? '')?.[0] ?? '')
    return tests
  })

function bendsOn(line: string): BendTestRead[] {
  const hasNoResult =
    /^type\s+and\s+figure/i.test(line) || (/QW-462$/i.test(line) && !/acc|pass|rej|fail|sat/i.test(line))
  const bends = hasNoResult ? [] : [...line.matchAll(BEND)]
  const parts = bends.map((found, at) => line.slice(found.index, bends[at + 1]?.index))
  return bends.map((found, at) => {
    const type = TYPES[found[1]!.toLowerCase() as keyof typeof TYPES]
    const sharesNext = /bends?\s*(?:and|&|,|\/)\s*$/i.test(parts[at]!)
    return { type, result: verdict(parts.slice(at, sharesNext ? at + 2 : at + 1).join('')), remarks: '' }
  })
}

const REJECT = /\b(?:reject|fail|unsat|unaccept|non?-?\s?accept|not\s+(?:\w+\s+)?(?:accept|satisf|pass))/i
const ACCEPT = /\b(?:accept|pass|satisf)|\bno\s+open/i

function verdict(text: string): BendTestRead['result'] {
  // Both words are printed, and one is struck out by hand.
  const written = ticked(text).replace(/accept\w*\s*\/\s*reject\w*/gi, ' ')
  if (REJECT.test(written)) return 'Reject'
  return ACCEPT.test(written) ? 'Accept' : ''
}

/** "Result   Pass No." is a table's heading. */
const STATED = /\bresults?\s*[:-]?\s*(?!pass\s*(?:no|\d|process))((?:not\s+)?\w+)/i

/** A rejected bend decides; without one, all bends must be accepted or the form must say that the result is. */
export function overallResult(lines: string[], bends: BendTestRead[]): 'Accepted' | 'Rejected' | '' {
  const stated = lines.map(line => verdict(STATED.exec(line)?.[1] ?? ''))
  if (bends.some(bend => bend.result === 'Reject') || stated.includes('Reject')) return 'Rejected'
  const allAccept = bends.length > 0 && bends.every(bend => bend.result === 'Accept')
  return allAccept || stated.includes('Accept') ? 'Accepted' : ''
}
