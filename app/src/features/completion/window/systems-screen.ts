// "Mechanical completion": every system with what is open, as figures that lead there, and its two certificates.
import { plural } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { editRecord } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { screenHead, tile } from '../../../base/kernel/window/screen.ts'
import { leaveDialog } from '../../../base/page/dialogs.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { shareBar } from '../../../base/page/share-bar.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { sigBadges } from '../../quality/window/signatures.ts'
import { openWelds, weldsById } from '../../welding/window/weld-list.ts'
import { untilWelded } from '../../welding/window/weld-log.ts'
import type { CompletionCertificate, SystemCompletionRecord } from '../common/records.ts'
import { blocking, doneText, percentDone, type SystemCheck } from '../common/systems.ts'
import { withdraw } from './certificates.ts'
import { completionOf, mcStatus, mcSystems } from './completion-state.ts'

interface Row {
  /** The system's name. */
  id: string
  checks: readonly SystemCheck[]
  record: SystemCompletionRecord | undefined
}

/**
 * Gathers what the cells of a row need, so that they read from it instead of working out the
 * status again. The register's columns and the export both build on it.
 */
const rowOf = (system: string): Row => ({ id: system, checks: mcStatus(system), record: completionOf(system) })

function systemsView(): Html {
  const rows = mcSystems().map(rowOf)
  // A test may answer with anything truthy, which lets the certificate itself serve as the answer
  // below.
  const count = (is: (row: Row) => unknown) => rows.filter(is).length
  // The check columns are taken from the first row, which relies on each system having the same
  // checks in the same order. Without systems there are no check columns, and the hint for an
  // empty register shows.
  return html`${screenHead(
    'Mechanical completion & handover',
    "Each system's open items — welds, NDE, heat treatment, test packs, flange joints, NCRs and punch — and its mechanical completion and handover certificates. A certificate can only be signed once the items that block it are cleared, unless the QC manager lists them as accepted exceptions.",
    html`<button class="button" data-act="mc-export">Export</button>`,
  )}
  <div class="tiles between">${tile('Systems', rows.length)}
    ${tile(
      'Ready for MC',
      count(({ record, checks }) => !record?.mc && blocking(checks, 'mc').length === 0),
    )}
    ${tile(
      'MC signed',
      count(({ record }) => record?.mc),
    )}${tile(
      'Handed over',
      count(({ record }) => record?.ho),
    )}</div>
  ${register({
    id: 'systems',
    label: 'Systems',
    columns: [NAME, PROGRESS, ...(rows[0]?.checks.map(checkColumn) ?? []), MC, HANDOVER, BUTTONS],
    rows,
    open: 'mc-detail',
    empty: untilWelded('No systems yet. Give welds and test packs a system and they appear here.'),
  })}`
}

const NAME: Column<Row> = {
  ...{ label: 'System', style: 'wide' },
  cell: ({ id, record }) => html`<b>${id}</b> <small class="muted">${record?.desc}</small>`,
}

const PROGRESS: Column<Row> = {
  ...{ label: 'Progress', style: 'whole' },
  cell: ({ checks }) => shareBar(percentDone(checks)),
}

/**
 * `at` is the position of the check in the first row, and each cell reads its own row's check at
 * that position.
 */
const checkColumn = ({ label, short }: SystemCheck, at: number): Column<Row> => ({
  label: short,
  heading: () => html`<span title="${label}">${short}</span>`,
  cell: ({ id, checks }) => figure(id, checks[at]!),
})

/** How many are open, which leads to them. */
function figure(system: string, { k, label, open, total, mc }: SystemCheck): Value {
  if (open.length === 0) return nothingOpen(total)
  // A check that already blocks mechanical completion is marked as bad; one that holds up just the
  // handover keeps the plain tag. The handler of `mc-open` reads the system and the check from the
  // data attributes.
  return html`<button type="button" class="tag ${mc && 'bad'}" data-act="mc-open" data-id="${system}" data-k="${k}"
    title="${label}: ${open.length.toLocaleString('en')} open">${open.length.toLocaleString('en')}</button>`
}

