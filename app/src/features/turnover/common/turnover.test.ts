/*
 * Runs the shared rules of the turnover book against one small fixture of welds, test packs and
 * flange joints. Each test turns a choice into a scope with scopeOf, then checks what that scope
 * selects, which punch items go with it or what toCompleteness reports as open; the last test
 * needs no scope and checks section order. The fixture is spelled unevenly on purpose of matching:
 * case, spaces and separators differ between records that belong together. Expected values depend
 * on the whole fixture, so a weld or pack added to it shifts counts in several tests.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weldsOfPacks } from '../../test-packs/common/pack-welds.ts'
import type { TestPackRecord } from '../../test-packs/common/records.ts'
import type { WeldingSettings } from '../../welding/common/records.ts'
import { exam, project, weld, wps } from '../../welding/testing/records.ts'
import { outstanding, toCompleteness } from './completeness.ts'
import { moved, toKeys } from './layout.ts'
import { isPlaceIn, punchIn, type ScopeChoice, toScope } from './scope.ts'

/**
 * Weld 3 writes its drawing as 'iso-2 ' and still has to meet 'ISO-2' of TP-2 and FJ-2. Weld 4 has
 * no drawing and weld 5 comes before it, so the expected order '4 1 2 3 5' shows that the scope
 * sorts the welds itself.
 */
const welds = [
  weld(1, { drawing: 'ISO-1', system: 'Steam' }),
  weld(2, { drawing: 'ISO-1', system: 'Steam', exams: [exam('PT', 'Reject')] }),
  weld(3, { drawing: 'iso-2 ', system: 'Water', wps: 'wps-1 / WPS-2 Rev 1', welders: 'D 101' }),
  weld(5, { drawing: 'ISO-3' }),
  weld(4, { drawing: '', wps: 'WPS-9', heat1: 'H1, H2' }),
]

/**
 * The number doubles as the id, so a scope can pick a pack as 'TP-1'. The fields are spread last
 * and can replace the status 'Planned'.
 */
const pack = (number: string, fields: Partial<TestPackRecord>): TestPackRecord => ({
  ...{ id: number, projectId: 'p', number, status: 'Planned' },
  ...fields,
})

/**
 * TP-1 leaves out weld 2 although both share ISO-1. The pack 'empty' is missing from the expected
 * lists of the whole project, while 'flanged line', which has no drawings either, is in them.
 */
const testPacks = [
  pack('TP-1', { drawings: 'ISO-1', excludeWelds: ['2'] }),
  pack('TP-2', { drawings: 'ISO-2' }),
  pack('TP-3', { drawings: 'ISO-3', system: 'Oil' }),
  pack('empty', {}),
  pack('flanged line', { status: 'Accepted', system: 'Air' }),
]

/**
 * One joint is tied by pack, one by drawing and one by nothing, so FJ-3 shows up in the whole
 * project and in none of the narrower scopes below.
 */
const joints = [
  { id: '1', projectId: 'p', tag: 'FJ-1', packId: 'TP-1' },
  { id: '2', projectId: 'p', tag: 'FJ-2', drawing: 'ISO-2' },
  { id: '3', projectId: 'p', tag: 'FJ-3' },
]

/**
 * Defaults go first, so a test names just the fields it cares about.
 */
const scopeOf = (choice: Partial<ScopeChoice>) =>
  toScope(
    { scope: 'project', pack: '', system: '', drawings: '', ...choice },
    { welds, testPacks, joints, systemsMc: [], weldsOfPack: weldsOfPacks(welds) },
  )

