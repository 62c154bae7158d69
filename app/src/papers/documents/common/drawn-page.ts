// One page of a PDF as it is drawn: its lines and texts. All reading of isometrics works on this alone.
// Lengths are points (1/72 inch) from the top left of the page as a person sees it, y downwards.

export type Point = [x: number, y: number]
export type Segment = [from: Point, to: Point]
/** x0 ≤ x1 and y0 ≤ y1. */
export type Box = [x0: number, y0: number, x1: number, y1: number]

export interface DrawnPage {
  /** From 1. */
  n: number
  width: number
  height: number
  /** Degrees by which the page is turned; the rest of this record is as seen after it. */
  rotate: number
  /** In painting order. */
  paths: DrawnPath[]
  runs: TextRun[]
  chars: CharBox[]
  /** The texts are drawn as lines, and a figure may be misread. */
  isRecognized?: boolean
  annots: PageAnnotation[]
  /** Logos, stamps, or a scan that fills the page. */
  pictures: Box[]
}

/** One painted part of a path. */
export interface DrawnPath {
  /** Every vertex; for a curve both control points and its end. */
  pts: Point[]
  /** What is seen of it as straight pieces; a curve gives six. */
  segs: Segment[]
  fill: boolean
  stroke: boolean
  /** Line width. */
  lw: number
  closed: boolean
  /** How many curves it has. */
  curves: number
  bbox: Box
}

/** A text as one operator of the PDF writes it. */
export interface TextPiece {
  /** Where its baseline starts. */
  base: Point
  /** Unit vector of the writing direction. */
  dir: Point
  size: number
  /** From and to along the baseline, from its start. */
  chars: { text: string; from: number; to: number }[]
}

/** A text as the PDF holds it: a cell, a phrase, sometimes one word. */
export interface TextRun {
  str: string
  x0: number
  y0: number
  x1: number
  y1: number
  /** Degrees of the writing direction: 0 level, −90 reading up the page. */
  angle: number
  size: number
  /** Where the baseline starts. */
  base: Point
  /** Unit vector of the writing direction. */
  dir: Point
  /** Where two blanks or more part it: some programs write headings, or a whole row of a table, as one text. */
  parts?: TextRun[]
}

/** A visible character. */
export interface CharBox {
  c: string
  x0: number
  y0: number
  x1: number
  y1: number
}

/** A markup that lies on the page already. */
export interface PageAnnotation {
  subtype: string
  rect: Box
  /** Both ends of a line annotation. */
  line: Segment | null
  contents: string
  title: string
}
