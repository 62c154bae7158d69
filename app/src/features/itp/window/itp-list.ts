// The inspection and test plans of the project.
import { mine } from '../../../base/kernel/window/database.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { specTag } from '../../specs/common/spec-tag.ts'
import { currentSpecs } from '../../specs/window/spec-state.ts'
import type { ItpRecord } from '../common/records.ts'
import { ITP_STATUS, isApplied } from './itp-state.ts'

/**
 * The hold points are those of the client only: rows with H, W, H and S in the client column count
 * as 2, whatever the contractor's own column says. The last column shows the plan's applied value
 * only while isApplied holds.
 */
const COLUMNS: readonly Column<ItpRecord>[] = [
  { label: 'ITP', cell: itp => itp.docNo },
  { label: 'Title', cell: itp => itp.title, style: 'wide' },
  { label: 'Rev', cell: itp => itp.rev },
  { label: 'Status', cell: itp => statusTag(itp) },
  { label: 'Activities', cell: itp => itp.rows.length, style: 'number' },
  { label: 'Client hold points', cell: itp => itp.rows.filter(({ client }) => client === 'H').length, style: 'number' },
  { label: 'Applied', cell: itp => isApplied(itp) && html`<span class="tag good">project ITP ${itp.applied}</span>` },
]

/**
 * Also used in the head of the detail screen. Approved is marked good and returned is marked warn;
 * draft and issued have no colour class.
 */
export const statusTag = ({ status }: ItpRecord): Html =>
  html`<span class="tag ${status === 'approved' ? 'good' : status === 'returned' && 'warn'}">${ITP_STATUS[status]}</span>`

export function itpList(): Html {
  const specs = currentSpecs()
  // An empty id asks for a plan from the codes alone. That button is the main one only when there
  // is no specification; otherwise each specification has a main button of its own.
  const build = (id: string, label: string, isMain: boolean) =>
    html`<button class="button ${isMain && 'main-action'}" data-act="itp-build" data-id="${id}">${label}</button>`
  // The rows are compared by created as text with b before a, so "2030-02-01" comes ahead of
  // "2030-01-01", and each record needs a string there. The empty table offers its own build
  // button only without a specification, since the head already has one for each specification
  // otherwise.
  return html`${screenHead(
    'Inspection and test plans',
    'Draft an ITP from the client spec and governing codes, edit it, send it to the client to approve and add their own hold points, then apply it to the project and release hold points in the field.',
    html`${build('', 'Build ITP from codes only', specs.length === 0)}${specs.map(spec => build(spec.id, `Build ITP from ${specTag(spec)}`, true))}`,
  )}
  ${register({
    id: 'itpList',
    label: 'Inspection and test plans',
    columns: COLUMNS,
    rows: mine('itps').sort((a, b) => b.created.localeCompare(a.created)),
    open: 'itp-open',
    empty: {
      text: `No ITP yet. ${
        specs.length
          ? 'Build one from the client spec above.'
          : 'Upload the client spec first (Client specs), or build one from the governing codes only.'
      }`,
      buttons: specs.length ? [] : [['Build ITP from codes only', 'itp-build']],
    },
  })}`
}
