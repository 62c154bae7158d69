// One test pack: how far it is, what still stands in the way of its test, the test itself, and all that belongs to it.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import { byName, inShort, listed, plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { holdText, leastText, psigText } from '../../../trade/pressures.ts'
import { instrumentFinder } from '../../instruments/common/calibration.ts'
import { sigBadges } from '../../quality/window/signatures.ts'
import { byDrawing, drawingText, weldName } from '../../welding/common/named-weld.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { otherExams } from '../../welding/common/results.ts'
import { dayOfTest, gaugeStatus, MOST_NAMED, type OpenItem, type ReadinessCheck } from '../common/readiness.ts'
import { isAt, type TestPackRecord } from '../common/records.ts'
import { changedSinceTest, pressureProblem } from '../common/test-result.ts'
import { packReq, packTag, readiness } from './packs.ts'
import { punchTable } from './punch.ts'

/**
 * Draws everything about one pack from a single call of readiness: its checks fill the readiness
 * card, its welds the table, and ready decides how the release button looks. The sections below
 * only produce markup; changes go through the actions named in data-act.
 */
export function packDetail(pack: TestPackRecord): Html {
  const { id, number, system, description } = pack
  const { checks, welds, excluded, ready } = readiness(pack)
  return html`<p><button class="link" data-act="tp-back">Test packs</button> ›</p>
  ${screenHead(
    `Test pack ${number}`,
    [system, description].filter(Boolean).join(' — '),
    html`<button class="button" data-act="tp-pdf" data-id="${id}">Test pack PDF</button>
      <button class="button" data-act="punch-edit">Add punch item</button>
      <button class="button" data-act="tp-edit" data-id="${id}">Edit / record test</button>`,
  )}
  <ol class="pack-steps">${steps(pack, ready, changedSinceTest(pack, welds).length > 0).map(step)}</ol>
  ${sigBadges('pack', id)}
  <div class="cards">
    <section class="card"><div class="section-head"><h2>Readiness</h2>${packTag(pack)}</div>
      <div class="checks">${checks.map(check => checkLine(pack, check))}</div></section>
    <section class="card"><div class="section-head"><h2>Test</h2></div>${testCard(pack)}</section>
  </div>
  <div class="section-head"><div><h2>Welds in this pack (${welds.length})</h2>
      <p>Welds join by the pack's drawings, or are added here by hand.${
        excluded > 0 &&
        html` ${plural(excluded, 'weld')} taken out by hand — <button class="link" data-act="tp-restore" data-id="${id}">put back</button>.`
      }</p></div>
    <button class="button" data-act="tp-addwelds" data-id="${id}">Add welds…</button></div>
  ${register({
    id: 'packWelds',
    label: 'Welds in this pack',
    columns: [...WELD_COLUMNS, removal(id)],
    rows: byDrawing(byName(welds, ({ weldNo }) => weldNo)),
    open: 'open-weld',
    empty: { text: "No welds match this pack's drawings yet." },
  })}
  <div class="section-head"><h2>Punch list</h2></div>
  ${punchTable(id)}`
}

/**
 * One entry of the bar at the top. steps decides what it says and step draws it.
 */
interface Step {
  label: string
  /** "done", or what else there is to say; nothing while it is still to do. */
  state: string
  /** The test was passed without it, or was not passed. */
  problem?: keyof typeof PROBLEM_MARKS | false
  /**
   * The button that takes the pack further, or false when there is nothing to do at this point.
   */
  action?: Html | false
}

/**
 * The keys are the allowed values of Step.problem and also become the class of the list item, so a
 * new key needs a style as well as a mark.
 */
const PROBLEM_MARKS = { missed: '!', failed: '✕' }

/**
 * Turns the signatures, dates and status of the pack into the steps of the bar. Each is judged on
 * its own, so a later one can be done while an earlier one is marked as missed.
 */
