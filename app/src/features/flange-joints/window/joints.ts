// The register of bolted flange joints: target torque, the tool that tightened each, and its verification.

import { today, validDate } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { NUMCMP, plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, tile } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm, askOneOf } from '../../../base/page/dialogs.ts'
import { datalist } from '../../../base/page/fields.ts'
import type { Grid } from '../../../base/page/grid.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import type { Column } from '../../../base/page/register.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { registerScreen } from '../../../base/reports/window/register-screen.ts'
import { tickedRows } from '../../../base/reports/window/ticked-rows.ts'
import { BOLT_SPECS } from '../../../trade/bolts.ts'
import { withInchMark } from '../../../trade/measures.ts'
import { calibrationOn, instrumentFinder } from '../../instruments/common/calibration.ts'
import { instruments } from '../../quality/window/instruments.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { myName } from '../../quality/window/user.ts'
import { packById } from '../../test-packs/window/packs.ts'
import { packChoices } from '../../test-packs/window/punch.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import {
  type FlangeJointRecord,
  isJointDone,
  JOINT_STATUS,
  type JointStatus,
  statusOf,
  targetTorque,
  torqueText,
} from '../common/records.ts'
import { dayTypedOver, tighteningText, withBoth } from '../common/tightenings.ts'

/**
 * The first is preset when many joints are added; the form for a single joint offers a few more.
 */
export const RATINGS = ['150', '300', '600', '900', '1500', '2500']
/**
 * The first is the usual method. targetTorque compares with "Hydraulic tensioner" word for word,
 * so with another wording here a tensioned joint would be given a calculated torque.
 */
const METHODS = ['Torque wrench', 'Hydraulic torque', 'Hydraulic tensioner', 'Hand']
/**
 * The first is preset for a new joint.
 */
const PATTERNS = ['PCC-1 Legacy cross pattern', 'PCC-1 Alternative #1', 'PCC-1 Alternative #2', 'Client procedure']

/** What every new joint begins with. */
export const USUAL = {
  ...{ boltSpec: BOLT_SPECS[0], k: '0.17', stressKsi: '50', method: METHODS[0] },
  status: 'Assembled',
} as const

/**
 * Its keys are fields of a Tightening, so the rows that withBoth stores can be shown and corrected
 * as they are.
 */
const EARLIER: Grid = {
  columns: [
    { k: 'date', label: 'Tightened', type: 'date' },
    { k: 'torque', label: 'Torque (ft·lb)' },
    { k: 'tool', label: 'Tool ID' },
    { k: 'assembler', label: 'By', list: 'staffNames' },
    { k: 'verifiedBy', label: 'Verified by (QC)', list: 'staffNames' },
    { k: 'verifiedDate', label: 'Verified', type: 'date' },
  ],
  add: 'Add tightening',
}

/**
 * A function and not a constant, because the test packs and instruments on offer have to be read
 * at the time the form opens.
 */
const jointFields = (packId?: string): FieldDef<FlangeJointRecord>[] => [
  { k: 'tag', label: 'Joint tag' },
  { k: 'drawing', label: 'Drawing / line', list: 'jointDrawings' },
  { k: 'packId', label: 'Test pack', type: 'select', options: packChoices(packId) },
  { k: 'size', label: 'Flange size (NPS)' },
  {
    ...{ k: 'rating', label: 'Class / rating', type: 'select' },
    options: ['', ...RATINGS, 'API 2000', 'API 3000', 'API 5000', 'Other'],
  },
  { k: 'gasket', label: 'Gasket type' },
  { k: 'boltSpec', label: 'Bolt spec', list: BOLT_SPECS },
  { k: 'boltDia', label: 'Bolt diameter (in)' },
  { k: 'boltQty', label: 'Number of bolts' },
  { k: 'lube', label: 'Lubricant (nut factor K)' },
  { k: 'k', label: 'Nut factor K' },
  { k: 'stressKsi', label: 'Target bolt stress (ksi)' },
  { k: 'torque', label: 'Target torque (ft·lb) — blank = calculated' },
  { k: 'method', label: 'Method', type: 'select', options: METHODS },
  { k: 'tool', label: 'Tool ID (equipment register)', list: instruments() },
  { k: 'pattern', label: 'Tightening pattern / passes', type: 'select', options: PATTERNS },
  { k: 'status', label: 'Status', type: 'select', options: JOINT_STATUS },
  { k: 'assembler', label: 'Assembled / tightened by', list: 'staffNames' },
  { k: 'date', label: 'Date tightened', type: 'date' },
  { k: 'verifiedBy', label: 'Verified by (QC)', list: 'staffNames' },
  { k: 'verifiedDate', label: 'Verified', type: 'date' },
  { k: 'notes', label: 'Notes', type: 'textarea', full: true },
]

