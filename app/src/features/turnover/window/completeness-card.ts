// What the turnover book will lack, as figures that lead there.
import { plural } from '../../../base/kernel/common/text.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { modal } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { openWelds, weldsById } from '../../welding/window/weld-list.ts'
import type { CompletenessCheck, Missing } from '../common/completeness.ts'
import { completeness, scopeNow } from './turnover-state.ts'

export function completenessCard(): Html {
  const { label, welds } = scopeNow()
  return html`<section class="card"><h2>Completeness — ${label}</h2>
    <p class="muted">${plural(welds.length, 'weld')} in scope. Gaps don't stop the build; they are listed in the package index.</p>
    <table class="completeness"><tbody>${completeness().map(checkRow)}</tbody></table></section>`
}

/**
 * The row's position is what its button hands back to showMissing, so rows must keep the order of
 * completeness().
 */
const checkRow = (check: CompletenessCheck, at: number): Html => {
  const { label, total, missing } = check
  // A check without a total shows no figure. With a total of 5 and 2 missing it reads 3/5.
  const met =
    total === undefined ? '' : `${(total - missing.length).toLocaleString('en')}/${total.toLocaleString('en')}`
  return html`<tr><td>${label}</td><td class="number">${met}</td><td>${stateOf(check, at)}</td></tr>`
}

function stateOf({ total, missing }: CompletenessCheck, at: number): Html {
  // Gaps are looked at before the total, so a check without a total still gets its button when
  // something is missing, and a tick when nothing is.
  if (missing.length > 0)
    return html`<button type="button" class="tag bad" data-act="to-missing" data-v="${at}">${missing.length.toLocaleString('en')} missing</button>`
  // A job without test packs has accepted none.
  return total === 0 ? html`<span class="muted">none</span>` : html`<span class="tag good">✓</span>`
}

/** Welds show in the weld log, where they are worked through. */
function showMissing(at: number): void {
  // The checks are worked out again at the click and found by position. The `!` holds as long as
  // the list has not become shorter since the card was drawn.
  const { label, missing } = completeness()[at]!
  // The first item decides for the whole list, so a check has to report either welds or other
  // records, not a mixture.
  if (missing[0]?.opens?.[0] === 'open-weld') {
    const welds = weldsById()
    // A weld id that is not in the map is skipped by the flatMap rather than opened as an empty
    // row.
    return openWelds(
      'Missing',
      `${label} — ${scopeNow().label}`,
      missing.flatMap(({ opens }) => welds.get(opens?.[1] ?? '') ?? []),
    )
  }
  // Nothing follows the dialog, so its promise is not waited for.
  void modal(() => ({
    title: `${label}: ${missing.length.toLocaleString('en')} missing`,
    body: html`<p class="missing">${missing.map(missingLink)}</p>`,
    foot: html`<button class="button main-action" data-act="close-modal" autofocus>Close</button>`,
  }))
}

/**
 * `opens` is a pair: what to open, then its id. Items without it have no record to go to and stay
 * plain text. The space at the end keeps neighbours apart and lets the line wrap.
 */
const missingLink = ({ name, opens }: Missing): Html =>
  opens
    ? html`<button type="button" class="link" data-act="open-use" data-v="${opens[0]}" data-id="${opens[1]}">${name}</button> `
    : html`<span>${name}</span> `

export function installCompletenessCard(): void {
  // The position comes back from the page as text, hence Number.
  EXT.actions['to-missing'] = ({ dataset }) => showMissing(Number(dataset.v))
}
