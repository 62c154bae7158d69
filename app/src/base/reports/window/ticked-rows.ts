// Ticking rows of a register, for what is done to all of them at once. With Shift, all from the last one ticked.
import { EXT } from '../../kernel/window/registry.ts'
import { render } from '../../kernel/window/screen.ts'
import { html } from '../../page/html.ts'
import type { Column } from '../../page/register.ts'

interface TickedRows<Row> {
  /** Also of rows that a filter hides. */
  ids: () => ReadonlySet<string>
  clear: () => void
  /** The first column of the register. */
  column: Column<Row>
  install: () => void
}

/** The rows from the last one ticked to this one, as they are shown; this one alone where the last is not. */
export function rangeTo(id: string, last: string, shown: readonly { id: string }[]): string[] {
  const ids = shown.map(row => row.id)
  const [from, to] = [ids.indexOf(last), ids.indexOf(id)]
  return from < 0 ? [id] : ids.slice(Math.min(from, to), Math.max(from, to) + 1)
}

/** `name` begins the names of its actions; `shown` answers the rows as the register lists them now. */
export function tickedRows<Row extends { id: string }>(
  name: string,
  shown: () => readonly Row[],
  nameOf: (row: Row) => string,
): TickedRows<Row> {
  let ids: ReadonlySet<string> = new Set()
  let last = ''
  const box = (action: string, label: string, ticked: boolean) =>
    html`<span class="tick-row" data-act="${action}"><input type="checkbox" aria-label="${label}" ${ticked && html`checked`}></span>`

  const change = (ticked: boolean, rows: Iterable<string>) => {
    const changed = new Set(rows)
    ids = ticked ? ids.union(changed) : ids.difference(changed)
    render()
  }

  return {
    ids: () => ids,
    clear() {
      ids = new Set()
    },
    column: {
      label: 'Selection',
      heading: () => box(`${name}-tick-all`, 'Tick all', shown().length > 0 && shown().every(({ id }) => ids.has(id))),
      cell: row => box(`${name}-tick`, `Tick ${nameOf(row)}`, ids.has(row.id)),
      width: 30,
    },
    install() {
      EXT.actions[`${name}-tick`] = (place, event) => {
        const id = place.closest('tr')?.dataset.id ?? ''
        change(!ids.has(id), (event as MouseEvent).shiftKey ? rangeTo(id, last, shown()) : [id])
        last = id
      }
      EXT.actions[`${name}-tick-all`] = () => {
        const all = shown().map(({ id }) => id)
        change(!all.every(id => ids.has(id)), all)
      }
    },
  }
}
