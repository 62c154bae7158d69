// The boundary of a test seldom follows the drawings: single welds are taken out of a pack, and others put into it.
import { addTo } from '../../../base/kernel/common/groups.ts'
import { forSearch, NUMCMP, plural } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { cancelButton, closeModal, modal, redrawDialog } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { icon } from '../../../base/page/icons.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { isOnDrawingOf } from '../common/pack-welds.ts'
import type { TestPackRecord } from '../common/records.ts'
import { packById, packWelds } from './packs.ts'

/** By the id of each weld, the packs that hold it. */
export const packsOfWelds = (): ReadonlyMap<string, TestPackRecord[]> =>
  memoData('packs of welds', () => {
    const found = new Map<string, TestPackRecord[]>()
    // A weld can stand under several packs, for instance when two packs list its drawing. One that
    // is in no pack has no entry at all, so readers must expect undefined.
    for (const pack of mine('testPacks')) for (const { id } of packWelds(pack)) addTo(found, id, pack)
    return found
  })

/**
 * A weld gets into a pack by its own testPack or by a drawing of the pack, and possibly by both.
 * Each way has to be undone, or the weld would still be there.
 */
function takeOut(pack: TestPackRecord, weld: WeldRecord): void {
  const said = `Weld ${weld.weldNo} taken out of ${pack.number}`
  // Has to come before the first change, so that undo returns to the state with the weld still in
  // the pack.
  takeUndo(said)
  // An assignment to some other pack is left alone.
  if (weld.testPack === pack.id) delete weld.testPack
  // One that its drawing brought along stays away only when the pack says so.
  if (isOnDrawingOf(pack, weld)) pack.excludeWelds = [...new Set([...(pack.excludeWelds ?? []), weld.id])]
  commit(pack, weld)
  showUndo(said)
}

/** An empty list would read as a change of what was signed. */
function putBack(pack: TestPackRecord, ids: ReadonlySet<string> = new Set(pack.excludeWelds)): void {
  // Without ids, the default holds the whole list and everything comes back. With 1 and 4 excluded
  // and only 1 given, 4 stays excluded.
  const others = (pack.excludeWelds ?? []).filter(id => !ids.has(id))
  if (others.length > 0) pack.excludeWelds = others
  else delete pack.excludeWelds
}

/** Of the dialog that offers welds; a long list of drawings is drawn in part, and their welds when they are opened. */
const offer = { packId: '', search: '', opened: new Set<string>(), ticked: new Set<string>() }
/**
 * Limits what is drawn, not what is searched: the filter runs over all groups first, so a drawing
 * beyond the hundredth can still be found.
 */
const MOST_SHOWN = 100

interface Group {
  /**
   * Also the key by which a group is opened and ticked, so it has to be unique within the dialog.
   */
  drawing: string
  welds: WeldRecord[]
  /** All that the search looks into. */
  text: string
}

/**
 * Works out the welds not yet in the pack, grouped by drawing. The pack's id is part of the memo
 * key, as the offer differs from pack to pack.
 */
function offeredGroups(pack: TestPackRecord): Group[] {
  return memoData(`welds offered to ${pack.id}`, () => {
    // Compares the weld records themselves and not their ids, so both lists must hand out the same
    // objects.
    const inPack = new Set(packWelds(pack))
    const groups = Map.groupBy(
      pWelds().filter(weld => !inPack.has(weld)),
      ({ drawing }) => drawing || '(no drawing)',
    )
    // The search text is put together once for each group, so a keystroke has only to compare. A
    // hit on a single weld brings up its whole drawing.
    return [...groups]
      .map(([drawing, welds]) => ({
        drawing,
        welds,
        text: forSearch([drawing, ...welds.flatMap(({ weldNo, system, spool }) => [weldNo, system, spool])].join(' ')),
      }))
      .sort((a, b) => NUMCMP(a.drawing, b.drawing))
  })
}

/**
 * Clears what an earlier opening left behind; otherwise old ticks could be added to another pack.
 * The dialog gets the function and not its result, so that each redraw reads the offer anew.
 */
function offerWelds({ id }: TestPackRecord): void {
  Object.assign(offer, { packId: id, search: '', opened: new Set(), ticked: new Set() })
  void modal(drawOffer)
}

function drawOffer() {
  const pack = packById(offer.packId)
  // The pack may have been deleted while the dialog was open, and then there is nothing to draw.
  if (!pack) return null
  // Both sides go through forSearch, so small and capital letters match. An empty search is
  // contained in every text and keeps all groups.
  const groups = offeredGroups(pack).filter(({ text }) => text.includes(forSearch(offer.search)))
  // With 130 groups, 100 are drawn and 30 are reported as more. With fewer than 100 this is
  // negative, and the line below stays away.
  const more = groups.length - MOST_SHOWN
  return {
    title: `Add welds to ${pack.number}`,
    body: html`<p>Tick whole drawings or single welds. Welds already in another pack are marked.</p>
      <div class="toolbar between"><label class="search">${icon('search')}<input type="search" data-input="tp-find" value="${offer.search}"
        placeholder="Filter by drawing, system, spool or weld" aria-label="Filter the welds" autofocus></label></div>
      <div class="weld-offer">${groups.slice(0, MOST_SHOWN).map(group => drawGroup(pack, group))}
        ${groups.length === 0 && html`<p class="muted">${offer.search ? 'Nothing found.' : 'Every weld in the log is already in this pack.'}</p>`}
        ${more > 0 && html`<p class="muted">${plural(more, 'more drawing')}: filter to find them.</p>`}</div>`,
    foot: html`<span class="muted apart">${offer.ticked.size > 0 && `${plural(offer.ticked.size, 'weld')} ticked`}</span>
      ${cancelButton}<button class="button main-action" data-act="tp-addwelds-go">Add ticked welds</button>`,
  }
}

