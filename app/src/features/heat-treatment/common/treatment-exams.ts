// Records of heat treatments, hardness tests and PMI runs, each made for many welds at once.
import { fahrenheit } from '../../../trade/measures.ts'
import { wallOf } from '../../../trade/typed-values.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { type HeatRequirement, hardReading, softReading } from './heat-treatment.ts'

export type HeatMethod = 'PWHT' | 'HT' | 'PMI'

export type HeatExam = Required<Omit<ExamEntry, 'tech' | 'doc' | 'docName'>>

/**
 * Puts a record among the weld's exams. It completes the entry of the same number, or one that was only begun:
 * unnumbered and without a result. What else stands there is another examination, and stays.
 */
export function recordExam(weld: WeldRecord, exam: HeatExam): void {
  const exams = weld.exams ?? []
  const ofMethod = exams.filter(({ method }) => method === exam.method)
  const same =
    ofMethod.find(({ report }) => exam.report && report === exam.report) ??
    ofMethod.find(({ report, result }) => !report && !result)
  weld.exams = same ? exams.map(one => (one === same ? { ...one, ...exam } : one)) : [...exams, exam]
}

/** What speaks against readings, whatever result was chosen: "248 HB is over the 241 HB limit"; `short` beside them. */
export function hardnessFault(
  weld: Partial<WeldRecord>,
  req: HeatRequirement,
): { text: string; short: string } | undefined {
  const [hard, soft] = [hardReading(weld, req), softReading(weld, req)].map(threeDigits)
  const { min, scale } = req.ht ?? {}
  if (hard)
    return { text: `${hard} ${scale} is over the ${limitText(req)} limit`, short: `${hard} over ${limitText(req)}` }
  return soft
    ? { text: `${soft} ${scale} is under the ${min} ${scale} minimum`, short: `${soft} under ${min} ${scale}` }
    : undefined
}

export const missesHardness = (exam: ExamEntry, req: HeatRequirement): boolean =>
  hardnessFault({ exams: [exam] }, req) !== undefined

/** "241 HB" */
export const limitText = ({ ht }: HeatRequirement): string => `${ht?.max ?? '?'} ${ht?.scale}`

/** 22.4 HRC is over a limit of 22, and has to read so; 252.6 HB is a converted value, and no better than 253. */
export const threeDigits = (hardness: number): number => Number(hardness.toPrecision(3))

const RANGE = /(\d{3,4})\s*(?:[–-]|to)\s*(\d{3,4})\s*°?\s*([CF])/gi

/** Of a soak temperature that a chart shows, when a rule gives its range. Without a unit it has the one in which it fits. */
export function soakProblem(typed: string, requirements: readonly HeatRequirement[]): string | undefined {
  const unit = /\d\s*°?\s*([CF])\b/i.exec(typed)?.[1]?.toUpperCase()
  const soaks = (unit ? [typed] : [`${typed} F`, `${typed} C`]).flatMap(soak => fahrenheit(soak) ?? [])
  for (const { pwht } of requirements) {
    const ranges = [...(pwht?.temp ?? '').matchAll(RANGE)]
    // The limits are rounded in each unit.
    const range = ranges.find(([, , , ofRule]) => ofRule?.toUpperCase() === unit) ?? ranges[0]
    if (!range) continue
    const [words, least, most, ofRule] = range
    const isOutside = (soak: number) =>
      soak < fahrenheit(`${least} ${ofRule}`)! || soak > fahrenheit(`${most} ${ofRule}`)!
    // "See chart" is none.
    if (soaks.length > 0 && soaks.every(isOutside))
      return `A soak at ${typed} is outside the ${words} that the rules ask for`
  }
}

/** Of a soak in minutes, where a rule gives its time by the wall: "1 hr/in to 2 in, then 15 min/in; 15 min least". */
export function shortSoak(typed: string, { pwht }: HeatRequirement, thickness: string | undefined): string | undefined {
  const least = leastSoak(pwht?.hold ?? '', wallOf(thickness) ?? 0)
  // "1 hr 10" is left to the reader.
  const soak = /^\s*\d+(?:\.\d+)?\s*(?:min\w*\.?)?\s*$/i.test(typed) ? Number.parseFloat(typed) : Infinity
  return soak < least ? `A soak of ${soak} min is shorter than the ${least} min that the rules ask for` : undefined
}

const TIME = String.raw`(\d+(?:\.\d+)?)\s*(h|min)\w*`
const PER_INCH = new RegExp(String.raw`${TIME}\s*/\s*in\b`, 'gi')
const LEAST = new RegExp(String.raw`${TIME}\s+(?:least|min(?:imum)?)\b`, 'i')

function leastSoak(rule: string, wall: number): number {
  const minutes = (time = '', unit = '') => Number(time) * (/^h/i.test(unit) ? 60 : 1)
  const [first = 0, thicker = first] = Array.from(rule.matchAll(PER_INCH), ([, time, unit]) => minutes(time, unit))
  const limit = Number(/\bto (\d+(?:\.\d+)?) ?in\b/i.exec(rule)?.[1] ?? Infinity)
  const byWall = first * Math.min(wall, limit) + thicker * Math.max(0, wall - limit)
  const [, time, unit] = LEAST.exec(rule) ?? []
  return Math.floor(Math.max(byWall, minutes(time, unit)))
}