/**
 * A total of zero means there was nothing to do and gives a dash. A tick stands for work that is
 * done, and also for a check that has no total.
 */
const nothingOpen = (total: number | undefined): Value => (total === 0 ? '—' : html`<span class="good-value">✓</span>`)

/**
 * The exceptions are counted in the cell, and their texts stand in its tooltip, one per line.
 */
const signed = ({ date, exceptions = [] }: CompletionCertificate): Html =>
  html`<span class="good-value">✓ ${date}</span> ${exceptions.length > 0 && html`<small class="muted" title="${exceptions.join('\n')}">${plural(exceptions.length, 'exception')}</small>`}`

const ready = html`<span class="tag good">ready</span>`

const MC: Column<Row> = {
  ...{ label: 'MC', style: 'whole' },
  cell({ record, checks }) {
    // A signed certificate comes first, so the cell keeps its date even if something opens again
    // later.
    if (record?.mc) return signed(record.mc)
    // This counts checks and not items: 6 open welds and 4 open punch items that block read "2
    // blocking".
    const { length } = blocking(checks, 'mc')
    return length > 0 ? `${length} blocking` : ready
  },
}

const HANDOVER: Column<Row> = {
  ...{ label: 'Handover', style: 'whole' },
  cell({ record, checks }) {
    if (record?.ho) return signed(record.ho)
    // Without mechanical completion the state of the checks does not matter here, in line with the
    // order that signing demands.
    if (!record?.mc) return html`<span class="muted">after MC</span>`
    // As with MC, the number is that of the checks with something open, not of the open items.
    const { length } = blocking(checks, 'ho')
    return length > 0 ? `${length} open` : ready
  },
}

const BUTTONS: Column<Row> = {
  ...{ label: 'Certificates', unseen: true, stays: true },
  // The next certificate in the order gets a button: MC first, then handover, then neither. The
  // PDF is offered from the first certificate on.
  cell({ id, record }) {
    // `kind` travels as `data-v` and tells the `mc-cert` action which certificate to sign; the PDF
    // button leaves it empty.
    const button = (action: string, label: string, kind = '') =>
      html`<button type="button" class="button small" data-act="${action}" data-id="${id}" data-v="${kind}">${label}</button>`
    return html`<span class="inline-buttons">${!record?.mc && button('mc-cert', 'MC certificate…', 'mc')}
      ${record?.mc && !record.ho && button('mc-cert', 'Handover…', 'ho')}${record?.mc && button('mc-pdf', 'PDF')}</span>`
  },
}

/** Welds show in the weld log, where they are worked through; all else stands in the details. */
function showOpen(system: string, k: string | undefined): void {
  const check = mcStatus(system).find(one => one.k === k)
  // An unknown check, one with nothing open and one whose items are not welds all lead to the
  // details.
  if (!check || !isOfWelds(check)) return void showDetails(system)
  const welds = weldsById()
  // An id that has no weld in the map is dropped, so the log gets existing welds only.
  const open = check.open.flatMap(({ id }) => welds.get(id) ?? [])
  // The same figure stands in the register and in the details dialog, so the way to the weld log
  // goes through `leaveDialog`.
  leaveDialog(() => openWelds('Open in system', `${system} — ${check.label}`, open))
}

/**
 * Judges by the first open item, which assumes that the items of one check are all of the same
 * kind. An empty list counts as not of welds.
 */
const isOfWelds = ({ open }: Pick<SystemCheck, 'open'>): boolean => open[0]?.opens === 'open-weld'

/**
 * Works for a system without a record too: the id is then undefined, and the preset supplies the
 * system's name. Withdrawing is offered under the same condition that `withdraw` tests again,
 * namely MC signed and no handover.
 */
