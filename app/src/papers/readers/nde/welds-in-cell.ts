// Reads a cell that names welds, with or without their drawing: "W-12", "PG-11-20016-01 / S08", "CX-04 W1".
import { weldsOfCell } from './weld-cell.ts'
import type { Log } from './weld-log.ts'
import { weldsAmongWords } from './welds-among-words.ts'

/** The drawing that it names beside its welds; empty text without one. */
export function placeIn(cell: string, log: Log): string {
  const mentions = log.index.mentions(cell).map(mention => mention.text)
  return mentions.join(', ') || (inShort(cell, log)?.place ?? '')
}

/** "CX-04 W1" on H-3101-CX-04, "4107-1 SW02" on PR-4107 sheet 1 */
function inShort(cell: string, log: Log): { place: string; weld: string } | undefined {
  // "004 / 14"
  const [, number = '', behind = ''] = /^(\d{3,}) ?\/ ?(\d{1,3})$/.exec(cell) ?? []
  if (number && log.index.named(number).places.size > 0 && log.has(behind, [number]))
    return { place: number, weld: behind }
  // "0317-S04", which the log has as S04
  const [, line = '', own = ''] = /^(\d{3,})-(\p{L}{1,3}-?\d{1,4}(?: ?-?R\d)?)$/u.exec(cell) ?? []
  if (line && log.index.named(line).places.size > 0 && log.writes(own, [line])) return { place: line, weld: own }
  // "03 W6" on HPS-1204-03
  const [, end = '', called = ''] = /^(0\d|\d{2}) (\p{L}{1,3}-?\d{1,3})$/u.exec(cell) ?? []
  const ending = new Set(end ? Array.from(log.index.named(end).places, ({ drawing }) => drawing) : [])
  if (ending.size === 1 && log.writes(called, [end])) return { place: end, weld: called }
  const [, place = '', weld = ''] =
    /^(?=\p{L}|\d{3,}-\d|\d{3,} ?\/)(\S*\d\S*)(?: ?\/ ?| [–-] | )(\p{L}{1,3}-?\d{1,4}(?:-\d)?(?: ?-?R\d)?)$/u.exec(
      cell,
    ) ?? []
  return place && log.index.named(place).places.size > 0 && log.hasNumber(weld) && !log.writes(place, [])
    ? { place, weld }
    : undefined
}

/** "9/J1" and "9 J1" are repairs of 9 in Hungary, "9K" in Finland, "9N" in Poland, and "11RW" was welded anew: the log knows the weld. */
function asRepair(token: string, isKnown: (token: string) => boolean): string {
  const [, old = ''] = /^(\S*\d[A-Z]?)(?:RW\d?|[/ ]J[1-3]|[JKN])$/.exec(token) ?? []
  return old && !isKnown(token) && isKnown(old) ? `${old}-R1` : token
}

