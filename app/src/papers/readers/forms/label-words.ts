// The words that labels on welding forms are made of. A label is known by its words, in whatever order and
// spelling a form prints them: "Min. Preheat Temp.", "Preheat Temperature, Minimum" and "Pre Heat °C (Min)" are one.

/** Each word with the other ways to write it. A word written as one that others write as two becomes two. */
const SPELLINGS: Record<string, string> = {
  no: 'number numbers nos nr num',
  rev: 'revision version revisions',
  id: 'identification ident identity designation',
  spec: 'specification specifications specs specified',
  process: 'processes proc',
  position: 'positions pos',
  progression: '',
  direction: '',
  groove: 'grooves',
  fillet: 'fillets',
  joint: 'joints',
  metal: 'metals',
  material: 'materials matl',
  base: 'parent',
  thk: 'thickness thicknesses thick',
  range: 'ranges limit limits',
  qualified: 'qualifying',
  dia: 'diameter diameters diam',
  od: '',
  outside: 'outer',
  nominal: '',
  pipe: 'tube pipes',
  plate: '',
  wall: '',
  filler: 'fillers',
  electrode: 'electrodes',
  wire: '',
  consumable: 'consumables',
  rod: '',
  flux: '',
  class: 'classification classifications',
  trade: '',
  brand: '',
  name: '',
  size: 'sizes',
  sfa: '',
  aws: '',
  asme: '',
  type: 'types',
  grade: '',
  group: 'grp',
  weld: 'welding welds',
  welder: 'welders',
  operator: 'operators',
  deposit: 'deposited',
  pass: 'passes',
  layer: 'layers',
  bead: 'beads',
  'pre heat': 'preheat preheating',
  pre: '',
  heat: 'heating',
  'inter pass': 'interpass',
  inter: '',
  'post weld': 'postweld',
  post: '',
  treatment: 'treat',
  temp: 'temperature temperatures',
  time: '',
  holding: 'hold soak soaking',
  min: 'minimum',
  max: 'maximum',
  maintenance: '',
  gas: 'gases',
  shielding: 'shield',
  backing: '',
  trailing: '',
  purge: 'purging',
  composition: '',
  flow: '',
  rate: '',
  current: '',
  polarity: '',
  amps: 'amperage amperes',
  volts: 'voltage',
  speed: '',
  travel: '',
  technique: '',
  stamp: 'stencil stempel',
  symbol: '',
  mark: '',
  wps: '',
  pwps: '',
  pqr: 'wpqr pqrs wpqrs',
  wpq: 'wpqs',
  pwht: '',
  procedure: 'procedures',
  supporting: 'support supported',
  qualification: 'qualifications',
  performance: '',
  record: 'records',
  report: '',
  certificate: 'cert',
  reference: 'ref',
  followed: 'used',
  by: '',
  date: 'dated',
  issue: 'issued',
  expiry: 'expiration expires expire',
  valid: 'validity until',
  birth: '',
  effective: '',
  tested: '',
  welded: '',
  test: 'tests testing',
  coupon: 'coupons',
  specimen: '',
  company: '',
  organization: 'organisation',
  manufacturer: '',
  contractor: '',
  client: 'customer',
  project: '',
  job: '',
  page: 'sheet',
  prepared: '',
  approved: '',
  authorized: '',
  checked: '',
  reviewed: '',
  signature: '',
  title: '',
  location: '',
  laboratory: 'lab',
  conducted: '',
  employee: 'employees',
  clock: '',
  registration: 'reg registered',
  code: '',
  standard: '',
  design: '',
  details: '',
  opening: '',
  angle: '',
  remarks: 'comments notes',
  other: '',
  uns: '',
  variables: '',
  actual: '',
  values: '',
  result: 'results',
  of: '',
  and: '',
  or: '',
  the: '',
  for: '',
  with: '',
  to: '',
  in: '',
  each: '',
  was: '',
}

/** They tell nothing apart. */
const SMALL = new Set(['of', 'and', 'or', 'the', 'for', 'with', 'to', 'in', 'each', 'was'])
/** No label consists of these alone: "No", "Max" and "Plate" are answers. */
const NO_SUBJECT = new Set([...SMALL, 'no', 'min', 'max', 'by', 'other', 'qualified', 'pipe', 'plate'])

const WORDS = new Map(
  Object.entries(SPELLINGS).flatMap(([word, others]) =>
    [word, ...others.split(' ')].filter(Boolean).map(spelling => [spelling, word.split(' ')] as const),
  ),
)

/** A scan takes l, I and 1 for one another, and 0 for O. */
const scanned = (word: string) => word.replace(/[l1|]/g, 'i').replaceAll('0', 'o')
const SCANNED = new Map([...WORDS].map(([spelling, words]) => [scanned(spelling), words] as const))

const LONG = 8
/** Print and scans misspell long words by a letter: "Thicknes", "Maximim", "Diametre". */
const MISSPELT = new Map(
  [...WORDS].flatMap(([spelling, words]) =>
    spelling.length < LONG ? [] : withoutOneLetter(spelling).map(part => [part, words] as const),
  ),
)

function withoutOneLetter(word: string): string[] {
  return Array.from(word, (_, at) => word.slice(0, at) + word.slice(at + 1))
}

function wordsOf(spelling: string): string[] | undefined {
  const known = WORDS.get(spelling) ?? SCANNED.get(scanned(spelling))
  if (known || spelling.length < LONG - 1 || spelling.length > 20) return known
  return [spelling, ...withoutOneLetter(spelling)].map(part => MISSPELT.get(part)).find(Boolean)
}

/**
 * The words of one piece of a label, such as "Temp.,", "No.(s)", "Type/Grade" or "O.D."; null when it belongs to
 * no label. "P-No." is one word.
 */
export function labelWords(written: string): string[] | null {
  const piece = written.replace(/(?<=[a-z])0|0(?=[a-z])/gi, 'o')
  // "PQR-" is a number that a narrow cell broke.
  if (piece.length > 40 || /\d|^[A-Z]{2,}-$/.test(piece)) return null
  const ofMetal = /^([pfa])-?(?:no|number|nos|#)s?\b/i.exec(piece)
  if (ofMetal) return [`${ofMetal[1]!.toLowerCase()}-no`]
  const letters = /^(?:[a-z]\.)+[a-z]?[.,:]?$/i.test(piece) ? piece.replaceAll('.', '') : piece
  const parts = letters.toLowerCase().match(/\p{L}+|[#°º]/gu) ?? []
  const words = parts
    .filter((part, at) => !(at > 0 && /^(?:s|es)$/.test(part)))
    .map(part => (/[#°º]/.test(part) ? ['no'] : wordsOf(part)))
  return words.length && words.every(word => word !== undefined) ? words.flat() : null
}

export const isSubject = (word: string): boolean => !NO_SUBJECT.has(word)

export const isSmall = (word: string): boolean => SMALL.has(word)