/**
 * Kept apart from jointFields, as editJoint adds it only for a joint that has at least one earlier
 * tightening.
 */
const EARLIER_FIELD: FieldDef<FlangeJointRecord> = {
  ...{ k: 'earlierTightenings', label: 'Tightened before', type: 'grid', grid: EARLIER },
}

/**
 * The names come from the welds of the project, not from the joints. Fields refer to this list by
 * its id, so a form that uses it must also put it on the page, as editJoint and addJoints do
 * through "extra".
 */
export const drawingNames = (): Html =>
  datalist('jointDrawings', [...new Set(pWelds().map(({ drawing = '' }) => drawing))].filter(Boolean).sort(plainOrder))

/**
 * Adds a joint when there is no id, and otherwise edits the one with that id. The title, the pack
 * choices and the grid of earlier tightenings all depend on the joint found here.
 */
export function editJoint(id?: string): Promise<FlangeJointRecord | undefined> {
  const joint = db.joints.find(one => one.id === id)
  return editRecord({
    list: 'joints',
    id,
    title: joint ? `Joint ${joint.tag}` : 'Add flange joint',
    fields: [...jointFields(joint?.packId), ...(joint?.earlierTightenings?.length ? [EARLIER_FIELD] : [])],
    preset: {
      tag: nextRef(
        'FJ',
        mine('joints').map(({ tag }) => ({ ref: tag })),
      ),
      ...USUAL,
      pattern: PATTERNS[0],
    },
    wide: true,
    // A dash stands for no torque at all, as with a tensioner and nothing typed.
    result: joint => html`<p>Target torque: <b>${torqueText(joint) || '—'}</b></p>`,
    extra: () => html`${staffNames()}${drawingNames()}
      <p class="muted">Target torque = K × bolt diameter × (target stress × tensile stress area) ÷ 12. Typical starting points: B7 bolting 40–60 ksi; K ≈ 0.16–0.20 for moly / nickel compounds, 0.2 for oiled. Use the gasket maker's and client's values where given.</p>`,
    deleted: 'Record deleted',
    // An object returned here names a field and its error and stops the save. The order matters: a
    // missing tag is refused before any question is asked, and the question on a second tightening
    // comes last, because its answer may change the values.
    async check(values, before) {
      // What was typed goes over what is stored, so a new tool is judged on the stored date, and a
      // new date with the stored tool.
      const { tag, tool = '', date = '' } = { ...before, ...values }
      if (!tag) return { tag: 'Give the joint a tag' }
      // Looks up the tool only when a tool or a date is given and the date is valid. A tool that
      // is not in the register has no calibration to judge and passes without a question.
      const item = (values.tool || values.date) && validDate(date) ? instrumentFinder(db.equipment)(tool) : undefined
      const { ok, text } = item ? calibrationOn(item, date) : { ok: true, text: '' }
      // An expired tool does not forbid saving. Whoever declines returns to the form, with the
      // reason at the tool.
      if (!ok && !(await askConfirm(`${text}. Save anyway?`))) return { tool: text }
      // A new joint has no tightening on record that could be lost.
      return before && keepTightening(before, values)
    },
  })
}

/** Many type a new tightening over the first one, whose torque record would be lost. */
async function keepTightening(joint: FlangeJointRecord, values: Partial<FlangeJointRecord>) {
  // Only a valid date typed over another valid one raises the question; a first date or an
  // unchanged one goes through.
  const day = dayTypedOver(joint, values)
  if (!day) return undefined
  // The two answers lead to different records: "corrected" lets the typed date replace the old
  // one, "again" keeps both tightenings.
  const answer = await askOneOf(
    `Joint ${joint.tag} is on record as tightened on ${day}. Was it tightened on ${values.date}, too?`,
    [
      { answer: 'corrected', label: 'No, the date was wrong' },
      { answer: 'again', label: 'Yes, keep both', style: 'main-action' },
    ],
  )
  // Writes into the values themselves, since the return value can only carry errors. When the
  // typed day is the older one, withBoth puts the stored tightening back as the current one and
  // files the typed one as earlier.
  if (answer === 'again') Object.assign(values, withBoth(joint, values))
  // Closing the question without an answer counts as neither, and the error on the date keeps the
  // form from being saved.
  return answer ? undefined : { date: `Tightened on ${day}, too?` }
}

