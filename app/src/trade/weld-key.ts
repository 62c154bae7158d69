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

/** The same on one drawing, where a "W" before the number only says that it is a weld: 12 is W-12, but not FW-12. */
export const weldNumber = (weldNo: unknown): string => weldKey(weldNo).replace(/^W(?=\d)/, '')

/** Of a drawing: "Sht. 02 of 3", "2/3" and "2" are one. */
export const sheetKey = (sheet: unknown): string =>
  String(sheet ?? '')
    .toUpperCase()
    .replace(/\s+/g, '')
    .replace(/^(?:SHEET|SHT|SH|PAGE|PG)[.:-]?(?:NO\.?)?(?=\w)/, '')
    .replace(/(?:OF|\/)\d+$/, '')
    .replace(/^0+(?=\d)/, '')
