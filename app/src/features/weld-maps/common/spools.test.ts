/*
 * Pins how welds are shared out to spools and how a sheet's material and cuts follow them. Small
 * sheets are built in memory, and numbering writes the spool names straight into their joints, so
 * the tests read results from the objects they passed in. The order of sheets and joints is part
 * of a case, because numbers run on from sheet to sheet.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { JointKind } from '../../../papers/isometrics/common/records.ts'
import { drawing, joint, project } from '../testing/weld-map-project.ts'
import { spoolSheets } from './spool-sheets.ts'
import { autoSpool, clearSpools, cutsFor, materialsFor, spoolAgain, spoolList } from './spools.ts'
import { numbered } from './weld-numbers.ts'

/** Sheets as "Shop FW | Shop": a star is a typed spool, a bar before a joint its spool break. */
function spooled(sheets: string, settings = {}): string {
  const drawings = sheets.split(' | ').map((kinds, sheet) =>
    drawing(
      `ISO-${sheet}`,
      kinds.split(' ').map((kind, at) => {
        // Both facts are needed: autoSpool passes over a joint only if it is marked as typed and
        // has a spool.
        const typed = kind.endsWith('*') && { spool: 'X', spoolManual: true }
        const facts = { kind: kind.replace(/[*/]/g, '') as JointKind, spoolBreak: kind.startsWith('/') }
        return joint(`${sheet}-${at}`, { ...facts, ...typed })
      }),
    ),
  )
  autoSpool(project(drawings, settings))
  // Only names with the default prefix and digits are shortened, SP-002 to 2; AB07 comes out
  // whole.
  return drawings.map(({ joints }) => joints.map(({ spool }) => spool!.replace(/^SP-00/, '')).join(' ')).join(' | ')
}

test('a field weld begins the next spool, also the one of the next sheet', () => {
  // In the third case FW opens spool 2 with no shop weld after it, so the next sheet goes on with
  // 2; in the fourth a break there forces 3. A typed FW is passed over, so the welds around it
  // share spool 1.
  const cases: [string, string][] = [
    ['Shop Shop FW Shop', '1 1 2 2'],
    ['FW Shop Shop | Shop', '1 1 1 | 2'],
    ['Shop FW | Shop', '1 2 | 2'],
    ['Shop FFW | /Shop', '1 2 | 3'],
    ['Shop /Shop Shop', '1 2 2'],
    ['Shop FW* Shop | FW', '1 X 1 | 2'],
  ]
  for (const [sheets, spools] of cases) assert.equal(spooled(sheets), spools)
  assert.equal(spooled('Shop', { spoolPrefix: 'AB', spoolDigits: 2, spoolStart: 7 }), 'AB07')
})

test('a spool goes on to the next sheet of its line, not to that of another', () => {
  // The first sheet ends with a field weld that opens SP-002: the next sheet takes that over or
  // begins SP-003.
  const [same, another] = ['SP-002', 'SP-003']
  // Names are compared up to the part with the most digits, without the size: 150 CHW 279001
  // A1AA07 CI becomes CHW-279001. An empty line names nothing, so it cannot part the sheets.
  const cases: [line: string, next: string, spool: string][] = [
    ['8"-P-1001-A1A', '6"-P-1001-B1A', same],
    ['8"-P-1001-A1A', '8"-P-2002-A1A', another],
    ['3"-FL-40F01', '1"-VG-40Z04', another],
    ['3"-FL-40F01', '1 1/2"-FL-40F01', same],
    ['150 CHW 279001 A1AA07 CI', '100 CHW 279001 A1AA07 CI', same],
    ['23-6"-P-1001-A1A', '23-6"-P-1002-A1A', another],
    ['6"-P-12-150A', '4"-P-13-150A', another],
    ['', '8"-P-2002-A1A', same],
  ]
  for (const [line, other, spool] of cases) {
    const first = drawing('ISO-1', [joint('a'), joint('b', { kind: 'FW' })], { lineBySize: { 8: line } })
    const next = drawing('ISO-2', [joint('c')], { line: other })
    autoSpool(project([first, next]))
    assert.equal(next.joints[0]!.spool, spool, other)
  }
})