/** A tool that should not have been used, on the day of the tightening or today. */
function toolCell({ tool, date = '' }: FlangeJointRecord): Value {
  // Without a tool there is nothing to judge, and the cell stays empty.
  if (!tool) return ''
  // A tool due on 2026-04-30 and used on 2026-05-01 gets the tag, even if it was calibrated in
  // time for today. Before there is a valid date, today shows whether the tool could be used now.
  const { ok, text } = calibrationOn(instrumentFinder(db.equipment)(tool), validDate(date) ? date : today())
  return html`${tool} ${!ok && html`<span class="tag bad" title="${text}">cal</span>`}`
}

function statusTag(joint: FlangeJointRecord): Html {
  const status = statusOf(joint)
  // Only a broken joint looks bad. Verified, reinstated and final ones look good, while assembled
  // and tightened ones stay plain, as their verification is still to come.
  const look = status === 'Broken for test' ? 'bad' : isJointDone(joint) ? 'good' : ''
  return html`<span class="tag ${look}">${status}</span>`
}

/**
 * Leaves out what is missing, so a joint with nothing but a bolt spec shows just that, without a
 * stray sign.
 */
const bolts = ({ boltQty, boltDia, boltSpec }: FlangeJointRecord): string =>
  [boltQty && `${boltQty}×`, withInchMark(boltDia), boltSpec].filter(Boolean).join(' ')

/**
 * The arrow around shown() is needed: the variable is declared further down and gets its real
 * function only on installation. Passing shown itself would fail while the module loads.
 */
const ticked = tickedRows<FlangeJointRecord>(
  'joints',
  () => shown(),
  ({ tag }) => `joint ${tag}`,
)

/**
 * Stands after "ticked", whose column of boxes it takes in as its first entry.
 */
const COLUMNS: readonly Column<FlangeJointRecord>[] = [
  ticked.column,
  { label: 'Tag', cell: ({ tag }) => html`<b>${tag}</b>` },
  { label: 'Drawing', cell: ({ drawing }) => drawing, style: 'whole' },
  { label: 'Pack', cell: ({ packId }) => packById(packId)?.number },
  { label: 'Size / class', cell: ({ size, rating }) => [withInchMark(size), rating].filter(Boolean).join(' ') },
  {
    label: 'Bolting',
    cell: joint => html`${bolts(joint)} <small class="muted">${joint.gasket}</small>`,
    style: 'wide',
  },
  {
    label: 'Torque',
    // Shows the typed torque, or else the calculated one, with its unit.
    cell: joint => torqueText(joint) || '—',
    style: 'number',
  },
  { label: 'Tool', cell: toolCell },
  { label: 'Status', cell: statusTag, style: 'whole' },
  {
    ...{ label: 'Verified', style: 'whole' },
    cell: ({ verifiedBy, verifiedDate }) => [verifiedBy, verifiedDate].filter(Boolean).join(' · '),
  },
]

/**
 * Changes all ticked joints in one step with one undo. Joints of other projects are left out, even
 * if their ids were ticked.
 */
function mark(status: JointStatus): void {
  const joints = mine('joints').filter(({ id }) => ticked.ids().has(id))
  if (joints.length === 0) return toast('Tick joints first')
  const said = `${plural(joints.length, 'joint')} marked ${status.toLowerCase()}`
  // Taken before the records are changed in place, so that undo finds the old status.
  takeUndo(said)
  // Verifying puts down the user and today, over any earlier verification. Any other status gets a
  // day of reinstatement, which fits because the buttons offer only these two.
  const more = status === 'Verified' ? { verifiedBy: myName(), verifiedDate: today() } : { reinstated: today() }
  for (const joint of joints) Object.assign(joint, { status, ...more })
  // The ticks are dropped once used, so that a second click cannot mark the same joints again.
  ticked.clear()
  commit(joints)
  showUndo(said)
}

