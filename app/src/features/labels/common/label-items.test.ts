/*
 * Checks what labelItems puts on the labels of spools, welds and flange joints, and what their
 * codes say after the #. Each test spreads its own records over a set of empty lists, so that a
 * case names just the lists it needs. The expected texts also fix the order of the parts on the
 * small line.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { SizeUnit } from '../../../trade/pipe-sizes.ts'
import { BLANK_SPOOL } from '../../spools/common/new-spools.ts'
import type { SpoolRecord } from '../../spools/common/records.ts'
import { weld } from '../../welding/testing/records.ts'
import { labelItems } from './label-items.ts'

const NONE = { welds: [], spools: [], testPacks: [], joints: [], equipment: [] }

test('every spool gets its tag with the code of its traveler, whether the weld log names it or not', () => {
  // Welds 1 and 2 write one spool in two ways and stand on different drawings. Weld 4 has no spool
  // and must bring no label.
  const welds = [
    weld('1', { spool: 'SP-1', drawing: 'ISO-1', system: 'Lube oil' }),
    weld('2', { spool: 'sp-1', drawing: 'ISO-2' }),
    weld('3', { spool: 'SP-2', drawing: 'ISO-3' }),
    weld('4', { spool: '' }),
  ]
  // The record of SP-1 has a drawing of its own, which wins over ISO-1 and ISO-2 of the log. No
  // weld names SP-7, so its tag comes last.
  const spools = [
    { ...BLANK_SPOOL, id: 'a', spoolNo: 'SP-1', drawing: 'ISO-9' },
    { ...BLANK_SPOOL, id: 'b', spoolNo: 'SP-7 é~' },
  ] as SpoolRecord[]
  const said = (filter: string) =>
    labelItems('spools', filter, { ...NONE, welds, spools }).map(({ big, small, code }) => [
      big,
      small,
      code.split('#')[1],
    ])
  assert.deepEqual(said(''), [
    ['SP-1', 'ISO-9 · Lube oil', 'sp=ISO-9~SP-1'],
    ['sp-1', 'ISO-9', 'sp=ISO-9~SP-1'],
    ['SP-2', 'ISO-3', 'sp=ISO-3~SP-2'],
    ['SP-7 é~', '', 'sp=~SP-7%20%C3%A9~'],
  ])
  // Spaces around the filter and its case don't count, and SP-2 is found by the drawing of its
  // weld.
  assert.deepEqual(
    said(' iso-3 ').map(([big]) => big),
    ['SP-2'],
  )
})

test('of two welds 1 on one drawing the code tells which, and all others stay as they were printed', () => {
  const welds = [
    weld('a', { weldNo: '1', drawing: 'ISO-1', sheet: 'SP 1' }),
    weld('b', { weldNo: '1', drawing: 'ISO-1', sheet: 'SP 2' }),
    weld('c', { weldNo: '2', drawing: 'ISO-1', sheet: 'SP 2' }),
  ]
  const codes = labelItems('welds', '', { ...NONE, welds }).map(({ code }) => code.split('#')[1])
  // The sheet joins the code just where drawing and number fit two welds; weld 2 is alone with its
  // number and goes without.
  assert.deepEqual(codes, ['w=ISO-1~1&sheet=SP%201', 'w=ISO-1~1&sheet=SP%202', 'w=ISO-1~2'])
})

test('a weld says its size in the unit of the shop, tubing of dairies too', () => {
  const welds = [weld('1', { size: '2' }), weld('2', { size: '', od: '2.0866' }), weld('3', { size: '6x4' })]
  const sizes = (sizeUnit?: SizeUnit) =>
    labelItems('welds', '', { ...NONE, welds, sizeUnit }).map(({ small }) => small.split(' · ')[1])
  // An outside diameter is rounded: 2.0866 in shows as 2.087, and 2.0866 × 25.4 gives 53 mm. The
  // size 6x4 is not converted, so among millimetres it is marked NPS.
  assert.deepEqual(sizes(), ['2″', '2.087 OD', '6x4'])
  assert.deepEqual(sizes('odmm'), ['60.3 mm OD', '53 mm OD', '6x4 NPS'])
})

test('a flange joint says its torque as typed or worked out, and nothing without bolts', () => {
  const joint = { id: 'j', projectId: 'p', tag: 'FJ-1', size: '4', rating: '300' }
  const small = (fields: object) => labelItems('joints', '', { ...NONE, joints: [{ ...joint, ...fields }] })[0]?.small
  assert.equal(small({}), '4″ 300')
  assert.equal(small({ torque: '150', drawing: 'ISO-1' }), 'ISO-1 · 4″ 300 · 150 ft·lb')
  // The figure itself is left open here; the case checks that bolt diameter, stress and k are
  // enough to get a whole number.
  assert.match(small({ boltDia: '0.75', stressKsi: '45', k: '0.16' }) ?? '', /^4″ 300 · \d+ ft·lb$/)
})
