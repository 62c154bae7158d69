// Finds what a text names of the log's drawings, sheets and spools.
import { sheetKey } from '../../../trade/weld-key.ts'
import { drawingOf, FIT, isOn, isOnAny, type Name, type Places, SHEET_NUMBER } from './drawing-names.ts'
import { bestOf, type NameSearch, wordsFrom } from './name-search.ts'
import { sheetBehindStroke, sheetsAt, withSheetsBehind } from './sheets-behind.ts'
import { groupsOf, type Line } from './word-groups.ts'

export interface Mention {
  words: readonly string[]
  fit: number
  isSpool: boolean
  places: Places
  /** Of no other sheet than the one named beside it. */
  isOnSheet: boolean
  start: number
  end: number
  /** The group behind it. */
  next: number
}

/** `sheet`: named beside the text, empty where a cell names a drawing without one, nothing in other texts. */
export function mentionsIn(
  text: string,
  search: NameSearch,
  isMeant: (mention: Mention, before?: Mention) => boolean,
  sheet?: string,
): Mention[] {
  // Most lines have nothing of any name.
  if (!text.match(search.word)?.some(search.hasWord)) return []
  const groups = groupsOf(text, search)
  const mentions: Mention[] = []
  for (let at = 0; at < groups.length; at++) {
    const mention = mentionAt({ text, groups }, at, search, sheet)
    if (!mention || !isMeant(mention, mentions.at(-1))) continue
    mentions.push(mention)
    at = mention.next - 1
  }
  return mentions
}

/** "6"-CWS-3104-B2A" is on VPCL-31-CWS-3104. */
const PIPE_CLASS = /^(?:[A-Z]{1,2}\d{1,3}[A-Z]{1,2}\d?|\d{2,3}[A-Z]{1,2}\d?)$/

function mentionAt(line: Line, at: number, search: NameSearch, sheetBeside?: string): Mention | undefined {
  const { groups } = line
  const { words, names, next, left, end } = wordsFrom(line, at, search)
  const { meant, fit } = bestOf(names, words, sheetBeside !== undefined)
  // "20114-1" is sheet 1 of HC-20114-B1A.
  const isSheet = left.length === 1 && /^\d{4,}$/.test(words.at(-1)!) && names.some(name => name.sheet === left[0])
  const spools = spoolsOn(meant, left, search.names)
  const isCut = left.length > 0 && !isSheet && !spools.length
  // "8"-HG-1203-A3A-IH" is J3-412-8"-HG-1203-A3A.
  const isLong =
    fit === FIT.piece &&
    words.some(word => /\d{3}/.test(word)) &&
    (words.length > 2 || (words.length > 1 && PIPE_CLASS.test(left[0] ?? '')))
  // "FW-100-004" is no sheet of FW-100-005.
  const isOther = isCut && fit === FIT.stem && /^\d+[A-Z]?$/.test(left[0]!)
  if (!meant.length || isOther || (isCut && fit < FIT.stem && !isLong)) return undefined
  const isWithSheet = meant.every(name => words.at(-1) === name.words.at(-1))
  const behindSlash = () => (sheetBeside === undefined ? undefined : sheetBehindStroke(groups, next, meant))
  const toldBehind = () => (isSheet ? { sheets: left, next } : (sheetsAt(line, next) ?? behindSlash()))
  const told = isCut || isWithSheet ? undefined : toldBehind()
  const onSheets = told ? meant.filter(isOnAny(told.sheets)) : meant
  const all =
    spools.length > 0
      ? { named: spools, next }
      : withSheetsBehind(line, told?.next ?? next, onSheets, search.names, told !== undefined)
  const isBeside = isOn(SHEET_NUMBER.exec(sheetKey(sheetBeside))?.[1])
  // What stands beside the weld goes before the heading.
  const beside = (sheetBeside && !all.named.some(isBeside) ? meant : all.named).filter(isBeside)
  const named = (told || isWithSheet) && !beside.length ? all.named : beside
  return {
    words,
    fit,
    isSpool: meant.every(name => name.isSpool),
    places: new Set(named.flatMap(name => [...name.places])),
    isOnSheet: beside.length > 0,
    start: groups[at]!.start,
    end: (isCut && end) || groups[all.next - 1]!.ends.at(-1)!,
    next: all.next,
  }
}

/** "PG-6021-01A" is spool 01A of that line. */
function spoolsOn(meant: readonly Name[], left: readonly string[], names: readonly Name[]): readonly Name[] {
  const drawings = new Set(meant.flatMap(({ places }) => Array.from(places, drawingOf)))
  const isSpool = ({ isSpool, words, places }: Name) =>
    isSpool && words.join() === left.join() && places.values().some(place => drawings.has(drawingOf(place)))
  return left.length > 0 ? names.filter(isSpool) : []
}
