// The library of codes: editions, requirements in short, and the user's own changes to both.
import { today } from '../../../base/kernel/common/days.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, render } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure, showUndo, toast } from '../../../base/page/toast.ts'
import { withUnit } from '../common/codes/in-force.ts'
import type { CodeRecord, Provision } from '../common/codes/records.ts'
import { libraryFile, mergedLibrary } from '../common/codes/share-library.ts'
import { gov, lib } from './codes-in-force.ts'
import { addCode, edits, installLibraryEdits } from './library-edits.ts'

/** The code whose requirements show. */
let open = ''

/**
 * Draws the buttons and then a card for each code in the library. The value of data-act on a
 * button is the name under which its handler is registered, so the two must change together.
 */
export function codesLibrary(): Html {
  const { codes } = lib()
  return html`<p class="between">The library holds each code's current edition and a short summary of each minimum requirement with its clause number, not the code's text. Read a summary against the edition that you purchased. Items marked “confirm in code” were not compared with a public source. Edit values where your edition or the contract's differs, and share your updates by export and import.</p>
  <div class="buttons between"><button class="button" data-act="lib-add-code">Add code or standard</button>
    <button class="button" data-act="lib-export">Export library updates</button>
    <button class="button" data-act="lib-import">Import library updates</button>
    <button class="button danger" data-act="lib-reset">Reset to built-in library</button></div>
  ${codes.map(codeCard)}`
}

/**
 * The requirements are gathered for closed cards too, because the line under the title gives their
 * number. Only the open card draws them as a table.
 */
function codeCard(code: CodeRecord): Html {
  const { id, name, title, edition, published, kind, note, custom } = code
  const provisions = lib().provisions.filter(provision => provision.code === id)
  // Parts that do not apply are empty, undefined or false here and are filtered out before
  // joining, so no stray separator appears between the others.
  const about = [
    `Edition ${edition}`,
    published && `published ${published}`,
    kind,
    `${provisions.length} requirement(s)`,
    custom && 'added by you',
  ]
  // The variable holds a single id, so opening one card closes the one before it. The same
  // comparison sets the words on the button, its expanded state and the table, which keeps the
  // three in step.
  return html`<section class="card tight between"><div class="line">
      <div><b>${name}</b> ${title} ${gov().includes(id) && html`<span class="tag good">governs this project</span>`}
        <p class="muted">${about.filter(Boolean).join(' · ')}</p>${note && html`<p class="muted">${note}</p>`}</div>
      <div class="buttons"><button class="button small" data-act="lib-edit-code" data-id="${id}">Edit edition</button>
        <button class="button small" data-act="lib-open" data-id="${id}" aria-expanded="${String(open === id)}">${open === id ? 'Hide' : 'Requirements'}</button></div>
    </div>${open === id && provisionTable(id, provisions)}</section>`
}

/**
 * A value is left out only when it is null, so a minimum of 0 still shows. The tags for checked
 * and edited are independent, and a requirement can carry both. The code's id is needed only for
 * the button that adds a requirement.
 */
const provisionTable = (
  code: string,
  provisions: readonly Provision[],
): Html => html`<table><thead><tr><th>Clause</th><th>Requirement</th><th>Value</th><th>Source</th><th><span class="unseen">Edit</span></th></tr></thead>
  <tbody>${provisions.map(
    ({
      id,
      clause,
      service,
      title,
      summary,
      value,
      unit,
      verified,
      edited,
    }) => html`<tr><td>${clause}${service && html`<div class="muted small">${service}</div>`}</td>
      <td class="wrap"><b>${title}.</b> ${summary}</td><td>${value !== null && withUnit(value, unit)}</td>
      <td>${
        verified
          ? html`<span class="tag good" title="Checked against public sources ${lib().asOf}">checked</span>`
          : html`<span class="tag" title="Not checked against a public source — read the clause in your copy of the code">confirm in code</span>`
      } ${edited && html`<span class="tag warn">edited</span>`}</td>
      <td><button class="button small" data-act="lib-edit-prov" data-id="${id}">Edit</button></td></tr>`,
  )}</tbody></table>
  <p class="line"><button class="button small" data-act="lib-add-prov" data-id="${code}">+ Add requirement</button></p>`

async function importLibrary(): Promise<void> {
  const file = await askHost('library:open')
  if (!file) return
  // The file is merged with the user's present edits into a separate result. Nothing is stored
  // until that result is known to be usable, so a file of another kind leaves the library as it
  // was.
  const merged = mergedLibrary(edits(), file)
  if (!merged) return showFailure('That file is not a code library export')
  db.codeLibEdits = merged
  commit()
  toast(`Library updates imported (as of ${lib().asOf})`)
}

/**
 * The edits belong to the database and not to a project, so this changes the library for every
 * project in it. The projects keep their lists of chosen codes; an id that the library no longer
 * has is passed over by governingCodes.
 */
async function reset(): Promise<void> {
  if (!(await askConfirm('Discard all library edits and additions, and go back to the built-in library?'))) return
  // This has to come before the edits are emptied, as the undo offered at the end needs the state
  // from before.
  takeUndo('Library reset')
  db.codeLibEdits = {}
  commit()
  showUndo('Library reset')
}

export function installCodesLibrary(): void {
  installLibraryEdits()
  EXT.actions['lib-open'] = ({ dataset: { id = '' } }) => {
    // A second click on the open card closes it: with "a" open, "a" gives an empty id and "b"
    // gives "b".
    open = open === id ? '' : id
    render()
  }
  EXT.actions['lib-add-code'] = async () => {
    // A newly added code opens at once, ready for its requirements. When addCode gives no id, the
    // card that was open stays open.
    open = (await addCode()) ?? open
    render()
  }
  EXT.actions['lib-export'] = async () => {
    // Only the user's edits are passed on for the file, with today's date and the date of the
    // library. The message waits for the host's answer and does not appear when that answer is
    // empty.
    if (await askHost('library:save', libraryFile(edits(), today(), lib().asOf))) toast('Library updates exported')
  }
  EXT.actions['lib-import'] = importLibrary
  EXT.actions['lib-reset'] = reset
}
