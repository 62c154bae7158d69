// What inspectors draw on a photo, in the pixels of its surface.

/** In the order of their buttons. */
export const TOOLS = ['arrow', 'circle', 'pen', 'text'] as const

export type Tool = (typeof TOOLS)[number]

export interface Point {
  x: number
  y: number
}

export interface Mark {
  tool: Tool
  colour: string
  /** From the first to the last; those between them count for the pen alone. */
  points: readonly [Point, ...Point[]]
  words?: string
}

/** Large enough to see a crack, and small enough to draw on without delay. */
const LONGEST_SIDE = 1600

/** A photo is never enlarged. */
export function surfaceFor(width: number, height: number): { width: number; height: number } {
  const scale = Math.min(LONGEST_SIDE / width, LONGEST_SIDE / height, 1)
  return { width: Math.round(width * scale), height: Math.round(height * scale) }
}

export const lineWidth = (surfaceWidth: number): number => Math.max(3, surfaceWidth / 250)

export const letterHeight = (surfaceWidth: number): number => Math.max(18, surfaceWidth / 40)
