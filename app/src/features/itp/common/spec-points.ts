// The inspection points that a specification sets in a table of its own, which its reader gives row by row:
// "Activity: Fit-up · Contractor: H · Owner: W (witness point) · Notice: 24 h".
import type { Point } from './records.ts'

interface PointsOfRow {
  activity: string
  /** Who has no column is none of these. */
  points: Partial<Record<Party, Point>>
  notice: string
}

type Party = 'qc' | 'client' | 'tpi'

/** Of "Owner's inspector" and "Third party inspector" the first words tell. */
const PARTIES: readonly (readonly [Party, RegExp])[] = [
  [
    'tpi',
    /third|\bTPIA?\b|authori[sz]ed insp|notified body|certifying|\bAI\b|\bclass(?:ification)? society|^classification$/i,
  ],
  ['qc', /contractor|\bcontr\.|fabricator|supplier|vendor|manufacturer|\bQC\b|shop/i],
  ['client', /owner|client|company|purchaser|customer|employer|engineer/i],
]
/** "RW" is a random witness point. */
const LETTER = /^R?([HWRSIPMA])P?(?: \((?:hold|witness) point\))?$/
const WORD = /^(hold|witness|review|surveillance|monitor)(?:ing)?(?: points?)?$/i
/** What the contractor performs is his to inspect; what must be approved holds the work; monitoring is surveillance. */
const OTHER_LETTERS: Readonly<Record<string, Point>> = { P: 'I', A: 'H', M: 'S' }

function pointIn(text: string): Point | undefined {
  const letter = LETTER.exec(text)?.[1] ?? WORD.exec(text)?.[1]?.charAt(0).toUpperCase()
  return letter && (OTHER_LETTERS[letter] ?? (letter as Point))
}

const TICK = /^(?:[x✓✔●•■☒☑]|yes)$/i

/** Nothing for a sentence, or a row of another table. */
export function pointsOfRow(text: string): PointsOfRow | undefined {
  const cells = text.split(' · ').flatMap(cell => {
    const [, heading = '', value = ''] = /^([^:]{1,45}): (.+)$/.exec(cell) ?? []
    return heading ? [{ heading, value }] : []
  })
  const points: PointsOfRow['points'] = {}
  for (const { heading, value } of cells) {
    const party = PARTIES.find(([, name]) => name.test(heading))?.[0]
    const point = pointIn(value)
    if (party && point) points[party] ??= point
    // "Inspection | Hold | Witness" above "Hydrotest | X": the points of whoever wrote the specification.
    const ticked = TICK.test(value) ? pointIn(heading) : undefined
    if (ticked) points.client ??= ticked
  }
  const activity = cells.find(
    ({ heading, value }) =>
      /\p{L}{2}/u.test(value) &&
      !pointIn(value) &&
      !TICK.test(value) &&
      !/^(?:(?:s[rl]?\.?\s?)?no\b|nr|item|#|ref|clause)/i.test(heading),
  )
  if (!activity || Object.keys(points).length === 0) return undefined
  const notice = cells.find(({ heading }) => /notice|notif/i.test(heading))?.value ?? ''
  return { activity: activity.value, points, notice: /\d/.test(notice) ? inWords(notice) : '' }
}

const inWords = (notice: string): string =>
  notice.replace(/(?<=\d) ?h(?:rs?)?\b\.?/i, ' hours').replace(/(?<=\d) ?d\b/i, ' days')
