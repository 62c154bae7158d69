// Names the columns of a table by the labels of its header: a label over several others heads a group, one over a
// single label is its first word, and those beside a group stand at its top, middle or foot.
import { isUnit } from './cell-kinds.ts'
import type { LayoutCell } from './document.ts'
import { monthOf } from './sheets/dates.ts'

export interface LayoutColumn {
  /** Joined from all header lines: "Fit-Up Date". */
  label: string
  x0: number
  x1: number
  /** The label over a group of columns: "Fit-Up". */
  parent?: string
  /** Those of a drawn table that it takes. */
  drawn?: { table: number; columns: [first: number, last: number] }
}

/** Names the columns: of each line its labels go under those of the lines above. */
export function columnsOf(header: LayoutCell[][], isWhole = true): LayoutColumn[] {
  const [first = [], ...others] = header
  const last = others.findLastIndex(cells => !cells.every(cell => isUnit(cell.s)))
  return others.reduce((above, cells, at) => joinLine(above, cells, isWhole && at === last), first.map(column))
}

const column = ({ s, x0, x1 }: LayoutCell): LayoutColumn => ({ label: s, x0, x1 })

function joinLine(above: LayoutColumn[], cells: LayoutCell[], isLast: boolean): LayoutColumn[] {
  const heads = headsAbove(above, cells, isLast)
  const joined = above.flatMap((head): LayoutColumn[] => {
    const under = cells.filter((_, at) => heads[at] === head)
    const [only, ...others] = under
    if (!only) return [head]
    const label = (cell: LayoutCell) => `${head.label} ${cell.s}`
    if (others.length) return under.map(cell => ({ ...column(cell), label: label(cell), parent: head.label }))
    const edges = { x0: Math.min(head.x0, only.x0), x1: Math.max(head.x1, only.x1) }
    // A wide label must not take the values of the column beside it.
    const isWide = cells.some(cell => cell !== only && overlap(cell, edges))
    return [{ ...head, label: label(only), x0: isWide ? only.x0 : edges.x0, x1: isWide ? only.x1 : edges.x1 }]
  })
  const alone = cells.filter((_, at) => !heads[at]).map(column)
  return [...joined, ...alone].sort((a, b) => a.x0 - b.x0)
}

/** The label above each label of a line; nothing for one that begins a column of its own. */
function headsAbove(above: LayoutColumn[], cells: LayoutCell[], isLast: boolean): (LayoutColumn | undefined)[] {
  if (cells.every(cell => isUnit(cell.s))) return cells.map(cell => nearest(above, cell))
  // Only the last line can hold the columns of a group; those before stand between the wrapped words beside them.
  return isLast ? headsOfLast(above, cells) : cells.map(cell => above.find(head => overlap(head, cell)))
}

const nearest = (above: LayoutColumn[], cell: LayoutCell): LayoutColumn | undefined =>
  above.toSorted((a, b) => gap(a, cell) - gap(b, cell) || distance(a, cell) - distance(b, cell))[0]

const MOST_IN_GROUPS = 40

function headsOfLast(above: LayoutColumn[], cells: LayoutCell[]): (LayoutColumn | undefined)[] {
  const years = above.filter(head => isYear({ s: head.label }))
  const months = cells.filter(cell => monthOf(cell.s))
  if (months.length < 2) return headsOfLabels(above, cells)
  // A month has no label above it but its year.
  const ofMonths = share(years, months) ?? []
  const others = cells.filter(cell => !months.includes(cell))
  const ofOthers = headsOfLabels(
    above.filter(head => !years.includes(head)),
    others,
  )
  return cells.map(cell => (months.includes(cell) ? ofMonths[months.indexOf(cell)] : ofOthers[others.indexOf(cell)]))
}

function headsOfLabels(above: LayoutColumn[], cells: LayoutCell[]): (LayoutColumn | undefined)[] {
  const direct = cells.map(cell => above.find(head => overlap(head, cell)))
  const free = above.filter(head => !direct.includes(head))
  const alone = cells.filter((_, at) => !direct[at])
  if (!alone.length || cells.length > MOST_IN_GROUPS || above.length > MOST_IN_GROUPS) return direct

  // Labels beside a group stand at its top or at its foot: the first of them tells.
  const standHigh = free.length > 0 && free[0]!.x0 < alone[0]!.x0
  if (standHigh) return withoutStrays(share(above, cells) ?? direct, cells)
  const heads = cells.map(
    (_, at) => direct[at] ?? above.find(head => isBetween(head, cells, at)) ?? pairedHead(cells, direct, at),
  )
  // "Date  Result  Report  Date  Result  Report": each label above heads its own ones.
  const isRepeated = cells.map(({ s }, at) => cells.some((other, place) => place !== at && other.s === s))
  const [from, to] = [isRepeated.indexOf(true), isRepeated.lastIndexOf(true) + 1]
  if (from === -1) return heads
  const part = cells.slice(from, to)
  const over = above.filter(head => overlap(head, { x0: part[0]!.x0, x1: part.at(-1)!.x1 }))
  return over.length < 2 ? heads : heads.toSpliced(from, to - from, ...(share(over, part) ?? part.map(() => undefined)))
}

