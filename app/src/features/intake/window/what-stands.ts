// What is on record now, beside each value of a document that differs from it: nobody overwrites a value unseen.
import { readAt } from '../../../base/kernel/common/field-path.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { Choice } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { ReviewItem } from './review-card.ts'

/** A record as it stands, and as the save would leave it. Their values are named as in the review. */
export interface Change<Values extends object = object> {
  before: Values
  after: Values
}

/** "was 0.5" where the save replaces it, "stays 0.5" where it is kept whatever the document says. */
export function whatStands(
  { before, after }: Change,
  key: string,
  read: string,
  choices: readonly Choice[] = [],
): Html | '' {
  const [stored, saved] = [before, after].map(record => String(readAt(record, key) ?? '').trim())
  if (!stored || stored === read.trim()) return ''
  const name = choices.find(choice => typeof choice !== 'string' && choice[0] === stored)?.[1] ?? stored
  return stored === saved ? html`<small class="muted">stays ${name}</small>` : html`<small>was ${name}</small>`
}

/** What the save does to the records: "updates WPS-7", or "new WPS". */
export const updatesOrAdds = (change: Change | undefined, updates: string, adds: string): Html =>
  change ? html`<span class="tag">${updates}</span>` : html`<span class="tag good">${adds}</span>`

/**
 * What `store` makes of the record that has the item's name, tried on copies. Of several papers of one record, each
 * comes after those above it. `nameOf`: what the register compares.
 */
export function changeBy<Key extends string, Item extends ReviewItem<Record<Key, string>>, Stored extends object>(
  items: readonly Item[],
  at: number,
  key: Key,
  records: readonly (Stored & Record<Key, string>)[],
  store: (item: Item, records: (Stored & Record<Key, string>)[]) => unknown,
  nameOf = nameKey,
): Change<Stored> | undefined {
  const item = items[at]!
  const name = nameOf(item.data[key])
  if (!name) return undefined
  const copies = structuredClone(records.filter(record => nameOf(record[key]) === name))
  for (const earlier of items.slice(0, at))
    if (earlier.include && nameOf(earlier.data[key]) === name) store(earlier, copies)
  const [before] = structuredClone(copies)
  store(item, copies)
  return before && { before, after: copies[0]! }
}

/** Several records as one: "GTAW-1, SMAW-4" where their values differ. */
export function together(records: readonly object[]): object {
  const keys = new Set(records.flatMap(record => Object.keys(record)))
  const valuesOf = (key: string) => new Set(records.map(record => (record as Record<string, unknown>)[key]))
  return Object.fromEntries([...keys].map(key => [key, [...valuesOf(key)].filter(Boolean).join(', ')]))
}
