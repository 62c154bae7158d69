// Whether 05/03/2026 is of March or of May, the other dates of the same report or table tell.

const SLASHED = /(?<![\d/-])(\d{1,2})\s?([/-])\s?(\d{1,2})\s?\2\s?(\d{4}|\d{2})(?![\d/-])/g

/** Where no date tells, `usual` holds. */
export function daysComeFirst(texts: readonly string[], usual = false): boolean {
  // "(dd/mm/yyyy)" stands beside the field, or in the heading.
  if (texts.some(text => /\bdd[/-]mm\b/i.test(text))) return true
  const dates = texts.flatMap(text => Array.from(text.matchAll(SLASHED)))
  const [first, second] = [1, 3].map(part => dates.some(date => Number(date[part]) > 12))
  return first === second ? !first && usual : first === true
}

/** With points the day stands first for every reader of dates. */
export const inOneOrder = (text: string, isDayFirst: boolean): string =>
  text.replace(SLASHED, isDayFirst ? '$1.$3.$4' : '$1/$3/$4')