test('a book covers the project until a pack, a system or drawings are picked', () => {
  const told = (choice: Partial<ScopeChoice>) => {
    const { label, isWhole, welds, packs, joints } = scopeOf(choice)
    // One helper serves three kinds of record: welds give weldNo, packs number and joints tag,
    // whichever comes first.
    const numbers = (list: readonly { weldNo?: string; number?: string; tag?: string }[]) =>
      list.map(({ weldNo, number, tag }) => weldNo ?? number ?? tag).join(' ')
    return [label, isWhole, numbers(welds), numbers(packs), numbers(joints)]
  }
  const whole = ['Whole project', true, '4 1 2 3 5', 'flanged line TP-1 TP-2 TP-3', 'FJ-1 FJ-2 FJ-3']
  assert.deepEqual(told({}), whole)
  // With nothing picked yet, or with a pick that is not in this project, the book falls back to
  // the whole project instead of being empty.
  assert.deepEqual(told({ scope: 'pack' }), whole)
  assert.deepEqual(told({ scope: 'pack', pack: 'of another project' }), whole)
  assert.deepEqual(told({ scope: 'system' }), whole)
  assert.deepEqual(told({ scope: 'system', system: 'of another project' }), whole)
  // What was taken out of the pack by hand is not in its book either.
  assert.deepEqual(told({ scope: 'pack', pack: 'TP-1' }), ['Test pack TP-1', false, '1', 'TP-1', 'FJ-1'])
  // Weld 3 is the one that names Water. TP-2 and FJ-2 name no system and come in through its
  // drawing, ISO-2.
  assert.deepEqual(told({ scope: 'system', system: 'Water' }), ['System: Water', false, '3', 'TP-2', 'FJ-2'])
  // Systems that only a test pack names.
  assert.deepEqual(told({ scope: 'system', system: 'Oil' }), ['System: Oil', false, '5', 'TP-3', ''])
  // A pack without drawings brings in no welds, but its system can still be picked.
  assert.deepEqual(told({ scope: 'system', system: 'Air' }), ['System: Air', false, '', 'flanged line', ''])
  // Semicolon and comma both separate, and the blank entry between them is dropped. ISO-9 stays in
  // the label although nothing is on it.
  assert.deepEqual(told({ scope: 'drawings', drawings: 'ISO-2; , ISO-9' }), [
    ...['Drawings: ISO-2, ISO-9', false, '3', 'TP-2', 'FJ-2'],
  ])
  // Drawings differ from pack and system here: an empty list gives an empty scope, not the whole
  // project.
  assert.deepEqual(told({ scope: 'drawings' }), ['Drawings: ', false, '', '', ''])
})

test('a place belongs to the scope when it names one of its drawings', () => {
  const scope = scopeOf({ scope: 'drawings', drawings: 'ISO-1' })
  // Case is ignored and a longer text may contain the drawing, but as a whole name: 'ISO-10' is
  // not ISO-1. An empty place belongs to no drawing.
  const places = ['ISO-1', 'iso-1 / spool 4', 'ISO-10', '']
  assert.deepEqual(
    places.map(place => isPlaceIn(scope, place)),
    [true, true, false, false],
  )
})

test('a punch item that names no test pack belongs to the book of its system, or to any', () => {
  // The ids are the positions 0 to 5, so the joined strings below read as lists of these items in
  // order.
  const punch = [
    ...[{ packId: 'TP-1' }, { packId: 'TP-2' }, { system: 'Steam' }, { system: 'Water' }, {}, { packId: 'deleted' }],
  ].map((fields, at) => ({ id: `${at}`, projectId: 'p', number: `${at}`, ...fields }))
  const inBook = (choice: Partial<ScopeChoice>) =>
    punchIn(scopeOf(choice), punch, testPacks)
      .map(({ id }) => id)
      .join('')
  assert.equal(inBook({}), '012345')
  // Item 0 names the pack and item 2 its system, Steam. Item 4 names nothing and item 5 a pack
  // that no longer exists, so both go into every book. Items 1 and 3 belong to TP-2 and to Water.
  assert.equal(inBook({ scope: 'pack', pack: 'TP-1' }), '0245')
  assert.equal(inBook({ scope: 'system', system: 'Water' }), '1345')
})

/**
 * What both completeness tests share. With materials empty, each heat number of the welds lacks
 * its MTR.
 */
const nothing = { welds, punch: [], testPacks, systemsMc: [], consumables: [], materials: [] }

