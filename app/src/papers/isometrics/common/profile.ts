// How offices write what the engine looks for. A project may have patterns of its own.
import type { DetectionProfile } from './records.ts'

/**
 * In linePattern the lookbehind keeps a match from starting inside a number, so 1.1/2"- gives no
 * size rather than 1/2 or 2.
 */
export const DEFAULT_PROFILE: DetectionProfile = {
  mode: 'auto',
  fwPattern: String.raw`^(?:FW|F\.W\.)(?:[-\s]?[A-Z0-9][\w./-]*)?$`,
  ffwPattern: String.raw`^(?:FFW|F\.F\.W\.)(?:[-\s]?[A-Z0-9][\w./-]*)?$`,
  bubblePattern: String.raw`^(?:F?FW|SW|[WSF])?[-\s]?\d{1,6}(?:-\d{1,3}|[A-Z])?$`,
  holdPattern: String.raw`^HOLD\b`,
  linePattern: String.raw`(?<![\d./])((?:\d{1,2}[\s-]*)?\d/\d|\d+(?:\.\d+)?)\s*"\s*-`,
  npdPattern: String.raw`^(\d+(?:\.\d+)?|\d+[\s-]*\d/\d|\d/\d)\s*"\s*(?:NPD|NPS|NB|NS)$`,
  gap: 75,
  weldLabelPrefix: String.raw`^(?:W|SW|FW|FFW|F\.W\.|F\.F\.W\.)$`,
  weldLabelNumber: String.raw`^\d{1,7}(?:-\d{1,3})?$`,
  weldLabelOneLine: String.raw`^(W|SW)[-\s]?(\d{1,7}(?:-\d{1,3})?)$`,
}

/**
 * A new setting that is no pattern must be left out both here and in patternsOf, or it is compiled
 * as one.
 */
export type Patterns = { [Name in keyof DetectionProfile as Name extends 'mode' | 'gap' ? never : Name]: RegExp }

export function patternsOf(profile: DetectionProfile): Patterns {
  const { mode, gap, ...patterns } = profile
  // Without the g flag, exec and test keep no position between texts. A malformed project pattern
  // throws here.
  return Object.fromEntries(Object.entries(patterns).map(([name, text]) => [name, new RegExp(text, 'i')])) as Patterns
}
