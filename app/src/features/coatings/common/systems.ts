// A coating system holds what is specified for it, and fills a new report in one step.
import { type CoatingReportRecord, type CoatingSystemRecord, PREPS } from './records.ts'

/** What a report takes over: the specified ranges. All that was measured stays. */
export function fromSystem(
  { name, spec, prep, profMin, profMax, holiday, coats }: CoatingSystemRecord,
  report: CoatingReportRecord,
): Partial<CoatingReportRecord> {
  // An empty spec, prep or voltage in the system keeps what the report has. The profile range and
  // the coats' ranges are taken over even when empty.
  return {
    system: name,
    spec: spec || report.spec,
    prep: prep || report.prep,
    profile: { ...report.profile, min: profMin, max: profMax },
    holiday: { ...report.holiday, voltage: holiday || report.holiday.voltage },
    coats: coats.map((coat, at) => {
      // Coats are matched by position, not by name: spots typed in the first row go to the
      // system's first coat, whatever it is called. A row not yet typed starts without spots, and
      // a typed product stays only where the system names none.
      const typed = report.coats[at]
      return { ...coat, product: coat.product || (typed?.product ?? ''), spots: typed?.spots ?? [] }
    }),
  }
}

/**
 * Taken by position, so the first two entries of PREPS must stay near-white and white metal, in
 * that order; reordering them would change the preparation of the starter systems.
 */
const [NEAR_WHITE = '', WHITE = ''] = PREPS

const coat = (name: string, product: string, min: string, max: string) => ({ name, product, min, max })

/** To start from: each is set to the client's specification. */
export const STARTERS: readonly Omit<CoatingSystemRecord, 'id'>[] = [
  {
    ...{ name: 'Atmospheric CS — zinc / epoxy / polyurethane', spec: '', prep: NEAR_WHITE },
    ...{ profMin: '2', profMax: '3.5', holiday: '' },
    coats: [
      coat('Primer', 'Zinc-rich epoxy', '3', '5'),
      coat('Intermediate', 'High-build epoxy', '4', '6'),
      coat('Finish', 'Aliphatic polyurethane', '2', '3'),
    ],
  },
  {
    ...{ name: 'Immersion — two-coat epoxy', spec: '', prep: WHITE },
    ...{ profMin: '3', profMax: '4.5', holiday: 'High voltage per NACE SP0188' },
    coats: [coat('First coat', 'Novolac epoxy', '8', '10'), coat('Second coat', 'Novolac epoxy', '8', '10')],
  },
  {
    ...{ name: 'High temperature — inorganic zinc / silicone', spec: '', prep: NEAR_WHITE },
    ...{ profMin: '1.5', profMax: '3', holiday: '' },
    coats: [coat('Primer', 'Inorganic zinc', '2', '3'), coat('Finish', 'Silicone aluminium', '1', '1.5')],
  },
  {
    ...{ name: 'Buried pipe — FBE field joint', spec: '', prep: NEAR_WHITE },
    ...{ profMin: '2', profMax: '4', holiday: '125 V/mil per NACE SP0490' },
    coats: [coat('FBE / liquid epoxy', '', '14', '25')],
  },
]
