// Clad pipe is certified with its inner layer, which has a heat of its own and is of another alloy.
import type { LayoutLine } from '../document.ts'

const LAYER = /\bclad(?:ding)? (?:layer|metal|material|alloy)\b|\bcladding\b(?! with)|\bweld overlay\b|\bliner\b/i
const ALLOY = /\b(?:UNS ?)?[NS]\d{5}\b|\b(?:TP ?)?3(?:04|16|17|21|47)L?\b|\b(?:alloy|inconel|incoloy|monel) ?\d{3}\b/i

/** The alloy of the layer that a heat was made for, empty where no name is given; nothing for the heat of the pipe. */
export function layerOf(lines: readonly LayoutLine[]): (heat: string) => string | undefined {
  const layers = lines.flatMap(({ text }, at) => {
    if (!LAYER.test(text)) return []
    // "CLADDING" may stand above its own table.
    const isHeading = !/\d/.test(text)
    return [text, ...(isHeading ? lines.slice(at + 1, at + 3).map(next => next.text) : [])].join(' ')
  })
  return heat => {
    const layer = layers.find(text => text.split(/[\s:,;]+/).includes(heat))
    return layer && (ALLOY.exec(layer)?.[0] ?? '')
  }
}
