import type { LayoutCell, LayoutLine, PageLayout } from '../document.ts'

const WIDTH = 60
const HEIGHT = 12

/**
 * A page with tables as the lines between their cells part them: "Weld | Film | Result". "^" goes on with the cell above and
 * "<" with the one to the left; a blank line parts two tables, and a line without "|" stands in none.
 */
export function drawn(text: string): PageLayout {
  let y = 800
  const lines = text.split(/\n\s*\n/).flatMap((block, table) => {
    const rows = block.split('\n').map(line => line.split('|').map(cell => cell.trim()))
    const cells = rows.map((): LayoutCell[] => [])
    for (const [row, texts] of rows.entries())
      for (const [column, s] of texts.entries()) {
        if (!s || s === '^' || s === '<') continue
        const last = column + countWhile(texts.slice(column + 1), other => other === '<')
        const foot = row + countWhile(rows.slice(row + 1), below => below[column] === '^')
        const edges = { x0: column * WIDTH + 2, x1: (last + 1) * WIDTH - 2 }
        // A text stands in the middle of its cell.
        cells[Math.floor((row + foot) / 2)]!.push(
          texts.length === 1
            ? { s, ...edges }
            : { s, ...edges, grid: { table, columns: [column, last], rows: [row, foot] } },
        )
      }
    return cells.map((own): LayoutLine => {
      own.sort((a, b) => a.x0 - b.x0)
      y -= HEIGHT
      return { text: own.map(({ s }) => s).join('   '), cells: own, y, ...(own.some(({ grid }) => grid) && { table }) }
    })
  })
  return [{ page: 1, lines }]
}

function countWhile<Value>(all: readonly Value[], fits: (value: Value) => boolean): number {
  const end = all.findIndex(value => !fits(value))
  return end === -1 ? all.length : end
}
