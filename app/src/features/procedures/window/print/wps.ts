// The printed welding procedure specification.

import { html } from '../../../../base/page/html.ts'
import { signBlock } from '../../../../base/reports/window/report-page.ts'
import { withInchMark } from '../../../../trade/measures.ts'
import { codeOf } from '../../../../trade/welding-codes.ts'
import { withRevision } from '../../common/numbering.ts'
import type { PqrRecord, WpsDocRecord } from '../../common/records.ts'
import { basisOf } from '../../common/wps-checks.ts'
import { withUnit } from '../ranges.ts'
import { halves, kv, type Line, metalText, procTable, section, unbroken, wbShell } from './page.ts'

/**
 * Puts the WPS on paper as it was written: the ranges are the record's own fields and are not
 * worked out again here. `pqrs` serves only for the line that names the support, so the caller
 * must pass the ones that belong to this WPS. As on the other forms, an empty string keeps a row
 * with a dash.
 */
export function printedWps(wps: WpsDocRecord, pqrs: PqrRecord[]): string {
  const code = codeOf(wps)
  // A WPS without joint or technique details still prints both blocks, with a dash in each of
  // their rows.
  const { joint = {}, technique = {} } = wps
  return wbShell({
    record: wps,
    title: 'Welding Procedure Specification',
    number: ['WPS no.', withRevision(wps)],
    meta: [
      ['Format', code.wps],
      qualifiedBy(wps, pqrs),
      // Each SWPS in use names it (QW-540).
      ...(basisOf(wps) === 'swps' ? [['Demonstration test', wps.swps?.demoId] as const] : []),
      ['Status', wps.status ?? 'Draft'],
    ],
    body: html`${halves(
      section(
        'Joints',
        kv([
          ['Joint design', joint.type ?? ''],
          ['Backing', joint.backing ?? ''],
          ['Root opening', joint.rootGap ?? ''],
          ['Root face', joint.land ?? ''],
          ['Details', joint.sketch ?? ''],
        ]),
        wps,
        'QW-402',
      ),
      section(
        'Base metals',
        kv([
          ['Base metal 1', metalText(wps.base1)],
          ['Base metal 2', metalText(wps.base2)],
          [code.id === 'asme' ? 'P-Nos qualified' : 'Materials qualified', wps.pCovered ?? ''],
          ['Thickness range', thicknessRange(wps)],
          ['Pipe diameter', wps.diameter ?? ''],
        ]),
        wps,
        'QW-403',
      ),
    )}
    ${section('Filler metals and electrical characteristics', procTable(wps.processes, 'Max. deposit'), wps, 'QW-404, QW-409')}
    ${halves(
      section(
        'Positions and preheat',
        kv([
          ['Positions', wps.positions ?? ''],
          ['Progression', wps.progression ?? ''],
          ['Minimum preheat', withUnit(wps.preheat, '°F')],
          ['Maximum interpass', withUnit(wps.interpass, '°F')],
          code.id === 'api1104' && ['Max. time root to hot pass', wps.timeBetween ?? ''],
        ]),
        wps,
        'QW-405, QW-406',
      ),
      section(
        'PWHT and gas',
        kv([
          ['PWHT', wps.pwht || 'None'],
          ['Backing gas', wps.backingGas ?? ''],
        ]),
        wps,
        'QW-407, QW-408',
      ),
    )}
    ${section(
      'Technique',
      kv(
        [
          ['String or weave', technique.bead ?? ''],
          ['Passes per side', technique.passes ?? ''],
          ['Cleaning', technique.cleaning ?? ''],
          ['Back gouging', technique.backgouge ?? ''],
          ['Electrodes', technique.electrodes ?? ''],
          ['Other', technique.notes ?? ''],
        ],
        true,
      ),
      wps,
      'QW-410',
    )}
    <div class="closing">${section(
      'Approval',
      signBlock([
        ['Prepared by', wps.preparedBy, wps.date],
        ['Approved by', wps.approvedBy, wps.approvedDate],
      ]),
    )}</div>`,
  })
}

/**
 * Gives the line at the head that says what the WPS rests on. The basis is decided by `basisOf`;
 * the PQRs count only when it is neither a standard WPS nor prequalified, and the label changes
 * with it.
 */
function qualifiedBy(wps: WpsDocRecord, pqrs: PqrRecord[]): Line {
  const basis = basisOf(wps)
  if (basis === 'swps') return ['Qualified by', `AWS SWPS ${wps.swps?.designation ?? ''} (ASME IX Art. V)`]
  if (basis === 'prequalified') {
    // The joint is added only if there is one, so no separator is left hanging at the end.
    return ['Qualified by', ['Prequalified, D1.1 Clause 5', wps.prequal?.joint].filter(Boolean).join(' · ')]
  }
  // Without a PQR the value is `false`, which `wbShell` prints as a dash. The numbers go through
  // `unbroken` so that none is split at its hyphen.
  return ['Supporting PQR', pqrs.length > 0 && unbroken(pqrs.map(({ number }) => number))]
}

/**
 * From 0.188 and 1 comes `0.188" to 1"`. If just one end is filled in, the other shows as a
 * question mark, so a half-written range cannot pass for a complete one.
 */
function thicknessRange({ thkMin, thkMax }: WpsDocRecord): string {
  // With neither end there is no range, and the empty string becomes a dash in `kv`.
  if (!thkMin && !thkMax) return ''
  // The whole entry must be the word, in any case; it has to be caught before the inch mark is
  // applied, as it is not a measure.
  const most = /^unlimited$/i.test(thkMax ?? '') ? 'unlimited' : withInchMark(thkMax) || '?'
  return `${withInchMark(thkMin) || '?'} to ${most}`
}
