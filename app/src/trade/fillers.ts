// The filler metals that the procedure builder knows, by their AWS classification.

export interface Filler {
  /** AWS and ASME specification: SFA-5.1. */
  sfa: string
  cls: string
  /** F-No (ASME IX, QW-432) and A-No (QW-442). */
  f: string
  a: string
  procs: string[]
  /** Filler group of API 1104; empty where it has none. */
  api: string
}

const ROWS: [sfa: string, cls: string, f: string, a: string, procs: string, api: string][] = [
  // SFA, class, F-No, A-No, processes, API 1104 group
  ['5.1', 'E6010', '3', '1', 'SMAW', '1'],
  ['5.1', 'E6011', '3', '1', 'SMAW', '1'],
  ['5.5', 'E7010-P1', '3', '1', 'SMAW', '1'],
  ['5.5', 'E8010-P1', '3', '1', 'SMAW', '2'],
  ['5.1', 'E7016', '4', '1', 'SMAW', '3'],
  ['5.1', 'E7018', '4', '1', 'SMAW', '3'],
  ['5.1', 'E7018-1', '4', '1', 'SMAW', '3'],
  ['5.5', 'E8018-C3', '4', '10', 'SMAW', '3'],
  ['5.5', 'E7018-A1', '4', '2', 'SMAW', '3'],
  ['5.5', 'E8018-B2', '4', '3', 'SMAW', ''],
  ['5.5', 'E9018-B3', '4', '4', 'SMAW', ''],
  ['5.5', 'E9015-B91', '4', '5', 'SMAW', ''],
  ['5.4', 'E308L-16', '5', '8', 'SMAW', ''],
  ['5.4', 'E316L-16', '5', '8', 'SMAW', ''],
  ['5.4', 'E309L-16', '5', '8', 'SMAW', ''],
  ['5.18', 'ER70S-2', '6', '1', 'GTAW, GMAW', ''],
  ['5.18', 'ER70S-6', '6', '1', 'GTAW, GMAW', ''],
  ['5.28', 'ER80S-B2', '6', '3', 'GTAW, GMAW', ''],
  ['5.28', 'ER90S-B3', '6', '4', 'GTAW, GMAW', ''],
  ['5.28', 'ER90S-B9', '6', '5', 'GTAW, GMAW', ''],
  ['5.28', 'ER80S-Ni1', '6', '10', 'GTAW, GMAW', ''],
  ['5.9', 'ER308L', '6', '8', 'GTAW, GMAW', ''],
  ['5.9', 'ER316L', '6', '8', 'GTAW, GMAW', ''],
  ['5.9', 'ER309L', '6', '8', 'GTAW, GMAW', ''],
  ['5.20', 'E71T-1C', '6', '1', 'FCAW', ''],
  ['5.20', 'E70T-1C', '6', '1', 'FCAW', ''],
  ['5.20', 'E71T-8', '6', '1', 'FCAW', ''],
  ['5.29', 'E81T1-Ni1C', '6', '10', 'FCAW', ''],
  ['5.17', 'F7A2-EM12K', '6', '1', 'SAW', ''],
  ['5.17', 'F7A0-EL12', '6', '1', 'SAW', ''],
]

export const FILLERS: Filler[] = ROWS.map(([sfa, cls, f, a, procs, api]) => ({
  sfa,
  cls,
  f,
  a,
  procs: procs.split(', '),
  api,
}))

export const filler = (cls: string | undefined): Filler | undefined =>
  FILLERS.find(known => known.cls.toUpperCase() === cls?.trim().toUpperCase())

/** Specifications that stand beside a class: "SFA-5.1", "AWS A5.18/A5.18M". */
const SPECIFICATION = /\b(?:ASME|AWS|SFA|A)?[\s/-]*(?:SFA|A)[\s-]*5\.\d+M?(?::\d+)?/g

/** Metric classes, "E4918", "ER49S-6", stand for others of the same metal; they are not compared. */
const METRIC = /^E(?:4[389]|5[57]|62|69|76|83)(?:\d\d(?:$|\D)|\dT)|^ER(?:4[89]|5[57]|62|69)S/

const AWS_CLASS = /^E[RC]?\d\d[\w-]|^E[LMHABF]\d|^E[RC]?(?:NI(?!SO)|CU|TI|MG|ZR)|^F\d+[APT]/

/**
 * The AWS classes that a text names, as labels, certificates and procedures write them: "SFA 5.1 E7018 H4R",
 * "ER316/316L", "E71T-1C/M-JH8". How little hydrogen an electrode brings is no part of its class.
 */
export function awsClasses(text: string | undefined): string[] {
  const words = (text ?? '')
    .toUpperCase()
    .replace(SPECIFICATION, ' ')
    .replace(/\b(ER?) (?=\d{3}|\d\d[ST])/g, '$1')
    .replace(/\b(E\d{4,5}) (?=[ABCD]\d|G\b)/g, '$1-')
    .replace(/[^\w\s/-]/g, ' ')
    .split(/\s+/)
  const found = words.flatMap(word => {
    let last = ''
    return word.split('/').map(part => {
      last = withoutHydrogen(last ? continued(last, part) : part)
      return last
    })
  })
  return [...new Set(found.filter(cls => AWS_CLASS.test(cls) && !METRIC.test(cls)))]
}

/** As the standards print it: ERNiCrMo-3. */
export const classText = (cls: string): string =>
  cls.replace(/^(ER?)((?:NI|CR|MO|CU|FE|TI|AL|SI|CO|MN)+)(?=-|$)/, (_, kind: string, metals: string) =>
    [kind, ...(metals.match(/../g) ?? []).map(([first, second]) => first + second!.toLowerCase())].join(''),
  )

const withoutHydrogen = (cls: string): string => cls.replace(/(?:-?J)?-?H(?:4|5|8|10|16)R?$|-J$/, '')

/** What follows a slash names only what differs: "ER308/308L", "E71T-1C/M", "ER70S-3/6". */
function continued(before: string, part: string): string {
  if (/^\d{3}/.test(part)) return before.replace(/\d.*/, part)
  if (/^[CM](?:-|$)/.test(part)) return before.replace(/[CM]?$/, part)
  return /^-?\d{1,2}[A-Z]*(?:-|$)/.test(part) ? before.replace(/-[^-]*$/, `-${part.replace(/^-/, '')}`) : part
}

/** Whether a filler of this class may be used where a procedure names the other. */
export function isSuited(cls: string, called: string): boolean {
  const [own, asked] = [cls, called].map(one => one.replace(/-B91$/, '-B9')) as [string, string]
  return isCalled(own, asked) || isPart(own, asked) || isPart(asked, own) || isShorter(own, asked)
}

/** "ER70S-X" leaves the choice, and E7018-1 is a tougher E7018. */
const isCalled = (own: string, asked: string): boolean =>
  new RegExp(`^${asked.replace(/X+/g, '[\\w-]+')}(?:-1)?$`).test(own)

/** A wire and its flux have a class together, and a lot each. */
const isPart = (one: string, whole: string): boolean => whole.startsWith('F') && whole.split('-').includes(one)

/** Many texts leave out the covering of stainless electrodes, and the gas of tubular wires. */
const isShorter = (own: string, asked: string): boolean => own === withoutDetail(asked) || asked === withoutDetail(own)

const withoutDetail = (cls: string): string =>
  cls.replace(/^(E\d{3}[A-Z]*)-(?:1[5-7]|2[56])$|^(E\d+T-?\d+)[CM]$/, '$1$2')
