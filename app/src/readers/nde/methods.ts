// Tells by which method an examination was made, from the words that its report uses.
import type { NDE_METHODS } from '../../welding/common/nde-methods.ts'
import { lines } from '../labelled-values.ts'

export type NdeMethod = (typeof NDE_METHODS)[number]

/** In the order in which they are tried: a phased array report speaks of ultrasonics too. */
const METHODS: [NdeMethod, RegExp][] = [
  ['PAUT', /\bpaut\b|phased[\s-]*array/i],
  // CR is computed radiography; with nickel or molybdenum on the line it is chromium.
  ['RT', /\brt\b|radiograph|\bcr\b(?!.{0,40}\b(?:ni|mo)\b)/i],
  ['UT', /\butt?\b|ultrason/i],
  ['MT', /\bmt\b|\bmpi\b|magnetic\s*particle/i],
  ['PT', /\bpt\b|\b[ld]pi\b|penetrant/i],
  ['VT', /\bvt\b|visual\s*(?:examination|inspection)/i],
  ['PMI', /\bpmi\b|positive\s*material/i],
  ['HT', /\bhardness\b|\bbhn\b|\bhb\b/i],
]

const HEADING_LINES = 25

/** The method that the heading of a report names, else the first that stands anywhere in it; empty when none does. */
export const detectMethod = (text: unknown): NdeMethod | '' =>
  methodIn(lines(text).slice(0, HEADING_LINES).join('\n')) || methodIn(String(text ?? ''))

const methodIn = (text: string) => METHODS.find(([, words]) => words.test(text))?.[0] ?? ''