function steps(pack: TestPackRecord, ready: boolean, isChanged: boolean): Step[] {
  const { id, walkdown, walkdownSig, releasedSig, status, testDate, result } = pack
  // Only the exact text "Not required" lifts the walkdown; a pack without a value needs one.
  const needsWalkdown = walkdown !== 'Not required'
  // Only the edit button carries data-k. The tp-edit action reads it to put the cursor into the
  // test date, so that name must match the key in packFields.
  const button = (action: string, label: string, look = '', tip = '') =>
    html`<button class="button small ${look}" data-act="${action}" data-id="${id}" title="${tip}" ${action === 'tp-edit' && html`data-k="testDate"`}>${label}</button>`
  // Once dayOfTest gives a day, a missing signature is no longer something to do but something
  // missed, and is marked with "!".
  const isPassed = dayOfTest(pack) !== undefined
  // Just a hint on the button, which stays usable: open checks do not block the release.
  const notYet = 'Not every check is clear — you can still release with the open items waived'
  // The order gives the steps their numbers. After a test, "test again" is offered for a failed
  // pack or when a weld was changed since, and acceptance only for the result Pass.
  return [
    {
      label: 'Walkdown',
      state: !needsWalkdown ? 'not required' : walkdownSig ? 'done' : '',
      problem: isPassed && needsWalkdown && !walkdownSig && 'missed',
      action: needsWalkdown && !walkdownSig && button('tp-walkdown', 'Record walkdown ✍'),
    },
    {
      label: 'Released for test',
      state: releasedSig ? 'done' : isPassed ? 'not on record' : '',
      problem: isPassed && !releasedSig && 'missed',
      action:
        !releasedSig &&
        !isAt(pack, 'Tested', 'Accepted', 'Failed') &&
        button('tp-release', 'Release for test ✍', ready ? 'main-action' : '', ready ? '' : notYet),
    },
    {
      label: 'Tested',
      state: testDate ? `${testDate} · ${result || 'no result'}` : '',
      problem: result === 'Fail' && 'failed',
      action: testDate
        ? (status === 'Failed' || isChanged) &&
          button('tp-again', 'Repaired: test again', '', 'Keeps the earlier test on record')
        : button('tp-edit', 'Record test'),
    },
    {
      label: 'Accepted',
      state: status === 'Accepted' ? 'done' : '',
      action: result === 'Pass' && status !== 'Accepted' && button('tp-accept', 'Accept test ✍'),
    },
  ]
}

/**
 * A problem goes before a state, and any state at all earns the tick, "not required" included.
 * Without either the number is shown, so an untouched third step reads 3.
 */
const step = ({ label, state, problem, action }: Step, at: number): Html =>
  html`<li class="${problem || (state && 'done')}"><span class="step-no">${problem ? PROBLEM_MARKS[problem] : state ? '✓' : at + 1}</span>
    <div><b>${label}</b>${state && state !== 'done' && html` <span class="muted">${state}</span>`}</div>${action}</li>`

/**
 * Draws one check with its mark, its explanation and the buttons for its waiver.
 */
function checkLine(pack: TestPackRecord, check: ReadinessCheck): Html {
  const { key, label, ok, waived } = check
  // ok is asked first: a check that has come clear shows the tick even if a waiver is still on it.
  const mark = ok
    ? html`<span class="tag good">✓</span>`
    : waived
      ? html`<span class="tag warn">waived</span>`
      : html`<span class="tag bad">✕</span>`
  // Here data-k holds the key of the check, so the action knows which one of the pack is meant.
  const act = (action: string, text: string, tip = '') =>
    html`<button class="button small" data-act="${action}" data-id="${pack.id}" data-k="${key}" title="${tip}">${text}</button>`
  // Offered for a failed pack too, since it is tested again, but no longer once the pack is Tested
  // or Accepted.
  const mayWaive = !ok && !waived && !isAt(pack, 'Tested', 'Accepted')
  return html`<div class="check-line">${mark}<div><b>${label}</b>
      <p class="muted">${detail(check)}${waived && ` — waived: ${waived.reason} (${waived.by}, ${waived.date})`}</p></div>
    ${mayWaive && act('tp-waive', 'Waive…', 'Proceed with this item open — the reason is recorded and signed')}
    ${waived && act('tp-unwaive', 'Undo waiver')}</div>`
}

/** Each open item leads to its record. */
function detail({ detail, open, counted }: ReadinessCheck): Value {
  // Without a count there are no single records to lead to, so the plain text is enough.
  if (!counted) return detail
  // The first MOST_NAMED items are shown at once. The rest go into a part that is folded up and
  // says how many there are, so no open item is dropped.
  const [first, others] = [open.slice(0, MOST_NAMED), open.slice(MOST_NAMED)]
  return html`${counted}: ${links(first)}${
    others.length > 0 &&
    html`<details><summary>${others.length.toLocaleString('en')} more</summary>${links(others)}</details>`
  }`
}

/**
 * The default pair keeps an item that opens nothing from failing when it is taken apart; its
 * button then has an empty action.
 */
const links = (items: readonly OpenItem[]): Html =>
  html`${items.map(
    ({ name, opens: [action, id] = ['', ''] }, at) =>
      html`${at > 0 && ', '}<button class="link" data-act="${action}" data-id="${id}" data-v="${id}">${name}</button>`,
  )}`

/**
 * Puts what the code demands and what was recorded into one table. Earlier tests come last, each
 * with its own date and pressure.
 */
