// Corrects a value that was read from a specification, or settles one on which its clauses differ. What the project is
// compared with, and what an inspection plan says, follows.
import { isSame } from '../../../base/kernel/common/changes.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import type { FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { closeModal } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { num } from '../../../trade/typed-values.ts'
import type { SingleValue, Source, SpecRecord, ValueKey } from '../common/records.ts'
import { SINGLE_VALUES, setSingleValue, singleValue } from '../common/single-value-fields.ts'
import { openSpec, specView } from './spec-state.ts'

/**
 * What a form gives back: text for every field, also for those that hold numbers. The conversion
 * happens once the form is accepted.
 */
type Typed = Record<string, string>
type ListName = 'nde' | 'certs' | 'notices'

/**
 * The name in "amount" is the field that must hold a number and is stored as one. Certificates
 * have none, so their form is accepted without a check. Each field's key is the property of the
 * entry that it fills, as the answers are assigned straight onto the entry.
 */
const FORMS: Readonly<Record<ListName, { title: string; amount?: string; fields: readonly FieldDef<Typed>[] }>> = {
  nde: {
    title: 'NDE extent',
    amount: 'pct',
    fields: [
      { k: 'pct', label: 'Percentage' },
      { k: 'method', label: 'Method', type: 'select', options: ['RT', 'UT', 'RT/UT', 'MT', 'PT', 'MT/PT', 'NDE'] },
      { k: 'lineClass', label: 'Line class', hint: 'empty: every class' },
      { k: 'joints', label: 'Welds', list: ['butt', 'socket', 'fillet', 'branch'], holdsSeveral: true },
      { k: 'service', label: 'Service', full: true },
    ],
  },
  certs: {
    title: 'Certification',
    fields: [
      { k: 'role', label: 'Role' },
      { k: 'cert', label: 'Certificate' },
    ],
  },
  notices: {
    title: 'Notice period',
    amount: 'value',
    fields: [
      { k: 'value', label: 'Time' },
      { k: 'unit', label: 'Unit', type: 'select', options: ['hours', 'days', 'working days'] },
      {
        k: 'for',
        label: 'For',
        type: 'select',
        options: ['Pressure tests', 'Hold and witness points', 'Notification'],
      },
    ],
  },
}

/**
 * Without a key there is nothing to correct, and no button is drawn. The key is either the name of
 * a single value or a list with a position, such as "nde:2".
 */
export const correctButton = (value: ValueKey | undefined, label = 'Correct'): Html | '' =>
  value ? html`<button class="link" data-act="spec-correct" data-v="${value}">${label}</button>` : ''

/** Each sentence once, also where it sets several values. */
function asWritten(sources: readonly Source[]): Html {
  // Clause and page are part of what is compared, so the same words on two pages show twice. An
  // empty clause leaves only the page.
  const texts = sources.map(({ clause, page, text }) => `${clause && `§${clause}, `}page ${page}: ${text}`)
  return html`${[...new Set(texts)].map(text => html`<p class="muted">${text}</p>`)}`
}

/**
 * The colon alone tells the two sorts of key apart, so the name of a single value must not contain
 * one.
 */
const isOfList = (key: string): key is `${ListName}:${number}` => key.includes(':')

async function correct({ dataset }: HTMLElement): Promise<void> {
  const spec = openSpec()
  const key = dataset.v as ValueKey
  if (!spec) return
  if (isOfList(key)) await correctEntry(spec, key)
  else await settleValues(spec, key === 'hydro' ? ['hydro', 'hold'] : [key])
}

