// While a weld is entered: the WPSs that cover it, the welders who may make it, and the walls of its size.
import { today } from '../../../base/kernel/common/days.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { whenDrawn } from '../../../base/kernel/window/screen.ts'
import { finish, frameShown, workOn } from '../../../base/kernel/window/steps.ts'
import { $, typeInto } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patch } from '../../../base/page/patch.ts'
import { nps, wallThickness } from '../../../trade/pipe-walls.ts'
import { stampKey, stamps, wallOf } from '../../../trade/typed-values.ts'
import type { WeldRecord } from '../common/records.ts'
import { type Suggestions, suggestInSteps } from '../common/suggestions.ts'
import { lengthTyped, showWall } from './size-unit.ts'

/**
 * Each input restarts this wait, so a burst of keys ends in one search, 180 ms after the last of
 * them.
 */
const PAUSE_MS = 180
const AT_ONCE_MS = 16
const SCHEDULES = ['10', '40', '80', '160', 'XXS']
/**
 * Half of the last decimal a chip fills in: a wall typed as 0.237 matches a nominal 0.237, but not
 * 0.236 or 0.238.
 */
const SAME_WALL = 0.0005

/** Draws them into their place in the drawer; `weldTyped` is the weld as it stands in the form. */
export function drawSuggestions(weldTyped: () => WeldRecord | undefined): void {
  const steps = suggestSteps(weldTyped)
  // Marks this run as the newest. A run that still waits for its frame, or is halfway, then finds
  // another in `latest` and is given up, so that old suggestions are not drawn over newer ones.
  latest = steps
  // On a large project they take a moment: the weld itself shows first.
  if (!workOn(steps, AT_ONCE_MS)) void frameShown().then(() => finish(steps, () => latest !== steps))
}

let latest: Steps<void>

/**
 * Reads the weld once, at its start, and draws only when the whole search is through. With no weld
 * in the form it ends at once and leaves the place as it is.
 */
function* suggestSteps(weldTyped: () => WeldRecord | undefined): Steps<void> {
  const weld = weldTyped()
  if (!weld) return
  const found = yield* suggestInSteps(db, proj().id, weld, today())
  // Looked up after the search, not before: between two steps the drawer can be closed or drawn
  // anew.
  const place = $('#suggestions')
  if (place) patch(place, suggestHtml(weld, found))
}

function suggestHtml(weld: WeldRecord, { wps, welders, forWps }: Suggestions): Html {
  const typed = stamps(weld)
  // Warns only of welders whose stamps are in the form. Both sides go through the same key, so a
  // difference in spelling that it evens out does not hide one.
  const unfit = welders.filter(welder => !welder.ok && typed.includes(stampKey(welder.stamp)))
  const chosen = nameKey(weld.wps)

  return html`${row(
    'WPS that fit',
    wps.slice(0, 4).map(({ number, process, used }) =>
      chip('sg-wps', number, nameKey(number) === chosen, {
        label: html`${number}${used > 0 && html` <small>${used}</small>`}`,
        tip: used > 0 ? `${process} · used on ${plural(used, 'weld')} in this line class` : process,
      }),
    ),
    'No WPS in the register covers this P-No and thickness.',
  )}
  ${
    forWps &&
    row(
      `Qualified for ${forWps}`,
      welders
        .filter(welder => welder.ok)
        .slice(0, 6)
        .map(({ stamp, name, last }) =>
          chip('sg-welder', stamp, typed.includes(stampKey(stamp)), {
            label: stamp,
            tip: last ? `${name} · last weld ${last}` : name,
          }),
        ),
      'No current welder is qualified — check WPQs and continuity.',
    )
  }
  ${unfit.length > 0 && html`<p class="warning">${unfit.map(({ stamp, why }) => `${stamp}: ${why}`).join(' · ')}</p>`}
  ${walls(weld)}`
}

/**
 * One chip for each schedule that has a wall in this size; the others drop out through the empty
 * list. NPS 4 with Sch 40 gives 0.237. A size that is no NPS gets no row.
 */
function walls(weld: WeldRecord): Html | '' {
  const size = nps(weld.size)
  if (size === undefined) return ''
  const thickness = wallOf(weld.thk)
  const chips = SCHEDULES.flatMap(schedule => {
    const wall = wallThickness(weld.size, schedule)
    if (wall === undefined) return []
    const isTyped = thickness !== undefined && Math.abs(wall - thickness) < SAME_WALL
    const shown = showWall(wall.toFixed(3)) ?? ''
    // The inch mark goes only behind a text that ends in a digit: 0.237 becomes 0.237", while a
    // text that ends in mm stays as it is. The chip's value is `shown`, without any mark.
    const label = `Sch ${schedule} · ${lengthTyped(shown).replace(/\d$/, '$&"')}`
    return [chip('sg-thk', shown, isTyped, { label, tip: 'Nominal wall, ASME B36.10M' })]
  })
  return chips.length > 0 ? row(`Wall for NPS ${weld.size}`, chips, '') : ''
}

const row = (title: string, chips: Html[], none: string): Html =>
  html`<div class="suggestion"><span class="muted">${title}</span><div class="chips">${chips.length > 0 ? chips : none}</div></div>`

const chip = (
  action: string,
  value: string,
  chosen: boolean,
  { label, tip }: { label: Html | string; tip: string },
): Html =>
  html`<button type="button" class="chip" data-act="${action}" data-v="${value}" title="${tip}" aria-pressed="${String(chosen)}">${label}</button>`

function setField(name: string, value: string): void {
  const field = $<HTMLInputElement>(`#weldForm [name="${name}"]`)
  if (field) typeInto(field, value)
}

/** One welder; with a key held, one more or one less, as root and cap can be two people's work. */
function pickWelder(stamp: string, several: boolean): void {
  const typed = stamps({ welders: $<HTMLInputElement>('#weldForm [name="welders"]')?.value })
  const others = typed.filter(other => other !== stampKey(stamp))
  // If taking the stamp out made the list shorter, it was there and goes; otherwise it is added at
  // the end. With D101 typed, Ctrl and D102 give "D101, D102", and Ctrl and D101 then leave D102.
  // Without a key the one picked replaces them all.
  const next = !several ? [stamp] : others.length < typed.length ? others : [...typed, stamp]
  setField('welders', next.join(', '))
}

export function installSuggestions(weldTyped: () => WeldRecord | undefined): void {
  EXT.actions['sg-wps'] = button => setField('wps', button.dataset.v ?? '')
  EXT.actions['sg-thk'] = button => setField('thk', button.dataset.v ?? '')
  EXT.actions['sg-welder'] = (button, event) => {
    const { ctrlKey, shiftKey, metaKey } = event as MouseEvent
    pickWelder(button.dataset.v ?? '', ctrlKey || shiftKey || metaKey)
  }
  // Listens on the document, so it goes on working when the form is replaced by another.
  document.addEventListener('input', event => {
    if ((event.target as Element).closest('#weldForm')) soon()
  })
  // The weld log may have changed.
  whenDrawn.extend(next => () => {
    // The screen comes first: the suggestions are patched into a place that this drawing may
    // create.
    next()
    soon()
  })

  // One timer for typing and for redraws: whichever comes last starts the wait again, and the
  // earlier one is dropped.
  let pause: ReturnType<typeof setTimeout> | undefined
  function soon(): void {
    clearTimeout(pause)
    pause = setTimeout(drawSuggestions, PAUSE_MS, weldTyped)
  }
}
