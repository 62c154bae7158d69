// What is asked of an AI provider about a picture of an isometric, and what its answer says.
import type { AiReading } from './channels.ts'

/**
 * The size is stated so that positions come back in the pixels of this picture, the same width and
 * height by which parseAnswer drops joints.
 */
export const promptFor = (
  width: number,
  height: number,
): string => `You are reading a piping isometric drawing for a weld map. The image is ${width} x ${height} pixels.
Find every weld joint on the pipe: weld dots, weld symbols, butt joints between pipe and fittings, flange welds, and joints marked FW (field weld) or FFW (field fit weld).
Do not mark the joints of bolted flanges, threaded joints, dimension marks or text. Read the title block too.
Answer with JSON only, no other text, of this shape:
{"joints": [{"x": pixel position of the joint centre, "y": the same, "kind": "shop", "FW" or "FFW", "tag": the FW, FFW or weld number written on the drawing, else "", "size": pipe size in inches or null, "confidence": 0 to 1}],
"drawing": {"number": "", "rev": "", "sheet": "", "lineNumbers": [], "material": "", "system": ""}}`

/** There may be words around the JSON. Joints outside the picture are left out. */
export function parseAnswer(text: string, width: number, height: number): AiReading {
  // Greedy, and across line breaks: takes all from the first brace to the last, so words before
  // and after fall away. A stray brace in those words is taken along and makes jsonIn fail.
  const found = /\{.*\}/s.exec(text)?.[0]
  if (!found) throw new Error('The AI answer could not be read')
  const { joints, drawing } = jsonIn(found)
  const facts = (drawing ?? {}) as Record<string, unknown>
  const { number, rev, sheet, lineNumbers, material, system } = facts
  // The edges count as inside. A position that is no number is NaN, which fails each comparison,
  // so that joint is left out too.
  const isInside = ({ x, y }: { x: number; y: number }) => x >= 0 && x <= width && y >= 0 && y <= height
  return {
    joints: listOf(joints).map(jointOf).filter(isInside),
    drawing: {
      ...{
        number: textOf(number),
        rev: textOf(rev),
        sheet: textOf(sheet),
        lineNumbers: listOf(lineNumbers).map(textOf),
      },
      ...{ material: textOf(material), system: textOf(system) },
    },
  }
}

function jsonIn(text: string): Record<string, unknown> {
  try {
    return JSON.parse(text)
  } catch (cause) {
    throw new Error('The AI answer was not valid JSON', { cause })
  }
}

/**
 * Bends one entry into shape instead of failing the whole answer. A null entry ends up without a
 * position and is filtered out; a size of 0 or "large" becomes null, and a missing confidence 0.5.
 */
function jointOf(given: unknown): AiReading['joints'][number] {
  const { x, y, kind, tag, size, confidence } = (given ?? {}) as Record<string, unknown>
  // Capitals make "ffw" count as FFW; anything else, such as the prompt's "shop", becomes Shop.
  const word = textOf(kind).toUpperCase()
  return {
    x: numberOf(x),
    y: numberOf(y),
    kind: word === 'FW' || word === 'FFW' ? word : 'Shop',
    tag: textOf(tag).slice(0, 60),
    size: numberOf(size) || null,
    confidence: Number.isNaN(numberOf(confidence)) ? 0.5 : numberOf(confidence),
  }
}

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

/**
 * Only null and undefined become empty, so a revision 0 stays "0".
 */
const textOf = (value: unknown): string => String(value ?? '')

/** Nothing is no 0. */
const numberOf = (value: unknown): number => (value === null || value === '' ? Number.NaN : Number(value))
