// The words that tell methods, joints, line classes and services in the clauses on examination.
import type { ExemptJoint } from '../records.ts'

const METHODS = [
  ['RT', /radiograph|radiolog|gamma ?(?:ray|graph)|volumetric|\bx-?ray|\bR[TX]\b|\b(?:is|are|be|%) shot\b(?!.?blast)/i],
  // "RT or US", as Brazilians and Italians write
  ['UT', /ultrason|phased array|volumetric|\b(?:AUT|PAUT|TOFD|UT)\b|\bR[TX](?: or |\s?\/\s?)US\b/i],
  [
    'MT',
    /magnetic|^surface(?: \(?%\)?)?$|surface (?:testing|examination|NDT|NDE)|\bMP?[TI]\b|\bDP ?\/ ?MP\b|\bMP(?= test| check| exam)/i,
  ],
  [
    'PT',
    /penetrant|\bLP(?=:? \d)|(?<=% )LP\b|dye[ -]?check|colou?r (?:check|contrast)|^surface(?: \(?%\)?)?$|surface (?:testing|examination|NDT|NDE)|\b(?:[LD]?P[TI]|DP(?= test| check| exam| ?\/ ?MP))\b/i,
  ],
] as const

/** "RT/UT"; "NDE" when the text asks for an examination without naming its method. */
export function methodsIn(sentence: string): string {
  // "100% in NDT class 3" names no method.
  const text = sentence.replace(BESIDE, '').replace(/\bND[ET](?= (?:class|group|category|code)\b)/gi, '')
  const named = METHODS.filter(([, words]) => words.test(text)).map(([method]) => method)
  return named.join('/') || (/non-?destructive|\bND[ET]\b/i.test(text) ? 'NDE' : '')
}

/**
 * "100% UT in lieu of radiography" and "100% visual, no radiography" ask for no radiograph, and "in addition to
 * radiography" for no more of them; what cannot be radiographed gets none.
 */
const BESIDE =
  /\b(?:(?:in lieu of|instead of|in addition to|no|without) [\w-]+(?: (?:examination|testing))?|cannot be \w+)/gi

/** A girth weld is a butt weld. */
const JOINTS = [
  ['butt', /\b(?:butt|girth|circumferential)/i],
  ['socket', /\bsocket/i],
  ['fillet', /\bfillet/i],
  ['branch', /\bbranch/i],
] as const

export const jointsIn = (text: string): string =>
  JOINTS.filter(([, words]) => words.test(text))
    .map(([joint]) => joint)
    .join(', ')

export const EXEMPT_JOINTS: readonly (readonly [ExemptJoint, RegExp])[] = [
  ['SW', /socket[ -]?welds?/i],
  ['FW', /fillet welds?/i],
  ['BR', /branch(?: connection)? welds?/i],
  ['SEAL', /seal welds?/i],
  ['ATT', /(?:pipe )?(?:support|attachment) welds?|structural attachment/i],
]

/** A line class holds a figure or is up to four capitals: "the line class specification" names none. */
const CLASS = /[A-Z\d][A-Z\d-]*/i.source
const LINE_CLASSES = new RegExp(
  `\\b((?:line|piping|pipe|pipeline) )?(?:class(?:es)?|(?<=pip(?:e|ing) )spec(?:ification)?s?(?=:?\\s\\d?[A-Z]+\\d)):?\\s+(${CLASS}(?:(?:,\\s?|,?\\s(?:and|or|&)\\s)${CLASS}\\b(?!\\s?(?:%|per)))*)`,
  'gi',
)
const isClass = (word: string): boolean => /\d/.test(word) || /^[A-Z]{1,4}$/.test(word)
/** Alone, "class 300" and "class B" are something else. */
const isClassAlone = (word: string): boolean => /^\d?[A-Z]+\d/.test(word)

/** In capitals, in the order of the text. */
export function lineClassesIn(text: string): string[] {
  const found: string[] = []
  for (const [, ofLine, list = ''] of text.matchAll(LINE_CLASSES)) {
    for (const word of list.split(/,\s?|\s(?:and|or|&)\s|\s/)) {
      if (!(ofLine ? isClass : isClassAlone)(word)) break
      found.push(word.toUpperCase())
    }
  }
  return [...new Set(found)]
}

export const serviceIn = (text: string): string =>
  /\b(?:Category [A-Z]|normal fluid service|severe cyclic|high pressure)\b/i.exec(text)?.[0] ?? ''
