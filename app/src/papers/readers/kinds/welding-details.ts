// What the columns of a table tell of how its welds were made.
const WELDING_DETAILS = [
  /\bWPS\b|PROCEDURE/,
  /WELDER|STAMP/,
  /WELD(?:ED|ING)?\s*DATE|DATE\s*WELDED/,
  /HEAT/,
  /\bSCH(?:EDULE)?\b/,
  /SPOOL/,
  /FIT-?UP/,
]

/** `labels`: in capitals. */
export const countOfDetails = (labels: string): number => WELDING_DETAILS.filter(detail => detail.test(labels)).length