function testCard(pack: TestPackRecord): Html {
  const { code, type, medium, design, gauges, witness, clientRep, earlierTests = [] } = pack
  // Undefined as long as no minimum can be worked out; the row then asks for the design pressure.
  const required = packReq(pack)
  // Empty unless the pack has passed with a valid test date, as changedSinceTest looks at no other
  // tests.
  const names = changedSinceTest(pack, readiness(pack).welds).map(weldName)
  // A list of no or one row, so that spreading it into the table adds the line only when there is
  // a weld to name.
  const changed: [string, Value][] =
    names.length > 0
      ? [['Since then', html`<b class="bad-value">test again</b> — welded or repaired: ${inShort(names)}`]]
      : []
  const rows: [label: string, value: Value][] = [
    ['Code / type', [code, type, medium].filter(Boolean).join(' · ')],
    ['Design pressure', design ? psigText(design) : '—'],
    [
      'Minimum test pressure',
      required
        ? html`<b>${leastText(required.least, design)}${required.holdMin > 0 && `, hold ${required.holdMin} min`}</b>
            <p class="muted">${required.ref}</p>${required.note && html`<p class="muted">${required.note}</p>`}`
        : 'enter the design pressure',
    ],
    ['Gauges', listed(gauges).length > 0 ? listed(gauges).map(gauge => gaugeLine(pack, gauge)) : '—'],
    ['Recorded', recorded(pack)],
    ...changed,
    ['Witness', [witness, clientRep].filter(Boolean).join(' · ') || '—'],
    ...earlierTests.map(({ testDate, testPressure, result }): [string, Value] => [
      result === 'Pass' ? 'Passed before' : 'Failed before',
      `${testDate} · ${psigText(testPressure)}`,
    ]),
  ]
  return html`<table class="pack-test"><tbody>${rows.map(
    ([label, value]) => html`<tr><td class="muted">${label}</td><td class="wrap">${value}</td></tr>`,
  )}</tbody></table>`
}

function gaugeLine(pack: TestPackRecord, gauge: string): Html {
  // The status is taken for this pack and today together, so the same gauge can read differently
  // on another pack.
  const { ok, text } = gaugeStatus(pack, instrumentFinder(db.equipment)(gauge), today())
  return html`<div>${gauge} <span class="tag ${ok ? 'good' : 'bad'}">${text}</span></div>`
}

function recorded(pack: TestPackRecord): Value {
  const { testDate, testPressure, holdMin, result } = pack
  // The date decides: a pressure or result entered without a valid test date is not shown as a
  // test.
  if (!validDate(testDate)) return 'not yet tested'
  // A missing pressure counts as none. Against a minimum of 225 psig the line then shows "? psig"
  // and the tag as well. The tag judges the pressure alone, not the time it was held.
  const problem = pressureProblem(pack, packReq(pack))
  return html`${testDate} · ${testPressure ? psigText(testPressure) : '? psig'} for ${holdText(holdMin)} · <b>${result || 'no result'}</b>
    ${problem && html`<span class="tag bad">below minimum</span>`}`
}

/**
 * The same for every pack. The button that takes a weld out needs the id of its pack, so
 * packDetail adds that column itself.
 */
const WELD_COLUMNS: readonly Column<WeldRecord>[] = [
  { label: 'Weld', cell: ({ weldNo }) => html`<b>${weldNo}</b>` },
  { label: 'Drawing', cell: drawingText, style: 'whole' },
  { label: 'Welder', cell: ({ welders }) => welders },
  { label: 'Welded', cell: ({ weldDate }) => weldDate },
  { label: 'Visual', cell: ({ visual }) => visual },
  { label: 'NDE', cell: lotExam },
  { label: 'Other NDE / PWHT', cell: otherExams, style: 'wide' },
  { label: 'Hold', cell: ({ hold }) => hold && html`<span class="tag bad">HOLD</span>` },
]

/** Of a weld that is selected for NDE: "RT Accept". */
function lotExam({ ndeSelected, ndeMethod, ndeResult }: WeldRecord): string {
  // A selected weld without a result reads "RT pending". One with a result is shown even if it is
  // no longer selected; otherwise the cell stays empty.
  return ndeSelected || ndeResult ? [ndeMethod, ndeResult || 'pending'].filter(Boolean).join(' ') : ''
}

/**
 * Made for each pack, because a row of the table knows its weld but not the pack it is shown in.
 */
const removal = (packId: string): Column<WeldRecord> => ({
  label: 'Take out',
  unseen: true,
  stays: true,
  // data-id is the pack and data-w the weld; the action needs both.
  cell: ({ id }) =>
    html`<button class="button small quiet only-icon" data-act="tp-rmweld" data-id="${packId}" data-w="${id}" title="Take this weld out of the pack">✕</button>`,
})
