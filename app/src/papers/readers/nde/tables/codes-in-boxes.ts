// A letterhead may list what the codes below it mean, each beside its meaning: "DNC   Does not comply", "A   ISO-0117".
import type { LayoutPage, PageLayout } from '../../document.ts'
import { cellsOf } from '../../layout-tables.ts'
import { headingInEnglish, wordsInEnglish } from '../other-languages.ts'
import type { Log } from '../weld-log.ts'
import { headingOf } from './column-kinds.ts'

/** "C   Complies" over "DNC   Does not comply – repair", wherever they stand in a letterhead */
export function pairsInBox({ lines }: LayoutPage): string[] {
  const all = lines.flatMap(line =>
    cellsOf(line).flatMap(({ s, grid }, at, cells) => {
      const next = cells[at + 1]
      const isPair = next?.grid?.table === grid?.table && CODE.test(s) && /\p{Ll}{3}/u.test(next?.s ?? '')
      return grid ? [{ s, grid, meaning: isPair ? next!.s : '' }] : []
    }),
  )
  const columns = Map.groupBy(all, ({ grid }) => [grid.table, ...grid.columns].join())
  return [...columns.values()].flatMap(cells => {
    const first = cells.findIndex(({ meaning }) => meaning)
    const codes = cells.slice(first, 1 + cells.findLastIndex(({ meaning }) => meaning))
    // Below "Result" they are results, with a remark beside each.
    const isOfTable = headingOf(headingInEnglish(cells[first - 1]?.s ?? '')).kind !== 'other'
    const areDistinct = new Set(codes.map(({ s }) => s)).size === codes.length
    return !isOfTable && areDistinct && codes.length > 1 && codes.every(({ meaning }) => meaning)
      ? codes.map(({ s, meaning }) => `${s} = ${meaning}`)
      : []
  })
}

/** "Result codes" over "1   Acceptable" and "2   Not acceptable" in one drawn cell */
export function codesTitled({ lines }: LayoutPage): string[] {
  const all = lines.flatMap(line => cellsOf(line).flatMap(({ s, grid }) => (grid ? [{ s, grid }] : [])))
  const boxes = Map.groupBy(all, ({ grid }) => [grid.table, ...grid.columns, ...grid.rows].join())
  return [...boxes.values()].flatMap(parts =>
    parts.length > 4 && CODES.test(wordsInEnglish(parts[0]!.s))
      ? parts.flatMap(({ s }, at) => {
          const meaning = parts[at + 1]?.s ?? ''
          return /^(?:\d|\p{Lu}{1,3}|[–-])$/u.test(s) && /\p{Ll}{3}/u.test(meaning) ? [`${s} = ${meaning}`] : []
        })
      : [],
  )
}
const CODES = /^(?:results? )?(?:codes?|key|legend)\b/i

/** "+   fulfilled   –   not fulfilled" far apart in one drawn cell */
export const listsInCells = ({ lines }: LayoutPage): string[] =>
  lines.flatMap(line => {
    const cells = Map.groupBy(cellsOf(line), ({ grid }) => (grid ? [grid.table, ...grid.columns].join() : ''))
    cells.delete('')
    return [...cells.values()].flatMap(parts =>
      parts.filter(({ s }) => /^[+○×✓✗–-]$/.test(s)).length > 1 ? [parts.map(({ s }) => s).join(' ')] : [],
    )
  })

const CODE = /^\/?\p{Lu}[\p{Lu}\d/]{0,3}$/u

/** "HS-1108 (items 1–6)" above the table: by "item 1", "item 2" … */
const drawingsByItem = (layout: PageLayout, { index }: Log): [string, string][] =>
  layout.flatMap(({ lines }) =>
    lines.flatMap(cellsOf).flatMap(({ s }) => {
      const [, name = '', from = '', to = from] =
        /^(.*\d.*?) ?\((?:items?|rows?|pos\.?) (\d+)(?: ?[–-] ?(\d+))?\)$/i.exec(s) ?? []
      if (!name || !index.named(name).places.size) return []
      const count = Math.min(MOST_ITEMS, Number(to) - Number(from) + 1)
      return Array.from({ length: Math.max(0, count) }, (_, at): [string, string] => [
        `item ${Number(from) + at}`,
        name,
      ])
    }),
  )

const MOST_ITEMS = 200

/** "A   HC-0117 Sheet 1" and "B   HC-0121" in a list above the table */
export function drawingsByCode(layout: PageLayout, log: Log): ReadonlyMap<string, string> {
  const { index } = log
  const lines = layout.flatMap(({ lines }) => lines.map(cellsOf))
  const codes = lines.flatMap(cells =>
    cells.flatMap(({ s }, at): [string, string][] => {
      // "A = 6"-PW-017 sht 1"
      const [, sign = '', meant = ''] = /^(\p{Lu}) ?= ?(.*\d{2}.*)$/u.exec(s) ?? []
      const [named] = sign ? index.mentions(meant) : []
      if (named && named.start < 4) return [[sign, named.text]]
      const [, code = ''] = /^(?:iso )?(\p{Lu}|\d{1,2})[.:)]?$/iu.exec(s) ?? []
      const [name = '', sheet = ''] = cells.slice(at + 1, at + 3).map(({ s }) => s)
      if (!code || !/\d{3}/.test(name)) return []
      const [mention] = index.mentions(
        // In "1   P-2207   2   P-2208" the 2 is the next code.
        /^\d/.test(code) ? name : /^\d{1,2}$/.test(sheet) ? `${name} sheet ${sheet}` : `${name}   ${sheet}`,
      )
      if (mention?.start === 0) return [[code, mention.text]]
      return !/\s/.test(name) && index.named(name).places.size > 0 ? [[code, name]] : []
    }),
  )
  const drawings = new Map(codes)
  // The rows of a table have numbers, too, and a drawing beside each.
  return new Map([
    ...(drawings.size > 1 && drawings.size === codes.length ? drawings : []),
    ...drawingsByItem(layout, log),
  ])
}
