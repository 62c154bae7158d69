// What the schedule will need an inspection for in the next weeks, and the requests that call for it.
import { inDays, today } from '../../../base/kernel/common/days.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { afterScreen } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { register } from '../../../base/page/register.ts'
import { editRequest } from '../../itp/window/edit-request.ts'
import { type ComingInspection, comingInspections, isOffSchedule, requestFor } from '../common/inspections.ts'

/**
 * The range is worked out anew at each call, so the list moves on with the calendar. Both ends
 * count: with 21 days, an activity that starts today or on day 21 is listed, while one that began
 * yesterday or starts on day 22 is not.
 */
const schedForecast = (days = 21): ComingInspection[] =>
  comingInspections(mine('schedule'), mine('requests'), [today(), inDays(days)])

/** A section of a screen; none while nothing comes up. */
export function comingUp(heading: string, pointsLabel: string): Html | false {
  // Without a coming activity the result is false, which callers can put straight into their page
  // or hand on, so no heading stands over an empty table.
  const coming = schedForecast()
  return (
    coming.length > 0 &&
    html`<div class="section-head"><h2>${heading}</h2></div>
    ${register<ComingInspection>({
      id: 'comingInspections',
      label: heading,
      columns: [
        { label: 'Starts', cell: ({ start }) => start },
        { label: 'Activity', cell: ({ code, name }) => (code ? `${code} — ${name}` : name), style: 'wide' },
        { label: pointsLabel, cell: ({ points }) => points.join('; '), style: 'wide' },
        {
          ...{ label: 'Request', unseen: true, stays: true },
          cell: called,
        },
      ],
      rows: coming,
      empty: { text: '' },
    })}`
  )
}

/**
 * The last cell has three states: a button while no request is raised, a warning with the
 * requested date once the schedule no longer agrees with the request, and a plain tag while both
 * agree.
 */
function called(inspection: ComingInspection): Html {
  const { id, raised } = inspection
  // This must come first, as the tags below read the date of a request that exists.
  if (!raised)
    return html`<button class="button small" data-act="req-from-sched" data-id="${id}">Raise request</button>`
  return isOffSchedule(inspection)
    ? html`<span class="tag warn" title="The schedule has moved since">requested for ${raised.date}</span>`
    : html`<span class="tag good">requested</span>`
}

export function installComingInspections(): void {
  EXT.actions['req-from-sched'] = ({ dataset }) => {
    // The button carries just the id. If a new import or a removal has taken that activity away in
    // the meantime, nothing is found and no form opens.
    const activity = mine('schedule').find(({ id }) => id === dataset.id)
    return activity && editRequest(undefined, requestFor(activity))
  }
  // For a screen other than the requests the callback gives false, which adds nothing.
  afterScreen.add(
    screen => screen === 'requests' && comingUp('Coming up (from the schedule)', 'Hold / witness points likely needed'),
  )
}
