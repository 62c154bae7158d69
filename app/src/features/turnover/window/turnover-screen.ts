// "Turnover package": what the book covers, what is still missing, and section by section what it will hold.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { sigsFor } from '../../quality/window/signatures.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { signedId } from './assemble.ts'
import { completenessCard, installCompletenessCard } from './completeness-card.ts'
import { installScopeForm, scopeForm } from './scope-form.ts'
import { installSectionTable, sectionTable } from './section-table.ts'
import { completeness, scopeNow } from './turnover-state.ts'

/**
 * Looks for signatures under the same id that signOff signs with, so the two must go on taking it
 * from signedId. One signature is enough to change the label, and the button stays usable for
 * signing again.
 */
function turnoverView(): Html {
  const isSigned = sigsFor('turnover', signedId()).length > 0
  return html`${screenHead(
    'Turnover package',
    'Compiles the data book for the client: report pages built from the project records, followed by the filed PDFs (isometrics, NDE reports, MTRs, WPS/PQR, WPQs), all in one PDF with bookmarks.',
    html`<button class="button" data-act="to-sign">${isSigned ? 'Signed ✓ — sign again' : 'Sign off package'}</button>
      <button class="button main-action" data-act="to-build">Build turnover PDF</button>`,
  )}
  <div class="cards book-cards"><section class="card"><h2>Scope</h2>${scopeForm()}</section>${completenessCard()}</div>
  <div class="section-head"><div><h2>Sections — order, names and custom sections</h2>
    <p>Untick to leave a section out, rename it as your client wants it in the index, move it up or down, or add your own section with the documents you file in it (design calculations, client forms, as-builts…). The order and names are kept for the project.</p></div></div>
  ${sectionTable()}
  <div class="toolbar"><button class="button small" data-act="to-cadd">+ Custom section</button>
    <button class="button small" data-act="to-reset">Reset order and names</button></div>`
}

/**
 * The label, the number of welds and the day are copied into the signature, which so keeps telling
 * what was covered at signing even when the welds change later.
 */
async function signOff(): Promise<void> {
  const { label, welds } = scopeNow()
  // Counts the checks that lack something, not the things they lack: two checks lacking 3 and 5
  // welds make 2 open items. They don't stop the signing here, but go into its note.
  const open = completeness().filter(({ missing }) => missing.length > 0).length
  await signFlow({
    ...{ type: 'turnover', id: signedId() },
    extra: { project: proj().id, scope: label, welds: welds.length, date: today() },
    meaning: `Turnover package reviewed and issued — ${label}`,
    noteLabel: 'Comment / exceptions',
    note: open > 0 ? `${plural(open, 'completeness item')} open at issue` : '',
  })
}

export function installTurnoverScreen(): void {
  EXT.views.turnover = {
    draw: turnoverView,
    ...{ label: 'Turnover package', icon: 'turnover', section: 'Field QC', place: 80 },
  }
  // Completes the settings of a project, as layout() takes `settings.turnover` for granted and
  // customSection searches `custom` without a check. What is already there is kept, because `??=`
  // fills in only null and undefined.
  EXT.projects.push(({ settings }) => {
    // A project without these settings gets the whole object here; the lines after it help one
    // that has only some of the fields.
    settings.turnover ??= { order: [], names: {}, custom: [] }
    settings.turnover.order ??= []
    settings.turnover.names ??= {}
    settings.turnover.custom ??= []
    // The entries need the same care: the screen reads the title of a section, and its note and
    // documents are edited as if they were there.
    for (const section of settings.turnover.custom) {
      section.title ??= ''
      section.note ??= ''
      section.docs ??= []
    }
  })
  EXT.actions['to-sign'] = signOff
  installScopeForm()
  installCompletenessCard()
  installSectionTable()
}
