// Forms of welding procedures, checked before they join the WPS register.
import { plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { parseWPS, type WpsFormResult } from '../../../papers/readers/forms/wps.ts'
import { missingIn } from '../../../papers/readers/found.ts'
import type { WpsRecord } from '../../welding/common/records.ts'
import { lengthLabel, withLimits } from '../../welding/window/size-unit.ts'
import type { SortedDocument } from '../common/channels.ts'
import { upsertWps } from '../common/register-entries.ts'
import { eachForm } from './each-form.ts'
import { registers } from './import-kinds.ts'
import { takeDocuments } from './kinds.ts'
import { closeReview, counted, type Problem, review } from './review.ts'
import { type ReviewItem, reviewCard, reviewField } from './review-card.ts'
import { type Change, changeBy, updatesOrAdds } from './what-stands.ts'

/**
 * Shown above the review of welders' tests as well, so the wording must fit both kinds of form.
 */
export const INTRO =
  'These values were read from the files. Check each one against its form before saving — fields marked “not found” need filling in. A copy of each file is kept with the record.'

/** "2 forms still need a WPS number" */
export const needs = (count: number, what: string): string =>
  `${plural(count, 'form still needs', 'forms still need')} a ${what}`

/**
 * What the reader says about its own success is left out. It goes into `missing` and `include` of
 * the item and must not reach the register.
 */
type Wps = Omit<WpsFormResult, 'found' | 'empty'>
type WpsItem = ReviewItem<Wps>

/**
 * Built at each call, since the labels of the two thickness fields depend on the unit shown.
 */
const wpsFields = (): [key: keyof Wps, label: string][] => [
  ['number', 'WPS no.'],
  ['revision', 'Rev'],
  ['process', 'Process'],
  ['pNos', 'P-Nos'],
  ['thkMin', lengthLabel('Min thk (in)')],
  ['thkMax', lengthLabel('Max thk (in)')],
  ['diaQual', 'Diameter qualified'],
  ['fNo', 'F-No'],
  ['positions', 'Positions'],
  ['basis', 'Qualified by'],
  ['pqr', 'PQR / SWPS'],
]
/**
 * These go through withLimits twice, with 'show' on the way into the review and with 'read' before
 * storing. A limit missing here would skip both steps.
 */
const LIMITS = ['thkMin', 'thkMax', 'diaQual'] as const

/** Left open, it stays as it is in the register, or is a PQR. */
const BASES = [['', '—'], 'PQR', 'SWPS', 'Prequalified'] as const
/**
 * Shown folded up below the main fields, and opened if the form gave a value for at least one of
 * them.
 */
const MORE_OF_WPS: [key: keyof Wps, label: string][] = [
  ['fillers', 'Filler (AWS class)'],
  ['preheat', 'Min. preheat (°F)'],
  ['pwht', 'PWHT'],
  ['code', 'Code'],
]

/**
 * Ends only when the review has ended, which takeGroup awaits before it counts the documents off.
 */
async function reviewWps(documents: readonly SortedDocument[]): Promise<void> {
  const items = await eachForm(documents, 'wps', (document, { text, page }): WpsItem => {
    // The rest, `read`, holds just the values that can be edited and stored.
    const { found, empty, ...read } = parseWPS(text)
    // A blank form must not hold up the others.
    const missing = missingIn(found)
    // A prequalified procedure rests on no test record, so an empty PQR field is nothing to fill
    // in.
    if (read.basis === 'Prequalified') missing.delete('pqr')
    // By ASME IX a procedure is for all diameters, and need not say so.
    if (read.code.startsWith('ASME')) missing.delete('diaQual')
    return { document, page, include: !empty, data: withLimits('show', read, ...LIMITS), missing }
  })
  await review<WpsItem>({
    title: () => `Review WPS forms (${items.length})`,
    intro: INTRO,
    items,
    // The comparison is made with the number as it stands in the field now. If the user corrects
    // it, the card shows the values of the other record, or none if the number is new.
    card: (item, at) => wpsCard(item, at, changeBy(items, at, 'number', db.wps, storeWps)),
    saveLabel: () => `Save ${counted(items)} WPS`,
    save: saveWps,
  })
}

/** `wps` are those of its number, or all. */
const storeWps = ({ data, document }: WpsItem, wps: WpsRecord[]) =>
  upsertWps(
    { ...withLimits('read', data, ...LIMITS), doc: document.stored, docName: document.file, source: document.file },
    { ...registers(), wps },
  )

/**
 * Without a `change` the number is not on record: the tag says "new WPS" and no field has a note
 * beside it.
 */
function wpsCard(item: WpsItem, at: number, change: Change | undefined): Html {
  const { data } = item
  // Only the basis is picked from a list. The list is also what whatStands looks the stored value
  // up in, to show its label.
  const field = ([key, label]: [key: keyof Wps, label: string]) =>
    reviewField(item, at, key, label, { change, choices: key === 'basis' ? BASES : undefined })
  return reviewCard(
    item,
    at,
    data.number,
    data.number.trim() && updatesOrAdds(change, `updates ${data.number}`, 'new WPS'),
    html`<div class="fields">${wpsFields().map(field)}</div>
      <details ${MORE_OF_WPS.some(([key]) => data[key]) && html`open`}><summary>Also read from the form</summary>
        <div class="fields">${MORE_OF_WPS.map(field)}</div></details>`,
  )
}

/**
 * A number of nothing but spaces counts as missing, because records are found by it. The check
 * covers all forms before the first is stored, so there is no save of just some of them.
 */
function saveWps(items: WpsItem[]): Problem<WpsItem> | undefined {
  const [nameless, ...others] = items.filter(({ data }) => !data.number.trim())
  if (nameless) return { item: nameless, key: 'number', text: needs(1 + others.length, 'WPS number') }
  // Has to come before storeWps, which changes db.wps itself.
  takeUndo('WPS forms')
  // Stored in the order of the cards, so of two forms with one number the later updates what the
  // earlier one left.
  const saved = items.map(item => storeWps(item, db.wps))
  // Whatever was not added is reported as updated: of two forms, one for a new number and one for
  // a known one, the message says "1 added, 1 updated".
  const added = saved.filter(({ outcome }) => outcome === 'added').length
  closeReview()
  // A result without a record is dropped from what is committed.
  commit(saved.flatMap(({ record }) => record ?? []))
  go('wps')
  showUndo(`WPS: ${added} added, ${saved.length - added} updated`)
  // No problem to report, so the review does not send the user back to a field.
  return undefined
}

/**
 * These forms share the first place with the welders' tests when a drop is sorted, so both come up
 * before certificates.
 */
export function installWpsReview(): void {
  takeDocuments('wps', {
    name: 'WPS form',
    screen: 'wps',
    title: 'Upload WPS forms (PDF, scan or Word)',
    isNamedByWelds: true,
    extensions: ['pdf', 'docx'],
    take: reviewWps,
  })
}
