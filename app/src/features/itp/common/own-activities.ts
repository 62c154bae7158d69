// Inspection points of the client that none of the usual activities is about, such as a steam blow: each gets one of
// its own, or he would miss it in the plan.
import type { SpecRequirement } from '../../specs/common/records.ts'
import type { ItpRow, Point } from './records.ts'
import { pointsOfRow } from './spec-points.ts'
import { TEMPLATE } from './template.ts'

/** "Hold points: first fit-up, PWHT, steam blow target acceptance." */
const LIST = /\b(hold|witness)[ -]points?\b[^:.,;]{0,40}?(?::| are| include) (.+?)\.?$/i

const isUsual = (activity: string): boolean => TEMPLATE.some(({ cues }) => cues.test(activity))

/** Not "as listed in Appendix B" or "released in writing". */
const isActivity = (words: string): boolean =>
  words.split(' ').length <= 7 &&
  words.length > 5 &&
  !/\b(?:shall|must|may|be|is|are|not|as|per|see|in|by|before|until|which|all|other|any)\b/i.test(words)

interface OwnPoint {
  activity: string
  points: Pick<Partial<ItpRow>, 'qc' | 'client' | 'tpi'>
  notice?: string
}

function pointsIn({ text }: SpecRequirement): OwnPoint[] {
  const row = pointsOfRow(text)
  if (row) return /[HW]/.test(Object.values(row.points).join('')) ? [row] : []
  const [, kind = '', list = ''] = LIST.exec(text) ?? []
  const items = list.split(/\s*[,;]\s*(?:and )?| and /).map(item => item.trim())
  const client = kind.charAt(0).toUpperCase() as Point
  // A list of which nothing is known may be one of anything.
  return items.some(isUsual) ? items.filter(isActivity).map(activity => ({ activity, points: { client } })) : []
}

export const ownActivities = (reqs: readonly SpecRequirement[]): ItpRow[] =>
  reqs
    .flatMap(req => pointsIn(req).map(point => ({ ...point, clause: req.clause })))
    .filter(({ activity }) => !isUsual(activity))
    .map(({ activity, points, notice = '', clause }, at) => ({
      ...{ id: `own${at + 1}`, step: 0, phase: 'Client inspection points' },
      activity: activity.charAt(0).toUpperCase() + activity.slice(1),
      ...{ specRef: clause, codeRef: '', criteria: '', record: '', extent: '', notice },
      ...({ qc: 'I', client: '', tpi: '' } as const),
      ...points,
      ...({ source: 'spec', comments: '' } as const),
    }))
