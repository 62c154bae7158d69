// An inspection request in its editor. What is chosen from the inspection and test plan brings its point and notice.
import { NO_TIME, timeOfDay, today } from '../../../base/kernel/common/days.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { mine, proj } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { html } from '../../../base/page/html.ts'
import { sigBadges } from '../../quality/window/signatures.ts'
import { isHoldRow } from '../common/hold-points.ts'
import { type InspectionRequest, type ItpRecord, type ItpRow, REQUEST_RESULTS } from '../common/records.ts'
import { partyPoint, REQ_ST } from '../common/requests.ts'
import { activityOf } from './itp-state.ts'
import { requestSettings } from './request-steps.ts'

/** Edits a request, or a new one that begins with what the caller proposes. */
export async function editRequest(id?: string, proposed: Partial<InspectionRequest> = {}): Promise<void> {
  const request = mine('requests').find(one => one.id === id)
  if (id && !request) return
  const usual = usualNotice()
  await editRecord({
    list: 'requests',
    id,
    title: request ? `Inspection request ${request.ref}` : 'New inspection request',
    fields: requestFields(request),
    preset: {
      ref: nextRef('IR', mine('requests')),
      status: 'Requested',
      date: today(),
      notice: usual,
      point: 'Client W',
      created: new Date().toISOString(),
      ...proposed,
    },
    extra: saved =>
      saved
        ? sigBadges('hold', saved.id)
        : html`<p class="muted">Picking an ITP activity fills the activity, the point and the notice from the ITP. Save, then email it from the list.</p>`,
    deleted: 'Request deleted',
    check(values, before) {
      fillFromItp(values, before, usual)
      if (!(values.activity ?? before?.activity)) return { activity: 'Say what is to be inspected' }
      if (values.time) values.time = timeOfDay(values.time)
      return 'time' in values && values.time === undefined ? { time: NO_TIME } : undefined
    },
  })
}

const usualNotice = (): string => `${requestSettings().defaultNoticeHrs} h`

/** Seen as soon as it is chosen. Another choice takes the place of the one before, but of nothing that was typed. */
function chosenFromItp(rowId: string, typed: InspectionRequest): Partial<InspectionRequest> {
  const rows = itpRows().map(({ row }) => row)
  const isTyped = (key: 'activity' | 'notice') => !rows.some(row => row[key] === typed[key])
  const activity = isTyped('activity') ? typed.activity : ''
  const notice = isTyped('notice') ? typed.notice : usualNotice()
  const values: Partial<InspectionRequest> = { rowId }
  fillFromItp(values, { ...typed, activity, notice }, usualNotice())
  // The choice itself is made.
  delete values.rowId
  return { activity, notice, ...values }
}

/** The plan knows the activity, who has to be there, and how long before. */
function fillFromItp(values: Partial<InspectionRequest>, before: InspectionRequest | undefined, usual: string): void {
  const chosen = values.rowId && itpRows().find(({ row }) => row.id === values.rowId)
  if (!chosen) return
  const { itp, row } = chosen
  const now = { ...before, ...values }
  if (!now.activity) values.activity = row.activity
  if ((!now.notice || now.notice === usual) && row.notice) values.notice = row.notice
  values.itpId = itp.id
  values.point = partyPoint(row) ?? now.point ?? ''
}

const POINT_CHOICES = ['Client H', 'Client W', 'TPI H', 'TPI W', 'QC H', 'QC W', 'Review (R)']

export function requestFields(request: InspectionRequest | undefined): readonly FieldDef<InspectionRequest>[] {
  const rows = itpRows().map(({ row }) => [row.id, row.activity] as const)
  // The row of an older request may be none of them any more: its choice stays.
  const { rowId = '', activity = '' } = request ?? {}
  const stored = (request && activityOf(request)?.activity) ?? activity
  const missing = rowId && !rows.some(([id]) => id === rowId) ? [[rowId, stored || rowId] as const] : []
  return [
    { k: 'ref', label: 'Request no.' },
    { k: 'rowId', label: 'ITP activity', type: 'select', options: ['', ...missing, ...rows], fills: chosenFromItp },
    { k: 'activity', label: 'Activity (if not from the ITP)', full: true },
    { k: 'point', label: 'Point', type: 'select', options: POINT_CHOICES },
    { k: 'date', label: 'Planned date', type: 'date' },
    { k: 'time', label: 'Time (hh:mm)' },
    { k: 'location', label: 'Location / system / test pack / welds', full: true },
    { k: 'notice', label: 'Notice required (e.g. 24 h, 2 days)' },
    { k: 'status', label: 'Status', type: 'select', options: REQ_ST },
    { k: 'attendee', label: 'Attended by (client / TPI)' },
    { k: 'result', label: 'Result', type: 'select', options: ['', ...REQUEST_RESULTS] },
    { k: 'notes', label: 'Notes', type: 'textarea', full: true },
  ]
}

/** Of the project's applied ITP, or else of its last one. */
export function itpRows(): { itp: ItpRecord; row: ItpRow }[] {
  const itps = mine('itps')
  const itp = itps.find(({ id }) => id === proj().itpId) ?? itps.at(-1)
  return itp?.rows.filter(isHoldRow).map(row => ({ itp, row })) ?? []
}