test('only the wanted sheets are written, and clearing takes the typed ones too', () => {
  const package_ = project([
    drawing('ISO-1', [joint('a'), joint('b', { spool: 'X', spoolManual: true })]),
    drawing('ISO-2', [joint('c')]),
  ])
  // Counting still runs through ISO-1, which uses up SP-001 without writing it.
  assert.equal(autoSpool(package_, { onlyIds: ['ISO-2'] }), 1)
  assert.deepEqual(
    spoolList(package_).map(({ spool, drawingIds, sizes }) => [spool, drawingIds, sizes]),
    [
      ['X', ['ISO-1'], [2]],
      ['SP-002', ['ISO-2'], [2]],
    ],
  )
  clearSpools(package_)
  assert.deepEqual(spoolList(package_), [])
})

test('material belongs to the spool that it was assigned to, and to all while nobody assigned it', () => {
  const item = { size: '2', sizeNum: 2, desc: 'PIPE', qty: '1', pipe: true }
  const sheet = drawing('ISO-1', [], {
    bom: ['1', '2', '3'].map(mark => ({ mark, ...item })),
    // The spool of the third was renamed.
    bomSpool: { 1: 'SP-001', 2: 'SP-002', 3: 'OLD-9' },
    cuts: [{ piece: '1', size: '2', length: '500' }],
  })
  const marks = (spools: string[]) =>
    materialsFor(sheet, 'SP-001', spools).map(({ mark, confirm }) => mark + (confirm ? '?' : ''))
  // OLD-9 is no spool of this sheet, so item 3 counts as unassigned and is to be confirmed.
  assert.deepEqual(marks(['SP-001', 'SP-002']), ['1', '3?'])
  assert.deepEqual(marks(['SP-001']), ['1', '2', '3'])
  assert.equal(cutsFor(sheet, 'SP-002', ['SP-001', 'SP-002'])[0]!.confirm, true)
})

test('what was assigned to a spool goes with it when the spools are numbered again', () => {
  const joints = [joint('a'), joint('b', { kind: 'FW' }), joint('c')]
  const package_ = project([drawing('ISO-1', [joint('x')]), drawing('ISO-2', joints)])
  autoSpool(package_)
  const sheet = package_.drawings[1]!
  Object.assign(sheet, { bomSpool: { 1: 'SP-002', 2: 'SP-003', 3: 'GONE' }, cutSpool: { 1: 'SP-003' } })
  package_.drawings[0]!.excluded = true
  assert.equal(spoolAgain(package_), 2)
  // SP-002 became SP-001 and SP-003 became SP-002. Spools are looked up by their names before the
  // numbering, so no item moves twice; GONE had no weld and is dropped.
  assert.deepEqual([sheet.bomSpool, sheet.cutSpool], [{ 1: 'SP-001', 2: 'SP-002' }, { 1: 'SP-002' }])
})

test('pipe is cut once: by the list of its sheet, or else with its length to fill in', () => {
  const pipe = (mark: string, size: string) => ({
    mark,
    size,
    sizeNum: 2,
    desc: `PIPE ${size}`,
    qty: '5000',
    pipe: true,
  })
  const joints = (id: string) => [joint(`${id}1`, { spool: 'SP-1' }), joint(`${id}2`, { spool: 'SP-2' })]
  const package_ = project([
    drawing('ISO-1', joints('a'), {
      bom: [pipe('1', '2'), pipe('2', '3')],
      cuts: [{ piece: '1', size: '2', length: '500' }],
      cutSpool: { 1: 'SP-1' },
    }),
    drawing('ISO-2', [joint('c', { spool: 'SP-1' })], { bom: [pipe('1', '2')] }),
  ])
  const rows = spoolSheets(package_, numbered(package_)).map(({ cuts, materials }) => [
    ...cuts.map(({ drawing, desc, length }) => `${drawing} ${desc} ${length}`),
    ...materials.map(({ drawing, desc }) => `${drawing} ${desc}`),
  ])
  // Size 2 on ISO-1 is cut for SP-1, so its pipe is material for neither spool. Size 3 has no cut
  // and stays with both.
  assert.deepEqual(rows, [['ISO-1 PIPE 2 500', 'ISO-1 PIPE 3', 'ISO-2 PIPE 2'], ['ISO-1 PIPE 3']])
})
