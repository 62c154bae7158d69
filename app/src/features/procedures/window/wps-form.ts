// The form of a welding procedure specification.
import { type Html, html } from '../../../base/page/html.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import { withRevision } from '../common/numbering.ts'
import { processNames } from '../common/process-rows.ts'
import type { WpsDocRecord } from '../common/records.ts'
import { basisOf } from '../common/wps-checks.ts'
import { type Form, fields } from './form-fields.ts'
import { withUnit } from './ranges.ts'
import { baseBlock, CODE_CHOICES, metalsText, PROGRESSION_CHOICES, procRows } from './shared-fields.ts'
import { supportBlock, wbPrequalBlock, wbSwpsBlock } from './wps-basis.ts'

/**
 * The steps are built from the record as it stands, with a summary taken from the same values that
 * the fields ask for. Joint and technique may be missing from a record, so their summaries are
 * read with a question mark. The process rows are the full ones, unlike those of a welder test,
 * and call the deposit a maximum because a WPS sets a limit.
 */
export function wbWpsForm(form: Form, wps: WpsDocRecord): Html {
  const { entry, step } = form
  // The code decides which ways to qualify are offered, whether the materials are called P-Nos,
  // and whether the time between root and hot pass is asked, which is for API 1104 only.
  const code = codeOf(wps).id
  // The choice shown and the block below it both come from this one value, so they can't disagree.
  // Anything but "swps" and "prequalified" leads to the supporting PQRs, as does the blank value.
  const basis = basisOf(wps)
  // Summaries leave out what is blank. With positions "All", a preheat of "50" and no PWHT, the
  // line reads "All · 50°F"; a preheat typed as "50 °F" doesn't end in a digit and stays as it is.
  // The same specification for both base metals is named once. The choices for one code are spread
  // in from a list that is empty under the others, so no blank entry is left in the menu.
  return html`${step(
    'Code, number and qualification',
    withRevision(wps),
    html`${fields(
      entry('code', 'Code', { choices: CODE_CHOICES }),
      entry('basis', 'Qualified by', {
        // What was chosen under another code stays stored, and shows as what holds now.
        value: basis,
        choices: [
          ['', 'Supporting PQR (tested)'],
          ...(code === 'asme' ? [['swps', 'AWS Standard WPS (SWPS) — ASME IX Article V'] as const] : []),
          ...(code === 'd11' ? [['prequalified', 'Prequalified — AWS D1.1 Clause 5'] as const] : []),
        ],
      }),
      entry('number', 'WPS number'),
      entry('rev', 'Revision'),
      entry('date', 'Date', { type: 'date' }),
      entry('company', 'Company'),
    )}
    ${basis === 'swps' ? wbSwpsBlock(form) : basis === 'prequalified' ? wbPrequalBlock(form) : supportBlock(wps)}`,
  )}
  ${step(
    'Joints',
    wps.joint?.type,
    fields(
      entry('joint.type', 'Joint design'),
      entry('joint.backing', 'Backing'),
      entry('joint.rootGap', 'Root opening'),
      entry('joint.land', 'Root face'),
      entry('joint.sketch', 'Joint details / sketch reference', { wide: true }),
    ),
  )}
  ${step(
    'Base metals and thickness',
    metalsText(wps.base1, wps.base2),
    html`${baseBlock(form, 'base1', 'Base metal 1', wps.base1)}${baseBlock(form, 'base2', 'Base metal 2', wps.base2)}
    <h3>Range</h3>${fields(
      entry('pCovered', code === 'asme' ? 'P-Nos qualified' : 'Materials qualified', { wide: true }),
      entry('thkMin', 'Thickness from', { unit: 'in' }),
      entry('thkMax', 'Thickness to', { unit: 'in' }),
      entry('diameter', 'Pipe diameter', { wide: true }),
    )}`,
  )}
  ${step(
    'Filler metals and electrical',
    processNames(wps.processes).join(' / '),
    procRows(form, wps, { depositLabel: 'Max. deposit thickness' }),
  )}
  ${step(
    'Position, preheat, PWHT and gas',
    [wps.positions, withUnit(wps.preheat, '°F'), wps.pwht && `PWHT ${wps.pwht}`].filter(Boolean).join(' · '),
    fields(
      entry('positions', 'Positions', { hint: 'All' }),
      entry('progression', 'Progression', { choices: PROGRESSION_CHOICES }),
      entry('preheat', 'Minimum preheat', { unit: '°F' }),
      entry('interpass', 'Max. interpass', { unit: '°F' }),
      entry('pwht', 'PWHT'),
      entry('backingGas', 'Backing (purge) gas'),
      code === 'api1104' && entry('timeBetween', 'Max. time root to hot pass'),
    ),
  )}
  ${step(
    'Technique',
    wps.technique?.bead,
    fields(
      entry('technique.bead', 'String or weave bead', { choices: ['', 'String', 'Weave', 'String or weave'] }),
      entry('technique.passes', 'Single or multiple passes per side', {
        choices: ['', 'Multiple', 'Single', 'Single or multiple'],
      }),
      entry('technique.cleaning', 'Initial and interpass cleaning'),
      entry('technique.backgouge', 'Method of back gouging'),
      entry('technique.electrodes', 'Single or multiple electrodes', { choices: ['', 'Single', 'Multiple'] }),
      entry('technique.notes', 'Other', { type: 'textarea', wide: true }),
    ),
  )}
  ${step(
    'Approval',
    wps.approvedBy && `${wps.approvedBy} · ${wps.approvedDate}`,
    fields(
      entry('preparedBy', 'Prepared by'),
      entry('approvedBy', 'Approved by'),
      entry('approvedDate', 'Approved on', { type: 'date' }),
    ),
  )}`
}
