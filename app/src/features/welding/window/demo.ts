// A sample project whose welds carry the common problems, so that a new user sees every check at work.
// The same welds come out at every load: they are drawn from a generator with a fixed seed.
import { daysBetween, inDays, validDate } from '../../../base/kernel/common/days.ts'
import type { Day, Project } from '../../../base/kernel/common/records.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { db, newProject } from '../../../base/kernel/window/database.ts'
import { closeDrawer } from '../../../base/kernel/window/drawer.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, showScreen } from '../../../base/kernel/window/screen.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { toast } from '../../../base/page/toast.ts'
import type { JointRuleRow, QualificationRow, WeldRecord } from '../common/records.ts'
import { seededRandom } from '../common/seeded-random.ts'
import { selectWelds } from './auto-select.ts'
import { addContEntries } from './continuity-log.ts'

/** By these its entries in the shared registers are known again. */
export const DEMO_COMPANY = 'Demo Mechanical'
/**
 * isFromDemo recognises continuity entries by this text, so entries saved under another wording
 * would stay behind when the demo is removed.
 */
export const DEMO_SOURCE = 'Demo continuity log'

/** Who inspected whatever the demo project shows. */
export const DEMO_INSPECTOR = 'K. Ferreira'

const LINE_CLASSES = [
  { lineClass: 'A1', method: 'RT', pct: 5, description: 'Normal fluid service, CS' },
  { lineClass: 'B2', method: 'RT', pct: 10, description: 'Lube oil, CS' },
  { lineClass: 'F1', method: 'RT', pct: 100, description: 'Fuel gas' },
]

const JOINT_RULES: JointRuleRow[] = [
  { jointType: 'SW', action: 'method', reason: 'Client spec 6.4: socket welds PT in lieu of RT' },
  { jointType: 'ATT', action: 'exclude', reason: 'Client spec 6.6: support attachments VT only' },
].map(rule => ({ ...rule, lineClass: '', method: 'PT', pct: '' }) as JointRuleRow)

/** The days below are written as if the demo were loaded on this one, and move with the day on which it is. */
const WRITTEN_FOR = '2026-09-28'

/**
 * Keeps each day's distance from the written one. Loaded on 2026-10-08, 2026-06-20 lies 100 days
 * back and becomes 2026-06-30.
 */
const moved = (day: Day): Day => inDays(daysBetween(WRITTEN_FOR, day))

/**
 * The test day stays as written here; addRegisters moves it when the welder is added.
 */
const qual = (process: string, maxThk: string, qualDate: Day, diaQual = '1.0 min'): QualificationRow => ({
  process,
  maxThk,
  diaQual,
  positions: '6G',
  qualDate,
})

/**
 * The limits are matched to the planted problems: D102 is qualified to 0.5 in GTAW only, so 0.875
 * on W4007 and SMAW on W4015 both fail. D104's diameter starts at 2-7/8", which a size 2 pipe does
 * not reach.
 */
const WELDERS = [
  {
    stamp: 'D101',
    name: 'R. Halvorsen',
    quals: [qual('GTAW', '0.75', '2026-01-12'), qual('SMAW', '1.0', '2026-01-12')],
  },
  { stamp: 'D102', name: 'M. Okafor', quals: [qual('GTAW', '0.5', '2026-02-03')] },
  { stamp: 'D103', name: 'J. Lindqvist', quals: [qual('GTAW', '0.75', '2025-11-20')] },
  { stamp: 'D104', name: 'T. Arroyo', quals: [qual('SMAW', '1.0', '2026-03-01', '2-7/8" OD and over')] },
]

const WPS = [
  { number: 'DEMO-WPS-001', process: 'GTAW', pNos: '1', thkMin: '0.0625', thkMax: '0.75' },
  { number: 'DEMO-WPS-002', process: 'SMAW', pNos: '1', thkMin: '0.1875', thkMax: '1.5' },
  { number: 'DEMO-WPS-003', process: 'GTAW', pNos: '8', thkMin: '0.0625', thkMax: '0.5' },
]

const SYSTEMS = [
  ['Lube Oil Main', 'B2', 'LOM'],
  ['Fuel Gas Supply', 'F1', 'FGS'],
  ['Service Air', 'A1', 'SAD'],
] as const

/**
 * Three systems with 4 drawings of 9 welds give W4000 to W4107. The keys of PROBLEMS must lie in
 * that range to have an effect.
 */
const FIRST_WELD = 4000

/** Planted on the welds by their number: each shows one check. */
const PROBLEMS: Record<number, Partial<WeldRecord>> = {
  4003: { welders: 'D199' },
  4007: { thk: '0.875', welders: 'D102' },
  4011: { pNo: '8' },
  4015: { wps: 'DEMO-WPS-002', welders: 'D102' },
  4020: { visual: 'Reject' },
  4022: { ndeExcluded: true, ndeExcludeReason: 'Vent connection — excluded by client (RFI-014)' },
  4030: { hold: true, notes: 'HOLD — awaiting revised iso' },
  4033: { weldDate: '' },
}

