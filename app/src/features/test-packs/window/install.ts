// All that test packs and the punch list add to the window.
import { today } from '../../../base/kernel/common/days.ts'
import { listed } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { tile } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { instrumentFinder } from '../../instruments/common/calibration.ts'
import type { InstrumentUse } from '../../instruments/common/records.ts'
import { INSTRUMENT_USES } from '../../instruments/window/uses.ts'
import { packFlags, punchFlags } from '../common/pack-findings.ts'
import { isAt, isOpenPunch } from '../common/records.ts'
import { installBulkPacks } from './bulk-packs.ts'
import { installPackDemo } from './demo.ts'
import { installPackEditor, packFields } from './edit-pack.ts'
import { packDetail } from './pack-detail.ts'
import { isToBeTested, packList, packRows } from './pack-list.ts'
import { installPackReport } from './pack-report.ts'
import { installPackSteps } from './pack-steps.ts'
import { installPackWelds } from './pack-welds.ts'
import { openedPack, packReq, readiness, showPack } from './packs.ts'
import { installPunch, punchRows } from './punch.ts'

/**
 * Each tile appears only when the project has records of its kind.
 */
function tiles(): Html | '' {
  const [packs, punch] = [mine('testPacks'), mine('punch')]
  // Released packs count too, as long as they are ready, but tested ones do not, although they
  // stay in the total. With five packs, two of them accepted and two ready, the tile says 2/5. The
  // tile in the pack list leaves released packs out.
  const isReady = (pack: (typeof packs)[number]) =>
    (isToBeTested(pack) || pack.status === 'Released') && readiness(pack).ready
  const openA = punch.filter(item => item.category === 'A' && isOpenPunch(item)).length
  return html`${packs.length > 0 && tile('Test packs ready', `${packs.filter(isReady).length}/${packs.length}`)}
    ${punch.length > 0 && tile('Open A-punch', openA)}`
}

/**
 * Goes through the packs of all projects, not just the open one, which is why every use carries
 * its projectId.
 */
function gaugeUses(): InstrumentUse[] {
  const instrument = instrumentFinder(db.equipment)
  return db.testPacks.flatMap(pack => {
    const { id, projectId, number, gauges, testDate, planned, earlierTests = [] } = pack
    // A pack with a test date, or one whose status shows that it was tested, counts as used.
    // Otherwise the planned date stands in for the test date.
    const isPlanned = !testDate && !isAt(pack, 'Tested', 'Accepted', 'Failed')
    // An earlier test is spread over the gauges of the pack: it keeps its own gauges where it has
    // them and takes the present ones where it has none.
    const tests = [
      ...earlierTests.map(earlier => ({ gauges, ...earlier, isPlanned: false })),
      { gauges, testDate: testDate || planned, isPlanned },
    ]
    // One use for each gauge of each test: two earlier tests and the current one with "PG-101,
    // PR-201" give six. A gauge that is not among the equipment is kept under the text that was
    // typed.
    return tests.flatMap(({ gauges, testDate: date = '', isPlanned }) =>
      listed(gauges).map(gauge => ({
        equip: instrument(gauge)?.number ?? gauge,
        ...{ kind: 'Test pack', ref: number, date, isPlanned, projectId },
        opens: ['tp-open', id] as const,
      })),
    )
  })
}

export function installTestPacks(): void {
  // The labels come from packFields itself, so a field renamed in the editor is renamed for this
  // list too.
  EXT.lists.testPacks = {
    labels: packFields,
    ofProject: 'test pack',
    always: { number: '', walkdown: 'Required', status: 'Planned' },
    sometimes: {
      ...{ system: '', drawings: '', excludeWelds: [''], gauges: '', waivers: {}, earlierTests: [{}], sigIds: [''] },
      ...{ code: '', type: '', design: '', ratio: '', classLocation: '', testPressure: '', holdMin: '' },
    },
  }
  // One view for both screens: it draws the opened pack, or the list when none is open. Its back
  // entry names the action registered below.
  EXT.views.testpacks = {
    draw() {
      const pack = openedPack()
      return pack ? packDetail(pack) : packList()
    },
    label: 'Test packs & punch',
    icon: 'packs',
    section: 'Field QC',
    place: 10,
    back: 'tp-back',
  }
  EXT.actions['tp-open'] = ({ dataset }) => showPack(dataset.id)
  // Without an id showPack opens no pack, so the view returns to the list.
  EXT.actions['tp-back'] = () => showPack()
  // Asked for by the user, this export has both sheets even if one is empty.
  EXT.actions['export-packs'] = () =>
    exportX('Test packs and punch', [
      { name: 'Test Packs', rows: packRows() },
      { name: 'Punch List', rows: punchRows() },
    ])
  // Among the sheets of other features, an empty list is left out instead.
  EXT.sheets.push(() => [
    ...(mine('testPacks').length > 0 ? [{ name: 'Test Packs', rows: packRows() }] : []),
    ...(mine('punch').length > 0 ? [{ name: 'Punch List', rows: punchRows() }] : []),
  ])
  EXT.tiles.push(tiles)
  INSTRUMENT_USES.push(gaugeUses)
  // Registered as a function, so packs, equipment and today's date are read each time the flags
  // are worked out, not once at the start.
  EXT.flags.push(() =>
    packFlags(
      mine('testPacks'),
      { requirement: packReq, readiness, instrument: instrumentFinder(db.equipment) },
      today(),
    ),
  )
  EXT.flags.push(() => punchFlags(mine('punch'), today()))
  installPunch()
  installPackEditor()
  installPackSteps()
  installPackWelds()
  installBulkPacks()
  installPackReport()
  installPackDemo()
}
