// Records one furnace load or heating chart, one set of hardness readings or one PMI run against many welds.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import type { FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { readings } from '../../../trade/hardness.ts'
import { calibrationProblem, instruments } from '../../quality/window/instruments.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { heatReqs } from '../common/heat-treatment.ts'
import {
  type HeatExam,
  type HeatMethod,
  missesHardness,
  recordExam,
  shortSoak,
  soakProblem,
} from '../common/treatment-exams.ts'

/**
 * What differs between the methods in the form: its wording, and the fields that stand between the
 * date and the instrument.
 */
interface Recorded {
  name: string
  report: string
  instrument: string
  own: readonly FieldDef<HeatExam>[]
}

/**
 * Both an option of the select and its starting value, so the two must stay the same text.
 */
const LOCAL = 'Local (electric resistance)'

const METHODS: Record<HeatMethod, Recorded> = {
  PWHT: {
    name: 'PWHT',
    report: 'Chart / report no.',
    instrument: 'Recorder / thermocouple ID',
    own: [
      { k: 'temp', label: 'Soak temperature (°F)', hint: 'e.g. 1150, 620 °C' },
      { k: 'hold', label: 'Soak time (min)', hint: 'e.g. 60' },
      { k: 'how', label: 'Method', type: 'select', options: [LOCAL, 'Furnace', 'Induction'] },
    ],
  },
  HT: {
    name: 'hardness test',
    report: 'Report no.',
    instrument: 'Hardness tester ID',
    own: [
      {
        k: 'readings',
        label: 'Readings (one weld: weld, HAZ, base — comma separated)',
        hint: 'e.g. 185, 192, 178',
        full: true,
      },
    ],
  },
  PMI: {
    name: 'PMI',
    report: 'Report no.',
    instrument: 'Analyzer ID',
    own: [{ k: 'readings', label: 'Alloy found / remarks', hint: 'e.g. 316L confirmed', full: true }],
  },
}

/**
 * Spread under the typed values so that a record has each of these fields, whatever the form
 * asked: a hardness record gets an empty temp and hold.
 */
const EMPTY = {
  result: '',
  report: '',
  date: '',
  readings: '',
  equip: '',
  by: '',
  temp: '',
  hold: '',
  how: '',
} as const

/** Answers whether something was recorded. */
export async function recordHeat(method: HeatMethod, ids: ReadonlySet<string>): Promise<boolean> {
  // Keeps only ids that are among the welds of pWelds, so a tick left from a weld no longer listed
  // there is neither counted nor recorded.
  const meant = new Set(pWelds().flatMap(({ id }) => (ids.has(id) ? [id] : [])))
  const count = plural(meant.size, 'weld')
  if (meant.size === 0) {
    toast('Tick the welds first')
    return false
  }
  const { name, report, instrument, own } = METHODS[method]
  const typed = await askFields<HeatExam>({
    title: `Record ${name} for ${count}`,
    fields: [
      { k: 'result', label: 'Result', type: 'select', options: ['Accept', 'Reject', ['', 'Pending']] },
      { k: 'report', label: report },
      { k: 'date', label: 'Date', type: 'date' },
      ...own,
      { k: 'equip', label: instrument, list: instruments() },
      { k: 'by', label: 'Performed by', list: 'staffNames' },
    ],
    values: { result: 'Accept', date: today(), how: LOCAL },
    extra: html`${staffNames()}${
      method === 'HT' &&
      html`<p class="muted">Readings above the limit set by the rules mark the weld rejected automatically.</p>`
    }`,
    saveLabel: `Record for ${count}`,
    // Doubts do not forbid saving. Each one found is put to the user, who may record anyway.
    async check({ equip, date, temp, hold, readings: found }) {
      const treated = db.welds.filter(({ id }) => meant.has(id))
      const needs = heatReqs(proj())
      const problems = {
        temp: temp && soakProblem(temp, treated.map(needs)),
        hold: hold && treated.map(weld => shortSoak(hold, needs(weld), weld.thk)).find(Boolean),
        readings: method === 'HT' && found && readings(found, 'HB').length === 0 && `"${found}" holds no hardness`,
        equip: equip && calibrationProblem(equip, date || today()),
      }
      // Asked one at a time in the order above. The first refusal returns the message to its field
      // and keeps the form open; if all are accepted, nothing is returned and the form saves.
      for (const [field, problem] of Object.entries(problems)) {
        if (problem && !(await askConfirm(`${problem}. Record anyway?`))) return { [field]: problem }
      }
    },
  })
  if (!typed) return false
  // Read again after the form closes, since the data may have changed while it was open. The
  // message counts these welds.
  const welds = db.welds.filter(({ id }) => meant.has(id))
  const said = `${method} recorded on ${plural(welds.length, 'weld')}`
  // Must come before the loop, so that undo returns to the welds without the new exams.
  takeUndo(said)
  const needs = heatReqs(proj())
  for (const weld of welds) {
    // A new object for each weld, so that changing one weld's exam later leaves the others alone.
    // The method comes last and cannot be overwritten by the form.
    const exam = { ...EMPTY, ...typed, method }
    // Judged against each weld's own limit: a reading of 230 HB typed once is rejected on a weld
    // limited to 225 and keeps the chosen result on one limited to 250. A Reject chosen by hand
    // stays in either case.
    recordExam(weld, missesHardness(exam, needs(weld)) ? { ...exam, result: 'Reject' } : exam)
  }
  commit(welds)
  showUndo(said)
  return true
}