/** A group has several columns: a label that is alone, and beside all others, stands low over a column of its own. */
const withoutStrays = (heads: (LayoutColumn | undefined)[], cells: LayoutCell[]): (LayoutColumn | undefined)[] =>
  heads.map((head, at) => {
    const isAlone = heads.indexOf(head) === heads.lastIndexOf(head)
    return head && isAlone && gap(head, cells[at]!) > 0 ? undefined : head
  })

/** Of "Accept  Reject" under one label, either may be the one that it overlaps. */
const pairedHead = (cells: LayoutCell[], heads: (LayoutColumn | undefined)[], at: number): LayoutColumn | undefined =>
  isPair(cells[at], cells[at + 1]) ? heads[at + 1] : isPair(cells[at - 1], cells[at]) ? heads[at - 1] : undefined

/** A narrow label over the gap between its two columns. */
function isBetween(head: LayoutColumn, cells: LayoutCell[], at: number): boolean {
  const right = cells.findIndex(cell => cell.x0 >= middle(head))
  if (right < 1 || (at !== right && at !== right - 1)) return false
  return distance(head, { x0: cells[right - 1]!.x0, x1: cells[right]!.x1 }) <= 10
}

/** Gives every label a head above it, in their order, so that each head stands over the middle or the left of its group. */
function share(heads: LayoutColumn[], cells: LayoutCell[]): LayoutColumn[] | undefined {
  interface Way {
    cost: number
    heads: LayoutColumn[]
  }
  // ways[n]: the best way to give heads to the first n labels.
  let ways: (Way | undefined)[] = [{ cost: 0, heads: [] }]
  for (const [place, head] of heads.entries()) {
    // No group reaches under its neighbour's head.
    const from = (heads[place - 1]?.x1 ?? Number.NEGATIVE_INFINITY) - 5
    const to = (heads[place + 1]?.x0 ?? Number.POSITIVE_INFINITY) + 5
    const next = ways.slice()
    ways.forEach((way, first) => {
      if (!way || (cells[first]?.x0 ?? 0) < from) return
      for (let end = first + 1; end <= cells.length && cells[end - 1]!.x1 <= to; end++) {
        if (isPair(cells[end - 1], cells[end])) continue
        const span = { x0: cells[first]!.x0, x1: cells[end - 1]!.x1 }
        const cost = way.cost + gap(head, span) + Math.min(distance(head, span), Math.abs(head.x0 - span.x0))
        if (cost >= (next[end]?.cost ?? Number.POSITIVE_INFINITY)) continue
        next[end] = { cost, heads: [...way.heads, ...Array.from({ length: end - first }, () => head)] }
      }
    })
    ways = next
  }
  return ways[cells.length]?.heads
}

type Edges = Pick<LayoutColumn, 'x0' | 'x1'>

const middle = ({ x0, x1 }: Edges) => (x0 + x1) / 2
export const distance = (a: Edges, b: Edges) => Math.abs(middle(a) - middle(b))
const gap = (a: Edges, b: Edges) => Math.max(0, a.x0 - b.x1, b.x0 - a.x1)

/** A label may reach a little over its neighbour's column. */
export const overlap = (a: Edges, b: Edges) =>
  Math.min(a.x1, b.x1) - Math.max(a.x0, b.x0) > Math.min(5, (a.x1 - a.x0) / 2, (b.x1 - b.x0) / 2)

/** Left, centre or right edges stand above each other; a character is some 5 points wide. */
export const isAligned = (a: LayoutCell, b: LayoutCell, tolerance = 6) =>
  Math.min(Math.abs(a.x0 - b.x0), Math.abs(a.x1 - b.x1), Math.abs(middle(a) - middle(b))) <= tolerance

/** Two columns to be ticked: "Accept  Reject", "Yes  No". */
export const YES = /^(?:a|acc[a-z]*|yes|y|s|sat[a-z]*|pass|ok|c|e)\.?$/i
export const NO =
  /^(?:r|rej[a-z]*|no|n|u|unsat[a-z]*|fail|ng|nc|nok|na|ne|rep[a-z]*|(?:un|not |non[- ]?)acc[a-z]*)\.?$/i

export const isPair = (cell: Pick<LayoutCell, 's'> | undefined, next: Pick<LayoutCell, 's'> | undefined): boolean =>
  YES.test(cell?.s ?? '') && NO.test(next?.s ?? '')

/** Years stand over their months. */
export const isYear = ({ s }: { s: string }) => /^(?:19|20)\d\d$/.test(s)