/** Numbers with their units in the labels; empty, a value stays open. */
async function settleValues({ values }: SpecRecord, all: readonly SingleValue[]): Promise<void> {
  const said = all.flatMap(at => values.said?.[at] ?? [])
  const typed = await askFields<Typed>({
    title: SINGLE_VALUES[all[0]!].item,
    fields: all.map(at => ({
      k: at,
      label: `${SINGLE_VALUES[at].item} (${SINGLE_VALUES[at].unit.trim()})`,
      list: [...new Set(values.said?.[at]?.map(({ value }) => String(value)))],
    })),
    values: Object.fromEntries(all.map(at => [at, String(singleValue(values, at) ?? '')])),
    // An empty field passes, since it means that the value stays open. Any other text must be
    // readable as a number.
    check: typed => Object.fromEntries(all.map(at => [at, typed[at] && isNoNumber(typed[at])])),
    extra: asWritten(said),
  })
  // Asked again after the dialog, because the record may have changed or been closed while the
  // form stood open. The answers are written to this one and not to the record from which the form
  // was filled.
  const spec = openSpec()
  if (!typed || !spec) return
  for (const at of all) {
    const value = num(typed[at])
    setSingleValue(spec.values, at, value)
    // The clause follows the chosen number. If clause 5.1 says 150 and clause 7.2 says 125, typing
    // 125 records 7.2. A number that no clause states, such as 130, keeps the clause recorded
    // before.
    spec.values.at[at] = said.find(other => other.value === value)?.clause ?? spec.values.at[at]
  }
  save(spec)
}

/** By what it says, as a colleague may have removed another before it. */
let opened: { list: ListName; entry: Source } | undefined

async function correctEntry({ values }: SpecRecord, key: `${ListName}:${number}`): Promise<void> {
  const [list, at] = key.split(':') as [ListName, string]
  const entry = values[list][Number(at)]
  if (!entry) return
  // Set before the form opens, because the Remove button in it runs as a separate action and has
  // no other way to learn which entry is meant.
  opened = { list, entry }
  const { title, amount, fields } = FORMS[list]
  const typed = await askFields<Typed>({
    title,
    fields,
    values: Object.fromEntries(fields.map(({ k }) => [k, String((entry as unknown as Typed)[k] ?? '')])),
    check: typed => (amount ? { [amount]: isNoAmount(typed[amount], list) } : undefined),
    extra: asWritten([entry]),
    apart: html`<button class="button danger apart" data-act="spec-no-value">Remove</button>`,
  })
  const spec = openSpec()
  if (!typed || !spec) return
  // Compared by content, since the position in the key may point to another entry by now. Without
  // an equal entry nothing is saved.
  const now = spec.values[list].find(other => isSame(other, entry))
  if (!now) return toast('A colleague changed this value meanwhile')
  // Commas and slashes both separate welds, so "butt/socket , fillet" becomes "butt, socket,
  // fillet". Forms without this field give undefined, and the entry then gets no such property.
  const joints = typed.joints?.split(/\s*[,/]\s*/).join(', ')
  // The order matters: the typed texts go in first, then the number replaces its own text, so "10"
  // is stored as 10. Parts that are undefined or false are ignored by the assignment.
  Object.assign(now, typed, amount && { [amount]: num(typed[amount]) }, joints !== undefined && { joints })
  save(spec)
}

const isNoNumber = (typed: string | undefined): string | undefined =>
  num(typed) === undefined ? 'Enter a number' : undefined

/**
 * Here an empty amount is refused, unlike in the form for single values: an entry that states no
 * amount has to be removed instead. An extent of 100 is accepted and 101 is not.
 */
const isNoAmount = (typed: string | undefined, list: ListName): string | undefined =>
  isNoNumber(typed) ?? (list === 'nde' && num(typed)! > 100 ? 'More than all welds' : undefined)

function remove(): void {
  const spec = openSpec()
  closeModal()
  if (!spec || !opened) return
  const { list, entry } = opened
  // Taken before the list changes, so that the undo offered below has the entry to bring back.
  takeUndo('Value removed')
  // Every entry equal to the opened one goes, so exact duplicates disappear together. The list is
  // replaced by a new one and not changed in place.
  Object.assign(spec.values, { [list]: spec.values[list].filter(other => !isSame(other, entry)) })
  save(spec)
  showUndo('Removed: the specification does not say this')
}

function save(spec: SpecRecord): void {
  // Proposals held in the view may rest on the former values, so they are dropped before the
  // commit. Each way of changing a value here ends in this method for that reason.
  specView.proposals = undefined
  commit(spec)
}

export function installCorrectValue(): void {
  EXT.actions['spec-correct'] = correct
  EXT.actions['spec-no-value'] = remove
}