/**
 * Without joints there are no tiles at all. "Not yet verified" includes the broken ones, so the
 * tiles overlap and do not add up to the total.
 */
function tiles(): Html | false {
  const joints = mine('joints')
  // Counted beforehand because the tile needs it twice, as its number and to decide on the
  // warning.
  const broken = joints.filter(joint => statusOf(joint) === 'Broken for test').length
  return (
    joints.length > 0 &&
    html`<div class="tiles between">${tile('Joints', joints.length)}
      ${tile('Not yet verified', joints.filter(joint => !isJointDone(joint)).length)}
      ${tile('Broken for test', broken, broken ? 'warn' : '')}
      ${tile('Final', joints.filter(joint => statusOf(joint) === 'Final').length)}</div>`
  )
}

/**
 * Unlike the screen, the sheet has the torque without an added unit, as its heading names one, and
 * the status as stored, which is blank where none was set. Eight bolts become "8 x " and then
 * diameter and spec; earlier tightenings share one cell, parted by semicolons.
 */
const jointRow = (joint: FlangeJointRecord): SheetRow => ({
  Tag: joint.tag,
  Drawing: joint.drawing,
  'Test Pack': packById(joint.packId)?.number ?? '',
  Size: joint.size,
  Class: joint.rating,
  Gasket: joint.gasket,
  Bolts: [joint.boltQty, [withInchMark(joint.boltDia), joint.boltSpec].filter(Boolean).join(' ')]
    .filter(Boolean)
    .join(' x '),
  K: joint.k,
  'Stress ksi': joint.stressKsi,
  'Torque ft-lb': targetTorque(joint),
  Method: joint.method,
  Tool: joint.tool,
  Pattern: joint.pattern,
  Status: joint.status,
  'Tightened By': joint.assembler,
  Date: joint.date,
  'Verified By': joint.verifiedBy,
  Verified: joint.verifiedDate,
  'Tightened Before': (joint.earlierTightenings ?? []).map(tighteningText).join('; '),
})

/**
 * A stand-by that lists nothing until installJointRegister puts the function of the screen in its
 * place.
 */
let shown = (): FlangeJointRecord[] => []

/**
 * Fills in "shown" through registerScreen first, and then installs the ticks that read their rows
 * from it.
 */
export function installJointRegister(): void {
  EXT.lists.joints = {
    labels: () => jointFields(),
    ofProject: 'flange joint',
    always: { tag: '' },
    sometimes: { drawing: '', packId: '', earlierTightenings: [{}] },
  }
  shown = registerScreen({
    screen: 'joints',
    list: 'joints',
    label: 'Flange joints',
    icon: 'joints',
    section: 'Field QC',
    place: 30,
    heading: 'Flange joints',
    text: 'Every bolted joint: bolting and gasket, target torque worked out from the bolt stress and nut factor (ASME PCC-1 approach), who tightened it with which calibrated tool, QC verification, and joints broken for a test and reinstated. Joints in a test pack are part of its readiness.',
    add: 'Add joint',
    // The action behind this button is set by installAddJoints.
    buttons: () => html`<button class="button" data-act="joint-bulk">Add several…</button>`,
    edit: editJoint,
    above: tiles,
    columns: COLUMNS,
    // Sorts a copy, so the order of the list it reads from stays as it was.
    rows: () => mine('joints').toSorted((a, b) => NUMCMP(a.tag, b.tag)),
    filters: [
      { label: 'Open', test: joint => !isJointDone(joint) },
      { label: 'Broken for test', test: joint => statusOf(joint) === 'Broken for test' },
      { label: 'All', test: () => true },
    ],
    // Each data-v is stored as the status word for word, so it has to be one of JOINT_STATUS.
    summary: () =>
      html`<button class="button small" data-act="joint-status" data-v="Reinstated">Mark selected reinstated</button>
        <button class="button small" data-act="joint-status" data-v="Verified">Mark selected verified</button>`,
    empty: { text: 'No joints here.' },
    sheet: { what: 'Flange joints', name: 'Joints', row: jointRow },
  })
  ticked.install()
  // The cast checks nothing at run time; it relies on the buttons above for a valid status.
  EXT.actions['joint-status'] = ({ dataset }) => mark(dataset.v as JointStatus)
}
