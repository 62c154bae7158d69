// Requests for inspection: the client or the third party inspector is told of a hold or witness point in time.
import { hoursBetween, localNow, today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { mine, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { render, screenHead, tile } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import type { InspectionRequest } from '../common/records.ts'
import { isOpen, isShortNotice, isSoon, plannedAt, requestFlags } from '../common/requests.ts'
import { editRequest, itpRows, requestFields } from './edit-request.ts'
import { installRequestSteps, requestSettings } from './request-steps.ts'

/**
 * Sorts a copy; a request without a planned time is compared as an empty text.
 */
const inOrder = (requests: readonly InspectionRequest[]): InspectionRequest[] =>
  requests.toSorted((a, b) => plainOrder(plannedAt(a) ?? '', plannedAt(b) ?? ''))

/**
 * Hours from sending to confirmation: sent at 08:00 and confirmed at 13:30 gives 5.5. Callers must
 * expect undefined, and also a negative number when the confirmation is older than the sending.
 */
const responseHrs = ({ sentAt, confirmedAt }: InspectionRequest): number | undefined =>
  hoursBetween(sentAt, confirmedAt)

/**
 * The key is what a chip sends and what filter holds; the test picks the rows of the register.
 */
const FILTERS: readonly [key: string, label: string, test: (request: InspectionRequest) => boolean][] = [
  ['upcoming', 'Open', isOpen],
  ['week', 'Next 14 days', request => isSoon(request, today())],
  ['done', 'Done', ({ status }) => status === 'Done' || status === 'Waived'],
  ['all', 'All', () => true],
]

/**
 * Must be one of the keys above, since requestsView takes the match for granted. It lives in
 * memory alone and is back at the open requests after a restart.
 */
let filter = 'upcoming'

/**
 * The functions response and steps are declared further down and can be named here because
 * declarations are hoisted. inShort is a constant, so it may be used just inside a cell function,
 * which runs later.
 */
const COLUMNS: readonly Column<InspectionRequest>[] = [
  { label: 'Request', cell: ({ ref }) => ref },
  { label: 'Planned', cell: ({ date, time }) => `${date} ${time}` },
  { label: 'Activity', cell: ({ activity }) => activity, style: 'wide' },
  { label: 'Point', cell: ({ point }) => html`<span class="tag ${point.includes('H') && 'bad'}">${point}</span>` },
  { label: 'Location', cell: ({ location }) => location },
  {
    label: 'Notice',
    cell: request => html`${request.notice} ${isShortNotice(request) && html`<span class="tag bad">short</span>`}`,
  },
  {
    label: 'Status',
    // "Accepted with comments" is cut to "with comments" to read on from the status, while a plain
    // "Accepted" stays whole, in lower case. Anything after a dash is dropped.
    cell: ({ status, result }) =>
      html`<span class="tag ${(status === 'Done' || status === 'Confirmed') && 'good'}">${status}</span> <small class="muted">${inShort(result)}</small>`,
    style: 'whole',
  },
  { label: 'Response', cell: response, style: 'whole' },
  { label: 'Next step', unseen: true, cell: steps, stays: true },
]

/** Beside the status: "Done with comments", "Postponed: rejected". */
const inShort = (result = ''): string => result.toLowerCase().replace(/^accepted (?=with)| — .*/g, '')

/**
 * A response time of 0 hours is a real answer, hence the comparison with undefined. Without a
 * response time the cell tells when the request was sent, or that it wasn't.
 */
function response(request: InspectionRequest): Html {
  const hours = responseHrs(request)
  if (hours !== undefined) return html`${hours.toFixed(1)} h`
  return request.sentAt ? html`sent ${request.sentAt.replace('T', ' ')}` : html`<span class="tag">not sent</span>`
}

function steps(request: InspectionRequest): Html {
  const { id, sentAt, status } = request
  const button = (action: string, label: string) =>
    html`<button class="button small" data-act="${action}" data-id="${id}">${label}</button> `
  // Whoever has to come again is asked again.
  const isToSend = isOpen(request) && (!sentAt || status === 'Postponed')
  // An unsent open request can be emailed or closed. Once sent, a requested one offers "Confirmed"
  // instead of "Email". After a postponement "Email" returns, and send sets the status back to
  // Requested.
  return html`${isToSend && button('req-send', 'Email')}${status === 'Requested' && sentAt && button('req-confirm', 'Confirmed')}${isOpen(request) && button('req-done', 'Done ✍')}`
}

/**
 * The tiles count all requests of the list, whatever chip is chosen; the filter applies to the
 * register alone.
 */
function requestsView(): Html {
  const requests = inOrder(mine('requests'))
  const { to, cc } = requestSettings()
  const [, , test] = FILTERS.find(([key]) => key === filter)!
  const soon = lookAhead(requests)
  const short = requests.filter(isShortNotice).length
  // Negative times are left out, as they would pull the average down. Zero counts.
  const times = requests.map(responseHrs).filter(hours => hours !== undefined && hours >= 0) as number[]
  // Times of 2 and 5 hours give 3.5. Without any there is a dash, which also avoids dividing by
  // zero.
  const average = times.length ? (times.reduce((sum, hours) => sum + hours, 0) / times.length).toFixed(1) : '—'
  // The key ends up in data-k and names the setting that the req-address input writes.
  const address = (key: 'to' | 'cc', label: string, value: string, hint = '') =>
    html`<label>${label} <input data-input="req-address" data-k="${key}" value="${value}" placeholder="${hint}" autocomplete="off"></label>`
  return html`${screenHead(
    'Inspection requests',
    'Notify the client or third party of hold and witness points with the notice the ITP requires. Each request is emailed from your mail program, then tracked: confirmed, attended, released — with response times and short-notice requests flagged.',
    html`<button class="button" data-act="req-export">Export / look-ahead</button>
      <button class="button main-action" data-act="req-new">New request</button>`,
  )}
  <div class="tiles between">${tile('Open', requests.filter(isOpen).length)}${tile('Next 14 days', soon.length)}${tile('Short notice', short, short ? 'warn' : '')}
    ${tile('Avg. response (h)', average)}${tile('No-shows / waived', requests.filter(({ status }) => status === 'Waived').length)}</div>
  <div class="toolbar">${chips(
    'req-filter',
    filter,
    FILTERS.map(([key, label]) => [key, label]),
  )}<span class="apart">${address('to', 'Send to', to, 'client QC email')} ${address('cc', 'Cc', cc)}</span></div>
  ${register({
    id: 'requestList',
    label: 'Inspection requests',
    columns: COLUMNS,
    rows: requests.filter(test),
    open: 'req-edit',
    empty: { text: nothingYet(requests.length > 0), buttons: [['New request', 'req-new']] },
  })}`
}

/**
 * Tells an empty filter from an empty register. In the latter case the hint depends on whether
 * there are rows of a plan to raise requests from.
 */
function nothingYet(hasRequests: boolean): string {
  if (hasRequests) return 'Nothing here.'
  return itpRows().length
    ? 'No requests yet. Raise one for the next hold or witness point.'
    : 'No requests yet. Apply an ITP to the project to raise requests from its hold and witness points, or raise one by hand.'
}

/** Inspections of the next fourteen days. */
const lookAhead = (requests: readonly InspectionRequest[]): InspectionRequest[] =>
  requests.filter(request => isSoon(request, today()) && !['Done', 'Cancelled'].includes(request.status))

/**
 * Exports the whole register in order of planned time, not just what the chosen filter shows. The
 * second sheet repeats the coming inspections in fewer columns.
 */
function exportRequests(): Promise<void> {
  const requests = inOrder(mine('requests'))
  const soon = lookAhead(requests)
  return exportX('Inspection requests', [
    { name: 'Requests', rows: requests.map(requestRow) },
    {
      name: 'Look-ahead 14 days',
      rows: soon.map(({ date, time, ref, activity, point, location, status }) => ({
        Date: date,
        Time: time,
        Request: ref,
        Activity: activity,
        Point: point,
        Location: location,
        Status: status,
      })),
    },
  ])
}

/**
 * The keys become the column headings of the sheet. The trim removes the space that is left after
 * the date when no time is given, and an unknown response time leaves its cell empty.
 */
const requestRow = (request: InspectionRequest): SheetRow => ({
  Request: request.ref,
  Planned: `${request.date} ${request.time ?? ''}`.trim(),
  Activity: request.activity,
  Point: request.point,
  Location: request.location,
  Notice: request.notice,
  Sent: request.sentAt,
  Confirmed: request.confirmedAt,
  'Response h': responseHrs(request)?.toFixed(1) ?? '',
  Status: request.status,
  Result: request.result,
  Attended: request.attendee,
})

/**
 * Ties the screen to the app: list, settings, view, actions, inputs and flags. The steps of a
 * single request are registered by installRequestSteps at the end.
 */
export function installRequests(): void {
  EXT.lists.requests = {
    labels: () => requestFields(undefined),
    ofProject: 'inspection request',
    always: { point: '' },
  }
  EXT.projects.push(({ settings }) => {
    // Fills in the settings where a project has none and leaves existing ones untouched;
    // requestSettings depends on this having run.
    settings.requests ??= { defaultNoticeHrs: 24, to: '', cc: '' }
  })
  EXT.views.requests = {
    draw: requestsView,
    label: 'Inspection requests',
    icon: 'requests',
    section: 'Quality management',
    place: 40,
  }
  // Wrapped so that the clicked element isn't passed on as the id of a request.
  EXT.actions['req-new'] = () => editRequest()
  EXT.actions['req-edit'] = ({ dataset }) => editRequest(dataset.id)
  EXT.actions['req-export'] = exportRequests
  EXT.actions['req-filter'] = ({ dataset }) => {
    // The filter isn't part of any record, so the screen is drawn again without saving.
    filter = dataset.v ?? 'upcoming'
    render()
  }
  EXT.inputs['req-address'] = field => {
    // The settings are part of the project's record, so it is the project that gets saved. Spaces
    // around an address are dropped.
    Object.assign(requestSettings(), { [field.dataset.k ?? '']: field.value.trim() })
    persist(proj())
  }
  // A function, so that the flags are worked out against the time at which they are asked for.
  EXT.flags.push(() => requestFlags(mine('requests'), localNow()))
  installRequestSteps()
}
