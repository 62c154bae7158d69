// Finds the heats that stand behind their label: "Heat No.: 5H2207", "Chemical composition %   Heat 5H2207".
import { fold } from '../cell-kinds.ts'
import { keyOf } from './column-names.ts'
import { isHeatLike } from './values.ts'

/** "HT" is a heat treatment unless a number sign follows. */
const LABEL =
  /\b(?:(?:heat|cast|melt|schmelzen?)[ -]?(?:(?:no|number|code|nr)\b\.? ?[:#]?|#|[:#])|ht[ .]{0,2}(?:no\b\.?|#))[ :#]*([a-z\d][a-z\d/-]{2,})(?![.,]?\w)/gi
const AT_END = /\b(?:heat|cast|melt) ([a-z\d][a-z\d-]{3,})$/i

export function heatsLabelledOn(line: string): string[] {
  const text = fold(line)
  const named = Array.from(text.matchAll(LABEL), label => label[1]!)
  return [...named, AT_END.exec(text)?.[1] ?? '']
    .map(heat => heat.toUpperCase())
    .filter(heat => isHeatLike(heat) && !keyOf(heat))
}