async function showDetails(system: string): Promise<void> {
  const record = completionOf(system)
  await editRecord({
    list: 'systemsMc',
    id: record?.id,
    title: `System ${system}`,
    fields: [{ k: 'desc', label: 'Description', full: true }],
    preset: { system },
    wide: true,
    // Drawn from the record that the editor passes in, not from the one fetched above.
    extra: now => details(system, now),
    deleteLabel: 'Withdraw MC',
    ...(record?.mc && !record.ho && { remove: withdraw }),
  })
}

/**
 * Welds appear as a figure that leads to the weld log, since there can be many of them; other open
 * items are listed by name under their check.
 */
const details = (
  system: string,
  record: SystemCompletionRecord | undefined,
): Html => html`<div class="table-box"><table>
    <thead><tr><th>Check</th><th>Done</th><th>Open</th><th>Blocks</th></tr></thead>
    <tbody>${mcStatus(system).map(
      check => html`<tr><td class="wrap">${check.label}${openRecords(check)}</td><td>${doneText(check)}</td><td>${isOfWelds(check) ? figure(system, check) : check.open.length || nothingOpen(check.total)}</td>
        <td>${check.mc ? 'MC and handover' : 'Handover'}</td></tr>`,
    )}</tbody></table></div>
  ${certificateLine('MC', record?.mc)}${certificateLine('Handover', record?.ho)}${record && sigBadges('mc', record.id)}`

/**
 * `opens` and the id together tell the `open-use` action which record to show and how.
 */
const openRecords = ({ open }: SystemCheck): Html | false =>
  open.length > 0 &&
  !isOfWelds({ open }) &&
  html`<p>${open.map(({ id, name, opens }) => html`<button type="button" class="link" data-act="open-use" data-v="${opens}" data-id="${id}">${name}</button> `)}</p>`

/**
 * `to` and the exceptions add their words only where they hold something, so a mechanical
 * completion without exceptions ends after the signer's name.
 */
const certificateLine = (what: string, certificate: CompletionCertificate | undefined): Html | undefined | false => {
  if (!certificate) return false
  const { date, by, to, exceptions = [] } = certificate
  return html`<p>${what} signed ${date} by ${by}${to && ` to ${to}`}${exceptions.length > 0 && ` with exceptions: ${exceptions.join('; ')}`}</p>`
}

/**
 * The keys become the column headings, with one column for each check. Where `doneText` has
 * nothing to say, the number of open items takes its place, such as "3 open".
 */
const systemRow = ({ id, checks, record }: Row) => ({
  System: id,
  Description: record?.desc,
  ...Object.fromEntries(checks.map(check => [check.label, doneText(check) || `${check.open.length} open`])),
  'MC Signed': record?.mc?.date,
  'MC Exceptions': record?.mc?.exceptions?.join('; '),
  'Handover Signed': record?.ho?.date,
  'Handed To': record?.ho?.to,
})

/**
 * A function and not a fixed value, so each export works out the systems as they are at that time.
 */
const sheet = () => ({ name: 'Systems', rows: mcSystems().map(system => systemRow(rowOf(system))) })

export function installSystemsScreen(): void {
  EXT.lists.systemsMc = { ofProject: 'system', always: { system: '' } }
  EXT.views.mc = {
    draw: systemsView,
    ...{ label: 'Mechanical completion', icon: 'completion', section: 'Field QC', place: 70 },
  }
  // A row's id is the system's name and not the id of a record, since a system may be listed
  // before it has one.
  EXT.actions['mc-detail'] = ({ dataset }) => showDetails(dataset.id ?? '')
  EXT.actions['mc-open'] = ({ dataset }) => showOpen(dataset.id ?? '', dataset.k)
  EXT.actions['mc-export'] = () => exportX('Mechanical completion', [sheet()])
  // The sheet joins the shared exports once the project has a completion record, whereas the
  // screen's own export button makes it regardless.
  EXT.sheets.push(() => (mine('systemsMc').length > 0 ? [sheet()] : []))
}
