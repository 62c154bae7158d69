// How the texts of a drawing stand to each other.
import type { TextRun } from '../../documents/common/drawn-page.ts'

export type Sides = Pick<TextRun, 'x0' | 'y0' | 'x1' | 'y1'>

export const isLevel = ({ angle }: TextRun): boolean => Math.abs(angle) < 1

export const middleOf = ({ x0, y0, x1, y1 }: Sides): [cx: number, cy: number] => [(x0 + x1) / 2, (y0 + y1) / 2]

export const heightOf = ({ y0, y1 }: Sides): number => y1 - y0

/** Below 0 where one stands over the other. */
export const gapTo = (one: Sides, other: Sides): number => Math.max(one.x0 - other.x1, other.x0 - one.x1)

/** Headings of two lines stand half a line apart from those of one. */
export const isOnLine = (one: Sides, other: Sides): boolean =>
  Math.abs(middleOf(one)[1] - middleOf(other)[1]) < 0.75 * heightOf(other)
