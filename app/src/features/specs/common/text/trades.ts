// Parts of a piping specification on the work of other trades: what they say of percentages, repairs and tests is not
// about its welds.

/** Also where it is done to pipes: "PAINTING OF PIPING". */
const ON_PIPES = [/\bcoatings?\b|\bpaint(?:ing)?\b|galvani[sz]ing/i, /\binsulation\b|lagging|refractory|fireproofing/i]
const OTHERS = [
  /concrete|civil works|earthwork|excavation|grout|masonry|paving/i,
  /\belectrical\b|\bcabling\b|lighting|instrumentation/i,
  /(?:rotating|mechanical) equipment|\bpumps?\b|compressors?|turbines?/i,
  /commercial|payment|warranty|insurance/i,
  /structural|steelwork|handrails?|ladders|\bsupports\b/i,
]

/** "PRESSURE TESTING AND PAINTING", "TESTING, PAINTING AND INSULATION" */
const ALSO_OF_WELDS =
  /weld|pressure|hydro(?!gen|carbon)|radiograph|non-?destructive|\b(?:ND[ET]|PWHT)\b|-lined\b|^[\d. ]*test(?:s|ing)?(?:,| and| &)/i

/** By the headings above it, and not where the whole document is about that trade. */
export const isOfOtherTrade = (headings: readonly string[], document: string): boolean => {
  const names = (trades: readonly RegExp[], heading: string) =>
    trades.some(trade => trade.test(heading) && !trade.test(document))
  return headings.some(
    heading =>
      !ALSO_OF_WELDS.test(heading) &&
      (names(ON_PIPES, heading) || (names(OTHERS, heading) && !/pip(?:e|ing)/i.test(heading))),
  )
}