export const loadDemo = extendable((): void => {
  // One generator serves the welds, the selection and the other features' additions in turn. An
  // additional draw in an early step changes everything that comes after it.
  const random = seededRandom(7)
  const project = newProject('Demo — Powerhouse piping')
  Object.assign(project, { client: 'Sample Power Co.', site: 'Engine hall' })
  // Cloned so that editing the project's rules cannot alter the constants, from which the next
  // load starts.
  project.settings.lineClasses = structuredClone(LINE_CLASSES)
  project.settings.jointRules = structuredClone(JOINT_RULES)
  db.projects.push(project)
  db.currentProjectId = project.id
  addRegisters()

  const welds = demoWelds(project, random)
  // The same objects go into the database, so the results that addResults sets later are set on
  // the stored records.
  db.welds.push(...welds)
  addContEntries([
    {
      stamp: 'D101',
      process: 'SMAW',
      date: moved('2026-06-20'),
      ref: 'Shop fabrication, job 2611',
      source: DEMO_SOURCE,
    },
  ])
  // Needs the welds in the database, and must come before addResults, which looks only at welds
  // that are selected.
  selectWelds(random)
  addResults(welds)
  for (const add of EXT.demo) add(project, random)

  closeDrawer()
  showScreen('dashboard')
  commit()
  toast('Demo project loaded')
})

/** Registers that the company shares gain only what they lack. */
function addRegisters(): void {
  for (const welder of WELDERS) {
    // The stamp alone decides: a welder who already has it keeps his own name and qualifications.
    if (db.welders.some(({ stamp }) => stamp === welder.stamp)) continue
    // Copies the rows, so the constants keep their written days and a second load does not move
    // them twice.
    const quals = welder.quals.map(row => ({ ...row, qualDate: moved(row.qualDate!) }))
    db.welders.push({ id: uid(), company: DEMO_COMPANY, ...welder, quals })
  }
  for (const wps of WPS) {
    if (!db.wps.some(({ number }) => number === wps.number)) {
      // The last three characters carry over: DEMO-WPS-001 gets PQR-001.
      db.wps.push({ id: uid(), ...wps, pqr: `PQR-${wps.number.slice(-3)}` })
    }
  }
}

function demoWelds(project: Project, random: () => number): WeldRecord[] {
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)] as T
  const digits = (number: number, count: number) => String(number).padStart(count, '0')
  const welds: WeldRecord[] = []
  for (const [system, lineClass, short] of SYSTEMS) {
    for (let drawing = 1; drawing <= 4; drawing++) {
      // Places 0 to 4 belong to the drawing's first spool and 5 to 8 to its second, so drawing 3
      // has spools 005 and 006.
      for (let place = 0; place < 9; place++) {
        const number = FIRST_WELD + welds.length
        // Each weld takes five draws in a fixed order: welder, thickness, month, size, day.
        // Swapping or adding one changes the welds that follow, and with them what the tests
        // expect.
        const welder = pick(['D101', 'D102', 'D103', 'D104'])
        // D104 gets the SMAW procedure, which starts at 0.1875, so the thin 0.154 is not offered
        // to him and no unplanned finding arises.
        const thk = pick(welder === 'D104' ? ['0.237', '0.280'] : ['0.154', '0.216', '0.237', '0.280'])
        // Months run from 5 to 9 and days from 1 to 27, so each date exists and the latest,
        // 2026-09-27, still lies before the day the demo is written for.
        const month = 5 + Math.floor(random() * 5)
        const size = pick(['2', '3', '4', '6'])
        const day = 1 + Math.floor(random() * 27)
        // The planted fields are spread last and win over the drawn ones: W4007 is 0.875 thick
        // whatever was picked. A number without a problem adds nothing.
        const weld: WeldRecord = {
          id: uid(),
          projectId: project.id,
          weldNo: `W${number}`,
          drawing: `${short}-ISO-${digits(drawing, 3)}`,
          sheet: `${drawing} of 4`,
          system,
          spool: `${short}-${digits(place < 5 ? 2 * drawing - 1 : 2 * drawing, 3)}`,
          lineClass,
          size,
          thk,
          pNo: '1',
          material: 'A106 Gr B',
          jointType: place === 8 ? 'SW' : place === 6 && drawing === 3 ? 'ATT' : 'BW',
          wps: welder === 'D104' ? 'DEMO-WPS-002' : 'DEMO-WPS-001',
          welders: welder,
          weldDate: `2026-${digits(month, 2)}-${digits(day, 2)}`,
          visual: 'Accept',
          ...PROBLEMS[number],
        }
        // D103's first recorded weld then lies more than six months after the test.
        if (weld.welders === 'D103' && validDate(weld.weldDate) && weld.weldDate! < '2026-06-01') {
          // Only May dates are affected, and the day is kept: 2026-05-14 becomes 2026-06-14.
          weld.weldDate = `2026-06-${weld.weldDate!.slice(-2)}`
        }
        // Must follow the comparison above, which is made with written dates. The empty date of
        // W4033 stays empty and so remains not welded.
        if (weld.weldDate) weld.weldDate = moved(weld.weldDate)
        welds.push(weld)
      }
    }
  }
  return welds
}

/** Of the selected lube oil welds, the first is rejected and the rest accepted. */
function addResults(welds: WeldRecord[]): void {
  // Relies on the order in which the welds were made: the first selected one gets the reject and
  // report RT-1001, the next is accepted with RT-1002. If none is selected, nothing happens.
  const examined = welds.filter(weld => weld.ndeSelected && weld.lineClass === 'B2')
  for (const [at, weld] of examined.entries()) {
    weld.ndeResult = at === 0 ? 'Reject' : 'Accept'
    weld.ndeReport = `RT-${1001 + at}`
    weld.ndeDate = weld.weldDate
  }
}

export function installDemo(): void {
  command({ name: 'demo', label: 'Load the demo project', icon: 'bolt', place: 140, run: () => loadDemo() })
}
