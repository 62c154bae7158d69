/*
 * Turns a document into findings, first from its tables and then from the text around them. A
 * workbook is read in two ways, by its sheets and by the tables of its layout, and the way whose
 * decided welds have the higher sum of ratings is kept. Lines that were a row of that way are held
 * back, the rest goes to resultsSpoken, and what it tells is added for welds that the tables leave
 * open. One matcher and one index of places serve these steps through the log.
 */
import type { ReadDocument } from '../../document.ts'
import { asPages } from '../../sheets/as-pages.ts'
import { cellsOf, tables } from '../../layout-tables.ts'
import { type Finding, settle } from '../findings.ts'
import { withFormsApart } from '../forms-apart.ts'
import { weldPrefixes } from '../known-welds.ts'
import { withTablesApart } from '../tables-apart.ts'
import { turnedTables } from './across.ts'
import { tableOf } from './book.ts'
import { legendIn } from './legend.ts'
import { placeIndex } from './places.ts'
import { type KnownWeld, weldMatcher } from './welds.ts'
import { resultsSpoken } from './spoken.ts'
import { type Log, weldsInTables } from './welded.ts'

const DECIDED = /Accept|Reject/

export function readWelds(document: Pick<ReadDocument, 'text' | 'layout' | 'sheets'>, known: readonly KnownWeld[]) {
  const { layout: written } = asPages(document)
  const layout = document.sheets ? written : written?.map(withTablesApart).map(withFormsApart)
  const index = placeIndex(known)
  const match = weldMatcher(known, index)
  const log: Log = {
    index,
    prefixes: weldPrefixes(known),
    has: (token, near) => match([{ token, near }])[0]!.weld !== undefined,
    writes: (token, near) => match.isWritten(token, near),
    find: named => match(named).map(({ weld }) => weld),
  }
  const legend = legendIn((layout ?? []).flatMap(({ lines }) => lines.map(line => cellsOf(line).map(cell => cell.s).join('   '))))
  const inBook = document.sheets?.flatMap((sheet, at) => tableOf(sheet, layout![at]!) ?? [])
  const ways = [...(inBook ? [inBook] : []), tables(layout)].map(found => {
    const said = weldsInTables([...turnedTables(layout, log), ...found], layout, log, legend)
    const welds = match(said)
    return { said, inTables: said.map((one, at): Finding => ({ ...one, weld: welds[at]!.weld, isListed: true })) }
  })
  const decidedIn = ({ said, inTables }: (typeof ways)[number]) => {
    // Keyed by weld, so one that fills three rows counts once, with the rating of its last decided
    // row. Otherwise a way could win by repeating itself.
    const sure = new Map(inTables.flatMap(({ weld, verdict }, at) => (weld && DECIDED.test(verdict) ? [[weld, said[at]!.rating]] : [])))
    return sure.values().reduce((sum, rating) => sum + rating, 0)
  }
  if ((globalThis as any).DEBUG) for (const { said, inTables } of ways) console.log('  way', said.slice(0, 2).map(one => `${one.token} near ${one.near.join(' || ')} sheet ${one.sheet} spool ${one.spool}`).join('; '), inTables.filter(one => one.weld).length)
  // The sort is stable: on equal sums the sheets win, as they stand first in `ways`. Without
  // sheets there is a single way.
  const { said, inTables } = ways.toSorted((one, other) => decidedIn(other) - decidedIn(one))[0]!
  // Lines are compared by identity, so `source` must be the very object that the layout holds.
  const rows = new Set(said.map(({ source }) => source))
  const lines = (layout ?? []).flatMap(({ lines }) => lines.filter(line => !rows.has(line)))
  const keyOf = ({ token, weld }: Pick<Finding, 'token' | 'weld'>) => weld?.id ?? token
  // Beside a column of results a blank cell leaves the weld open.
  const told = new Set(inTables.flatMap((one, at) => (one.verdict !== '' || said[at]!.hasResults ? keyOf(one) : [])))
  const spoken = resultsSpoken(
    lines,
    said.map((one, at) => ({ ...one, weld: inTables[at]!.weld })),
    log,
  ).filter(({ subject }) => !told.has(keyOf(subject)))
  return settle([
    ...inTables,
    ...spoken.map(({ subject: { token, weld }, verdict, line }): Finding => ({ token, weld, verdict, line, isListed: true })),
  ])
}
