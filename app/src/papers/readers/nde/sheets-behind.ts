// Finds the sheets that a text names behind a drawing.
import { type Name, SHEET_NUMBER, SHEET_WORD } from './drawing-names.ts'
import type { Group, Line } from './word-groups.ts'

/** "SHT. 2 of 3", "Blatt 2", "SH2", "/ Sht 2", "Sh. 1-2" */
export function sheetsAt({ text, groups }: Line, at: number): { sheets: string[]; next: number } | undefined {
  if (groups[at]?.isApart && !groups[at].isBehindStroke) return undefined
  const [words = [], others = []] = groups.slice(at, at + 2).map(group => group.words)
  const isAlone = words.length === 1 && SHEET_WORD.test(words[0]!)
  const [first, last] = isAlone ? others : words.slice(1)
  const told = (isAlone ? [words[0], first?.replace(/^S(?=\d)/, '')] : words.slice(0, 2)).join(' ')
  const sheet = /^\d/.test(told) ? undefined : SHEET_NUMBER.exec(told)?.[1]
  const next = at + (isAlone ? 2 : 1)
  if (!sheet) return undefined
  // "Sh. 1/3" is the first of three.
  const isOfSeveral = /\d\/\d/.test(text.slice(groups[at]!.start, groups[next - 1]!.ends.at(-1)))
  const isRange = isAlone && !isOfSeveral && /^\d{1,2}$/.test(last ?? '') && Number(last) > Number(sheet)
  return { sheets: isRange ? [sheet, last!] : [sheet], next }
}

/** "14-GL-30021 / 01" and "14-GL-30021 – 1", where the log has several sheets of it */
export function sheetBehindStroke(groups: readonly Group[], at: number, before: readonly Name[]) {
  const [sheet = '', other] = groups[at]?.words ?? []
  const isSheet = groups[at]?.isBehindStroke && !other && before.some(name => name.sheet === sheet)
  return isSheet ? { sheets: [sheet], next: at + 1 } : undefined
}

/** The names with those of all sheets that are listed behind them, and the group behind the last. */
export function withSheetsBehind(
  { groups, text }: Line,
  at: number,
  named: readonly Name[],
  names: readonly Name[],
  isBehindSheet: boolean,
): { named: readonly Name[]; next: number } {
  const listed = listedWord(groups, at)
  const isSheet = listed && !isWeldBehindDrawing(text, groups[at - 1]!, listed.group)
  const others = isSheet ? otherSheets(listed.group.words[0]!, named, names, isBehindSheet) : []
  if (others.length > 0)
    return withSheetsBehind({ groups, text }, listed!.next, [...named, ...others], names, isBehindSheet)
  const isOfSeveral = groups[at]?.words.join() === 'OF' && /^\d+$/.test(groups[at + 1]?.words.join() ?? '')
  return { named, next: isOfSeveral ? at + 2 : at }
}

/** "P-1203-SH1 & SH2", "P-1203-F1, F2": the last word is that of another sheet. */
function otherSheets(word: string, before: readonly Name[], names: readonly Name[], isBehindSheet: boolean) {
  // "Blatt 1 und 2" are B1 and B2.
  const isSheet = ({ words, sheet }: Name) => words.at(-1) === word || (isBehindSheet && sheet === word)
  const stemOf = ({ words }: Name) => words.slice(0, -1).join()
  const stems = new Set(before.map(stemOf))
  return names.filter(name => isSheet(name) && stems.has(stemOf(name)))
}

/** A lone word that goes on with a list: ", F2", "& SH2", ", Blatt 05". In "P-204-1   2" the last is the revision. */
function listedWord(groups: readonly Group[], at: number): { group: Group; next: number } | undefined {
  const first = groups[at]
  const isJoined = JOINED.test(first?.words.join() ?? '')
  if (!first || first.isBehindGap || !(isJoined || first.isApart || first.isBehindComma)) return undefined
  const from = at + (isJoined ? 1 : 0)
  const isTold = SHEET_WORD.test(groups[from]?.words.join() ?? '') && groups[from + 1] !== undefined
  const next = from + (isTold ? 2 : 1)
  const group = groups[next - 1]
  return group?.words.length === 1 ? { group, next } : undefined
}

const JOINED = /^(?:AND|YES|ET|UND|Y|E|EN|OCH|OG|A|I|SI|ȘI|VE|JA|TO|THRU|及び|および|和|및)$/

/** "LAB20-001 / 3" is its weld 3. */
const isWeldBehindDrawing = (text: string, drawing: Group, { start, ends }: Group): boolean =>
  /(?<!\d)0+[1-9]\d*$/.test(text.slice(0, drawing.ends.at(-1))) && /^[1-9]$/.test(text.slice(start, ends[0]))
