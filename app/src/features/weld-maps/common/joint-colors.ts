// Each kind of joint has one colour, on the screen as on the weld maps.
import type { JointKind } from '../../../papers/isometrics/common/records.ts'

/** Red, green and blue, from 0 to 1. */
export type Color = [r: number, g: number, b: number]

const COLORS: Record<JointKind, Color> = {
  Shop: [0.05, 0.35, 0.85],
  FW: [0, 0.55, 0.2],
  FFW: [0.8, 0, 0.6],
}

/** Older projects have joints without a kind. */
export const colorOf = (kind: JointKind): Color => COLORS[kind] ?? COLORS.Shop