function drawGroup(pack: TestPackRecord, { drawing, welds }: Group): Html {
  const isOpen = offer.opened.has(drawing)
  const [first] = welds
  // Worked out from the single welds, so ticking the last one by hand ticks the drawing too.
  // Grouping never makes an empty group, so this can't be true for want of welds.
  const isTicked = welds.every(({ id }) => offer.ticked.has(id))
  return html`<div class="offer-group">
    <input type="checkbox" data-act="tp-tick-drawing" data-v="${drawing}" aria-label="Tick all of ${drawing}" ${isTicked && html`checked`}>
    <button type="button" class="link" data-act="tp-open-drawing" data-v="${drawing}" aria-expanded="${String(isOpen)}"><b>${drawing}</b></button>
    <span class="muted">${[plural(welds.length, 'weld'), first?.system].filter(Boolean).join(' · ')}</span></div>
    ${isOpen && html`<div class="offer-welds">${welds.map(weld => drawWeld(pack, weld))}</div>`}`
}

function drawWeld(pack: TestPackRecord, { id, weldNo, spool, size }: WeldRecord): Html {
  // Names one other pack that already holds the weld. It is a notice only and doesn't keep the
  // weld from being ticked.
  const other = packsOfWelds()
    .get(id)
    ?.find(one => one.id !== pack.id)
  const more = [spool, size && `${size}"`, other && `in ${other.number}`].filter(Boolean).join(' · ')
  return html`<label class="tick"><input type="checkbox" data-input="tp-tick" value="${id}" ${offer.ticked.has(id) && html`checked`}>
    ${weldNo} <span class="muted">${more}</span></label>`
}

function addTicked(): void {
  const pack = packById(offer.packId)
  // Starts from the present weld log, so a ticked weld that was deleted meanwhile simply drops
  // out. Ticks hidden by the current filter count as well.
  const welds = pWelds().filter(({ id }) => offer.ticked.has(id))
  // The dialog stays open here, so the user can go on ticking.
  if (!pack || welds.length === 0) return toast('Tick welds to add')
  const said = `${plural(welds.length, 'weld')} added to ${pack.number}`
  takeUndo(said)
  // A weld has room for one assignment, so this replaces one to another pack. If that pack holds
  // the weld through a drawing, it stays there as well.
  for (const weld of welds) weld.testPack = pack.id
  // A weld once taken out of this pack is still on its exclusion list. Without this step it would
  // be assigned and excluded at the same time.
  putBack(pack, offer.ticked)
  closeModal()
  commit(pack, welds)
  showUndo(said)
}

export function installPackWelds(): void {
  // For buttons that carry the pack's id. Those inside the dialog are registered directly below,
  // because they take the pack from the offer instead.
  const ofPack = (action: string, run: (pack: TestPackRecord, data: DOMStringMap) => void) => {
    EXT.actions[action] = ({ dataset }) => {
      const pack = packById(dataset.id)
      if (pack) run(pack, dataset)
    }
  }
  ofPack('tp-rmweld', (pack, { w }) => {
    const weld = db.welds.find(({ id }) => id === w)
    if (weld) takeOut(pack, weld)
  })
  // No ids are passed, so all excluded welds return at once.
  ofPack('tp-restore', pack => {
    putBack(pack)
    commit(pack)
  })
  ofPack('tp-addwelds', offerWelds)
  EXT.actions['tp-addwelds-go'] = addTicked
  EXT.actions['tp-open-drawing'] = ({ dataset }) => {
    // Works as a switch: a drawing not in the set is added, and one already in it is removed.
    offer.opened = offer.opened.symmetricDifference(new Set([dataset.v ?? '']))
    redrawDialog()
  }
  EXT.actions['tp-tick-drawing'] = ({ dataset }) => {
    const pack = packById(offer.packId)
    const ids =
      pack &&
      offeredGroups(pack)
        .find(({ drawing }) => drawing === dataset.v)
        ?.welds.map(({ id }) => id)
    const all = new Set(ids)
    // With welds 3 and 5 on the drawing and only 3 ticked, the first click ticks both and the next
    // unticks both. An unknown drawing gives an empty set, which leaves the ticks as they are.
    offer.ticked = all.isSubsetOf(offer.ticked) ? offer.ticked.difference(all) : offer.ticked.union(all)
    redrawDialog()
  }
  EXT.inputs['tp-tick'] = ({ value, checked }) => {
    if (checked) offer.ticked.add(value)
    else offer.ticked.delete(value)
    // Redrawn so that the count in the footer and the box of the whole drawing follow the single
    // tick.
    redrawDialog()
  }
  EXT.inputs['tp-find'] = ({ value }) => {
    // Only the search changes. Ticked welds and opened drawings are kept, so welds can be gathered
    // over several searches.
    offer.search = value
    redrawDialog()
  }
}
