// What a plan is for, by the governing codes, or else by the industry template that the project began with.
interface KindOfWork {
  subject: string
  codes: RegExp
  industries: string[]
  /** Nothing of it holds pressure, so there is none to test. */
  isOpen?: boolean
}

const PIPING: KindOfWork = {
  subject: 'piping fabrication and installation',
  codes: /^(?:asme-b31|api-1104|api-570|49-cfr)/,
  industries: ['b313', 'b311', 'pipe'],
}

/** The first that fits: a project with any piping is one of piping. */
const KINDS: readonly KindOfWork[] = [
  PIPING,
  { subject: 'pressure vessel fabrication', codes: /^asme-section-viii/, industries: ['vessel'] },
  { subject: 'tank fabrication and erection', codes: /^api-65/, industries: [] },
  { subject: 'structural steel fabrication and erection', codes: /^aws-d1/, industries: ['d11'], isOpen: true },
]

export const kindOfWork = (governing: readonly string[], industry = ''): KindOfWork =>
  KINDS.find(({ codes }) => governing.some(code => codes.test(code))) ??
  KINDS.find(({ industries }) => industries.includes(industry)) ??
  PIPING