export function weldsIn(cell: string, near: readonly string[], log: Log): string[] {
  const { prefixes, has, index } = log
  if (!cell || cell.length > 120) return []
  // "Flanges V-1, V-2, V-3"
  if (/\b(?:flanges|valves|gaskets)\b/i.test(cell) && !/\b(?:welds?|joints?|seams?)\b/i.test(cell)) return []
  const isKnown = (token: string) => has(token, near)
  // "1 – 6", "8 – 9 – 10"
  const [, from = '', to = ''] = /^(\d+) [–-] (\d+)$/.exec(cell) ?? []
  const isRange = from !== '' && Number(from) < Number(to) && isKnown(from) && isKnown(to)
  const written = cell.replace(/(?<=\d) ?[–-] ?(?=\d)/g, (mark, at: number) =>
    /^\d+(?: ?[–-] ?\d+){2,}$/.test(cell)
      ? ', '
      : isRange || ((/^\d+ ?[–-] ?\d+$/.test(cell) || RANGES.test(cell)) && !isKnown(cell))
        ? ' TO '
        : cell.slice(at, at + mark.length),
  )
  const mentions = index.mentions(cell)
  const [behind] = mentions.length === 1 ? [cell.slice(mentions[0]!.end).replace(/^[\s/,#–-]+|\s*\(.*\)$/g, '')] : ['']
  // "M07-5241 – SP02 – 05"
  const [spool = ''] = WITH_SPOOL.exec(behind!) ?? []
  const ofSpool = spool ? weldsOfCell(behind!.slice(spool.length), prefixes) : []
  const isThere = (token: string) => has(token, [mentions[0]!.text, ...near])
  if (ofSpool.length > 0 && ofSpool.every(isThere)) return ofSpool
  const ofPlace = behind ? weldsOfCell(behind, prefixes).map(token => asRepair(token, isThere)) : []
  // "N2-003 / L1" is no weld 3.
  if (ofPlace.length > 0 && ofPlace.every(isThere)) return ofPlace
  const short = mentions.length > 0 ? undefined : inShort(cell, log)
  if (short && log.has(short.weld, near)) return [short.weld]
  // "W-1/2/3"
  const slashed = /^\p{L}{1,4}-?\d{1,4}(?:\/\d{1,4})+$/u.test(cell)
    ? weldsOfCell(cell.replaceAll('/', ', '), prefixes)
    : []
  if (slashed.length > 1 && slashed.every(isKnown)) return slashed
  const repair = /^\d{1,3}[A-Z]? J[1-3]$/.test(cell) ? asRepair(cell, isKnown) : cell
  if (repair !== cell) return [repair]
  const tokens = weldsOfCell(written, prefixes).map(token => asRepair(token, isKnown))
  if (tokens.some(isKnown)) return tokens
  const rest = mentions.reduceRight((text, { start, end }) => `${text.slice(0, start)} ${text.slice(end)}`, cell)
  const among = weldsAmongWords(rest, isKnown)
  if (among.length > 0) return among
  if (isKnown(cell)) return [cell]
  // "FW 7 (after repair)", but "8 x 10 long"
  const isWeld = tokens.every(token => /^\p{L}/u.test(token) && log.hasNumber(token))
  return tokens.length < 2 && /\S \S+ \S/.test(cell) && !isWeld ? [] : tokens
}

/** "1, 3, 5-7" */
const RANGES = /^\d{1,3}(?: ?[–-] ?\d{1,3})?(?:(?: ?[,;&] ?| and )\d{1,3}(?: ?[–-] ?\d{1,3})?)+$/

/** "Weld W-1" between "Pipe" and "Elbow" */
export const CALLED_WELD = /^(?:weld|joint|seam) \S*\d/i

/** Whether it names welds of the log, and nothing else */
export function namesWelds(cell: string, log: Log): boolean {
  const welds = weldsOfCell(cell, log.prefixes)
  // "T14 B1", which the log writes as T14-B1
  const isOne = /^\p{L}{1,3}-?\d{1,3} \p{L}{1,3}\d{1,2}(?: R\d)?$/u.test(cell) && log.hasNumber(cell)
  return isOne || (welds.length > 0 && welds.every(log.hasNumber))
}

const WITH_SPOOL = /^(?:spool|sp?)[- ]?\d+ ?[–/-] ?(?=\S*\d)/i
const WITH_PLACE = /^\S*\d\S* ?[/–-]? ?\p{L}{1,3}-?\d{1,4}(?: ?-?R\d)?$/u

/** "LN-2205-3 / J12" */
export function namesPlacedWeld(cell: string, log: Log): boolean {
  if (!WITH_PLACE.test(cell) && !/ [–/-] sp?(?:ool)?[- ]?\d+ [–/-] \S*\d\S*(?: R\d)?$/i.test(cell)) return false
  const place = placeIn(cell, log)
  const welds = place && place !== cell ? weldsIn(cell, [place], log) : []
  return welds.length > 0 && welds.every(log.hasNumber)
}
