// Compares weld numbers as people write them: "W-012", "W12" and "w 12" are one weld.

/** Pipelines have the place before the number: "KP12+350 J-0412", "12+350/J-0412". 12+350 R1 is a repair of weld 12+350. */
const STATION =
  /^\s*(?:(?:KP|STA(?:TION)?|CH(?:AINAGE)?)\b[\s.:-]*|KP)?\d+ ?\+ ?\d+(?:\.\d+)?(?:[\s/_:-]+|(?=[A-Z]))(?!RW?\d?$)(?=\S*\d)/i

/** The station in front of a weld's number, empty where there is none, and the number alone. */
export function stationAndNumber(weldNo: string): [station: string, number: string] {
  const [station = ''] = STATION.exec(weldNo) ?? []
  return [station, weldNo.slice(station.length)]
}

/** Upper case, without blanks, underscores, a station and a leading "Weld" or "Joint". */
export const normWeld = (weldNo: unknown): string =>
  stationAndNumber(String(weldNo ?? ''))[1]
    .toUpperCase()
    .replace(/[\s_]+/g, '')
    .replace(/^(?:WELD|WLD|JOINT|JT)[-#.]?/, '')

/** The loose key by which two weld numbers are the same: also without hyphens and leading zeros. */
export const weldKey = (weldNo: unknown): string =>
  normWeld(weldNo)
    .replaceAll('-', '')
    // "J/15", "S.15"
    .replace(/^([A-Z]{1,4})[/.](?=\d)/, '$1')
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