test('what the book lacks is counted once, by what people call it', () => {
  const scope = scopeOf({})
  const records = {
    ...{ ...nothing, project: project({ defaultPct: 0 }) },
    wps: [wps('WPS-1', { doc: 'a.pdf' }), wps('wps-1'), wps('WPS-2', { doc: 'c.pdf' })],
    welders: [{ id: 'd', stamp: 'd101', name: '', company: '', quals: [{ process: 'GTAW', doc: 'b.pdf' }] }],
  }
  // Checks with nothing missing are dropped, so the list below also proves that the others are
  // met. WPS-1 is open once, though it has two records and one of them has a document; WPS-9 has
  // no record at all. 'flanged line' is the accepted one of four packs.
  const open = toCompleteness(scope, records).filter(({ missing }) => missing.length > 0)
  assert.deepEqual(
    open.map(check => `${check.label}: ${outstanding(check)}: ${check.missing.map(({ name }) => name).join(' ')}`),
    [
      'NDE results in and accepted: 1 of 1 outstanding: 2 (ISO-1)',
      'Heat numbers with an MTR: 2 of 2 outstanding: H1 H2',
      'WPS with the document filed: 2 of 3 outstanding: WPS-1 WPS-9',
      'Test packs accepted: 3 of 4 outstanding: TP-1 TP-2 TP-3',
      'Flange joints verified / final: 3 of 3 outstanding: FJ-1 FJ-2 FJ-3',
    ],
  )
})

test('the book lacks what the rules ask of its welds, whether anybody selected them or not', () => {
  // Labels are narrowed to NDE and PWHT, so the open heats, packs and joints of the fixture don't
  // get into these expectations.
  const lacks = (settings: WeldingSettings, choice: Partial<ScopeChoice> = {}) =>
    toCompleteness(scopeOf(choice), { ...nothing, project: project(settings), wps: [], welders: [] })
      .filter(({ label, missing }) => /^(?:NDE|PWHT)/.test(label) && missing.length > 0)
      .map(check => `${check.label}: ${outstanding(check)}`)
  const rejected = 'NDE results in and accepted: 1 of 1 outstanding'
  // Even when the rules ask for no examination, the rejected PT of weld 2 stays open.
  assert.deepEqual(lacks({ defaultPct: 0 }), [rejected])
  const noLot = 'NDE lots sampled as the rules ask: 1 of 1 outstanding'
  // At 100 each of the five welds owes a result. At 10 the demand is on the lot, so weld 2 remains
  // the one weld named, beside the lot itself.
  assert.deepEqual(lacks({ defaultPct: 100 }), ['NDE results in and accepted: 5 of 5 outstanding', noLot])
  assert.deepEqual(lacks({ defaultPct: 10 }), [rejected, noLot])
  // Its lot has welds elsewhere, which may give the sample.
  assert.deepEqual(lacks({ defaultPct: 10 }, { scope: 'drawings', drawings: 'ISO-3' }), [])
  // ISO-3 holds weld 5 alone, hence 1 of 1.
  const heatRules = [{ pNos: '1', pwht: true }]
  assert.deepEqual(lacks({ defaultPct: 0, heatRules }, { scope: 'drawings', drawings: 'ISO-3' }), [
    'PWHT, hardness and PMI done: 1 of 1 outstanding',
  ])
})

test('sections keep their order, with new ones last and the cover first', () => {
  const custom = [{ id: 'x', title: 'As-builts', note: '', docs: [] }]
  const known = ['weldlog', 'nde', 'tests']
  const keys = (order: string[]) => toKeys({ order, names: {}, custom }, known).join(' ')
  assert.equal(keys([]), 'cover weldlog nde tests c:x')
  // A saved key whose section is gone is dropped, the cover moves to the front wherever it was
  // saved, and known sections that the saved order lacks follow in their usual order.
  assert.equal(keys(['c:deleted', 'c:x', 'cover', 'tests']), 'cover c:x tests weldlog nde')
  // The result leaves the cover out, since its place is fixed. For the same reason 'weldlog',
  // already first behind it, stays where it is when moved up.
  assert.deepEqual(moved(['cover', 'weldlog', 'nde'], 'nde', -1), ['nde', 'weldlog'])
  assert.deepEqual(moved(['cover', 'weldlog', 'nde'], 'weldlog', -1), ['weldlog', 'nde'])
})
