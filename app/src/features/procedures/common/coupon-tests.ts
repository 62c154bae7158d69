// Whether the tests of a coupon were passed.

import { isLargeEnough } from '../../../trade/api-ranges.ts'
import { inches } from '../../../trade/lengths.ts'
import { pounds } from '../../../trade/measures.ts'
import { ksi, num, r3 } from '../../../trade/typed-values.ts'
import { type CodeId, codeOf } from '../../../trade/welding-codes.ts'
import { lower } from './pqr-ranges.ts'
import { found, type Problem } from './problems.ts'
import { isShortCircuit } from './process-rows.ts'
import type { BendTest, PqrRecord, TensionTest, WpqRecord } from './records.ts'

/** Area of the specimen's section in square inches. */
export const sectionOf = ({ area, width, thk }: TensionTest): number | undefined =>
  num(area) || (inches(width) ?? 0) * (inches(thk) ?? 0) || undefined

/** Ultimate tensile strength in ksi, to two decimals; without a load that of the laboratory's report. */
export function wbUts(test: TensionTest): number | undefined {
  const section = sectionOf(test)
  const load = pounds(test.load)
  return section && load ? Math.round(load / section / 10) / 100 : ksi(test.uts)
}

/** The least strength that the coupon must reach, ksi: that of the weaker base metal. */
export const leastTensile = ({ base1, base2 }: Pick<PqrRecord, 'base1' | 'base2'>): number | undefined =>
  lower(base1.uts, base2.uts)

/** Unknown without a strength or a minimum. ASME IX (QW-153.1) and API 1104 accept 95% when the base metal breaks. */
export function tensionOk(
  uts: number | undefined,
  minKsi: number | undefined,
  breakIn = '',
  code: CodeId = 'asme',
): boolean | undefined {
  if (uts === undefined || minKsi === undefined) return undefined
  const inBaseMetal = /base/i.test(breakIn) && code !== 'd11'
  return r3(uts) >= r3(inBaseMetal ? 0.95 * minKsi : minKsi)
}

/** What the results of a PQR say against it. */
export function wbPqrResult(pqr: PqrRecord): Problem[] {
  const least = leastTensile(pqr)
  const failed = (pqr.tension ?? []).flatMap((test, at) => {
    const uts = wbUts(test)
    return tensionOk(uts, least, test.breakIn, codeOf(pqr).id) === false
      ? { text: `Tension ${at + 1}: ${uts} ksi is below the ${least} ksi minimum.`, field: `tension.${at}.load` }
      : []
  })
  return [...failed, ...rejectedBends(pqr.bends)]
}

/** What stands against a welder's test. */
export function wpqProblems(wpq: WpqRecord): Problem[] {
  const byNde = /radio|ultra/i.test(wpq.method ?? '')
  return found([
    codeOf(wpq).id === 'asme' &&
      byNde &&
      wpq.processes.some(isShortCircuit) && {
        text: 'GMAW short-circuit welders must be qualified by bend tests, not radiography or UT (QW-304).',
        field: 'method',
      },
    codeOf(wpq).id === 'api1104' &&
      wpq.multiple &&
      !isLargeEnough({ od: inches(wpq.coupon.od), wt: inches(wpq.coupon.thk) }) && {
        text: 'A multiple qualification needs pipe of 6.625" OD and 0.250" wall or more (API 1104 6.3.1) — this test counts as a single one.',
        field: 'multiple',
      },
    wpq.filed &&
      wpq.result !== 'Accepted' && {
        text: `The qualifications of this test still stand in the record of welder ${wpq.stamp}.`,
        field: 'result',
      },
    wpq.visual === 'Reject' && { text: 'Visual examination rejected.', field: 'visual' },
    byNde && wpq.ndeResult === 'Reject' && { text: `${wpq.method} rejected.`, field: 'ndeResult' },
    ...(byNde ? [] : rejectedBends(wpq.bends)),
  ])
}

/** A coupon that was only welded qualifies nobody. */
export function missingResults({ visual, method = '', ndeResult, bends = [] }: WpqRecord): string[] {
  const byNde = /radio|ultra/i.test(method)
  const isTested = byNde ? ndeResult : bends.length > 0 && bends.every(({ result }) => result)
  return missing(!visual && 'visual examination', !isTested && (byNde ? method.toLowerCase() : 'bend tests'))
}

export function missingPqrResults(pqr: PqrRecord): string[] {
  const { tension = [], bends = [], otherTests } = pqr
  // It asks for other tests of each pipe size, but for some of every one.
  if (codeOf(pqr).id === 'api1104') {
    const isTested = otherTests?.trim() || tension.some(wbUts) || bends.some(({ result }) => result)
    return missing(!isTested && 'tests')
  }
  return missing(
    !(tension.length > 0 && tension.every(wbUts)) && 'tension tests',
    !(bends.length > 0 && bends.every(({ result }) => result)) && 'bend tests',
  )
}

const missing = (...tests: (string | false)[]): string[] =>
  tests.flatMap(test => (test ? `The result of the ${test} is still missing.` : []))

function rejectedBends(bends: BendTest[] = []): Problem[] {
  const at = bends.findIndex(({ result }) => result === 'Reject')
  return at < 0 ? [] : [{ text: 'A bend test was rejected.', field: `bends.${at}.result` }]
}
