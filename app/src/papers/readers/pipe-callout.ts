// Reads size and schedule as they stand in a description: 6" SCH 40, 1-1/2" XS, NPS 8.

const SIZE = String.raw`(?<![\d.,/-])(\d{1,2}(?:[- ]\d/\d{1,2})?|\d/\d{1,2})`

// "2 in accordance with" holds no size, so what follows "in" must belong to one.
const INCHES = String.raw`\s*(?:["”″]|''|(?:inch|nps)\b|in\b\.?(?=\s*(?:$|[,;)x×]|sch|std|xx?s|od\b|pipe)|\s\s))`
const SIZED = new RegExp(`\\bnps\\s*${SIZE}|${SIZE}${INCHES}`, 'im')

/** 20'-6" is a length. */
const FEET_AND_INCHES = /(?<!\d)\d{1,3}\s?['’]\s?-?\s?\d{1,2}(?:[- ]\d\/\d{1,2})?\s?["”″]?/g

/** The first pipe size as written: 6, 1 1/2, 3/4. */
export function sizeIn(text: string): string {
  const [, afterNps, beforeInches] = SIZED.exec(text.replace(FEET_AND_INCHES, ' ')) ?? []
  return afterNps ?? beforeInches ?? ''
}

/** The first schedule behind its label: 40, 80S, STD. */
export const scheduleIn = (text: string): string =>
  /\bSCH(?:EDULE)?[.:]?\s*(\d{2,3}S?|STD|XX?S)\b/i.exec(text)?.[1]?.toUpperCase() ?? ''
