// Cuts a paragraph into its sentences.

/** A full stop after one of these ends no sentence. */
const ABBREVIATION =
  /\b(?:Nos?|Figs?|Paras?|paras?|e\.g|i\.e|etc|approx|min|max|Rev|Sec|Ref|incl|Div|Sch|Std|Gr|Cl|Art|Inc|Ltd|Co|deg|dia|thk|temp)\.$/

export function sentences(text: string): string[] {
  const found: string[] = []
  let start = 0
  // "Class A1: RT 10%; PT 10%" is one sentence.
  for (const { index } of text.matchAll(
    /(?<=[.!?])\s+(?=[A-Z(\d])|(?<=;)\s+(?=[A-Z])(?!(?:[RUMPV]T|ND[ET]|PMI|PWHT)\b)/g,
  )) {
    if (ABBREVIATION.test(text.slice(Math.max(start, index - 12), index))) continue
    found.push(text.slice(start, index))
    start = index
  }
  return [...found, text.slice(start)].map(sentence => sentence.trim()).filter(sentence => sentence.length > 3)
}
