// Parts of a piping specification on the work of other trades: what they say of percentages, repairs and tests is not
// about its welds.

const TRADES = [
  /coat|paint|galvani[sz]/i,
  /insulat|lagging|refractory|fireproof/i,
  /concrete|civil works|earthwork|excavat|grout|masonry|paving/i,
  /\belectrical\b|\bcabl(?:es?|ing)\b|lighting/i,
  /structural|steelwork|handrails?|ladders/i,
]
/** "PAINTING OF PIPING" is about paint all the same; "Structural attachments to piping" are welded to the pipe. */
const [OF_PAINT, OF_INSULATION] = TRADES

/** By the headings above it, and not where the whole document is about that trade. */
export const isOfOtherTrade = (headings: readonly string[], document: string): boolean =>
  TRADES.some(
    trade =>
      !trade.test(document) &&
      headings.some(
        heading =>
          trade.test(heading) &&
          !/weld/i.test(heading) &&
          (trade === OF_PAINT || trade === OF_INSULATION || !/pip(?:e|ing)/i.test(heading)),
      ),
  )
