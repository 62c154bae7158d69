// How a WPS is qualified: by its PQRs, as a standard WPS of the AWS, or prequalified under AWS D1.1.
import { type Html, html } from '../../../base/page/html.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import type { WpsDocRecord } from '../common/records.ts'
import { type Form, fields } from './form-fields.ts'
import { papers, supportingPqrs } from './papers.ts'
import { ACCEPT_CHOICES } from './shared-fields.ts'

/**
 * This block takes no Form, because it has no typed fields: PQRs are chosen with buttons that
 * carry the record's id. The candidates come from papers, not from the WPS.
 */
export function supportBlock(wps: WpsDocRecord): Html {
  // Both codes go through codeOf, so they are compared by the same ids that the forms branch on.
  const pqrs = papers('pqr').filter(pqr => codeOf(pqr).id === codeOf(wps).id)
  // The chips look for their PQR in this list with includes, which compares objects by identity.
  // Both lists must hold the very same objects; with copies no chip would show as pressed.
  const chosen = supportingPqrs(wps)
  // A PQR that is rejected or still being tested can be chosen all the same, but says that it is
  // not qualified. The pressed state is turned into text because a bare false stands for "nothing"
  // in these templates. Refilling is offered once at least one PQR is chosen.
  return html`<h3>Supporting PQR(s)</h3>
    ${pqrs.length === 0 && html`<p class="muted">No PQR for this code yet.</p>`}
    <div class="chips">${pqrs.map(
      pqr =>
        html`<button type="button" class="chip" data-act="wb-pqr" data-id="${pqr.id}" aria-pressed="${String(chosen.includes(pqr))}">${pqr.number}${pqr.result !== 'Accepted' && ' (not qualified)'}</button>`,
    )}</div>
    ${chosen.length > 0 && html`<p class="between"><button type="button" class="button small" data-act="wb-fill">Refill from the PQR</button></p>`}`
}

/**
 * The answers live under "swps", apart from those of the other ways to qualify. The two
 * acceptances are separate questions, each blank until somebody confirms it with "yes".
 */
export const wbSwpsBlock = ({ entry }: Form): Html => html`<h3>Standard Welding Procedure Specification</h3>
  <p class="muted">Every variable of an SWPS is essential, and one SWPS serves one production joint. No PQR is needed; one demonstration can support other SWPSs within the limits of QW-520.</p>
  ${fields(
    entry('swps.designation', 'SWPS designation', { hint: 'e.g. B2.1-1-021' }),
    entry('swps.edition', 'SWPS edition / year'),
    entry('swps.listed', 'Accepted by Section IX', {
      choices: [
        ['', 'Not checked yet'],
        ['yes', 'Yes — listed for the edition we work to (Appendix E)'],
      ],
      wide: true,
    }),
    entry('swps.accepted', 'Accepted by our organization', {
      choices: [
        ['', 'Not yet'],
        ['yes', 'Yes — signed and dated by the responsible person'],
      ],
      wide: true,
    }),
  )}
  <h3>Demonstration weld (QW-540)</h3>
  ${fields(
    entry('swps.demoId', 'Demonstration test no.', {
      derived: 'Goes on each SWPS used (QW-540). Form QW-485 is the usual record.',
    }),
    entry('swps.demoDate', 'Date', { type: 'date' }),
    entry('swps.demoWelder', 'Welder (stamp)', { list: 'welderStamps' }),
    entry('swps.demoMethod', 'Tested by', { choices: ['', 'Bend tests', 'Radiography'] }),
    entry('swps.demoReport', 'Report no.'),
    entry('swps.demoResult', 'Result', { choices: ACCEPT_CHOICES }),
  )}`

/**
 * The form shows this in place of the PQR chips, so a prequalified WPS names a joint detail and no
 * test. Its answers have their own branch, "prequal".
 */
export const wbPrequalBlock = ({ entry }: Form): Html => html`<h3>Prequalified (AWS D1.1 Clause 5)</h3>
  ${fields(
    entry('prequal.joint', 'Prequalified joint detail', {
      hint: 'e.g. B-U2a, TC-U4a',
      derived: 'Figure 5.1 (PJP) or 5.2 (CJP) designation',
    }),
    entry('prequal.figure', 'Figure / edition reference', { hint: 'e.g. D1.1:2020 Figure 5.2' }),
  )}`
