// Compares weld numbers as people write them: "W-012", "W12" and "w 12" are one weld.

/** Upper case, without blanks, underscores and a leading "Weld" or "Joint". */
export const normWeld = (weldNo: unknown): string =>
  String(weldNo ?? '')
    .toUpperCase()
    .replace(/[\s_]+/g, '')
    .replace(/^(?:WELD|WLD|JOINT|JT)[-#.]?/, '')

/** The loose key by which two weld numbers are the same: also without hyphens and leading zeros. */
export const weldKey = (weldNo: unknown): string =>
  normWeld(weldNo)
    .replaceAll('-', '')
    .replace(/^([A-Z]*)0+(?=\d)/, '$1')
