/*
 * Checks the flags that heatFindings and unreportedHeats raise for small registers and weld logs.
 * atOnce runs each generator to its end, and the texts are compared as whole lists, so an extra
 * flag or another order fails too. Limits and P-Nos. in the expected texts come from the trade
 * tables, so a change there shows here.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { weld } from '../../welding/testing/records.ts'
import { heatFindings, unreportedHeats } from './heat-findings.ts'

test('a heat out of specification is found, and a weld of another metal than its heat', () => {
  // Without manganese no carbon equivalent is worked out, so carbon is the one value compared:
  // 0.32 against 0.3.
  const heat = { id: 'h', projectId: 'p', heat: 'K1', spec: 'A106 Gr B', chem: { C: '0.32' } }
  const welds = [
    weld(1, { heat1: 'k1', pNo: '8' }),
    weld(2, { heat1: 'K1', pNo: '1' }),
    weld(3, { heat1: 'K1', pNo: '' }),
    weld(4, { heat1: 'K9', pNo: '8' }),
    weld(5, { heat1: 'K1', pNo: '1 to 8' }),
  ]
  // Weld 2 agrees with its heat, weld 3 records no P-No. and is skipped, K9 of weld 4 is not in
  // the register, and the pair of weld 5 includes P-No 1.
  assert.deepEqual(
    atOnce(heatFindings([heat], welds)).map(({ message }) => message),
    [
      'Heat K1 (A106 Gr B): C 0.32% is above the ASTM A106 Gr B pipe maximum of 0.3%',
      'Weld 1: heat K1 is ASTM A106 Gr B pipe (P-No 1) but the weld records P-No 8',
    ],
  )
})

test('of a heat recorded twice the later record holds, and two mills may give one number to two metals', () => {
  const heat = (id: string, number: string, spec: string, C = '0.2') => ({
    id,
    projectId: 'p',
    heat: number,
    spec,
    chem: { C },
  })
  // The first two share a key, as heat and specification name come out the same, so the 0.32%
  // carbon of "a" is replaced before it is checked. "c" has another specification and stays beside
  // "b".
  const materials = [
    heat('a', 'h-1', 'A106 Gr B', '0.32'),
    heat('b', 'H-1', 'SA-106 Gr. B'),
    heat('c', 'H-1', 'A312 TP316L', '0.02'),
  ]
  const welds = ['1', '8', '4'].map(pNo => weld(pNo, { heat1: 'H-1', pNo }))
  const found = atOnce(heatFindings(materials, welds)).map(({ message }) => message)
  // P-No 1 fits "b" and P-No 8 fits "c". P-No 4 fits neither, and the message then names the last
  // metal of the heat.
  assert.deepEqual(found, ['Weld 4: heat H-1 is ASTM A312 TP316L (P-No 8) but the weld records P-No 4'])
})

test('a heat without a report is told on each weld, once any report is kept', () => {
  const heat = { id: 'h', projectId: 'p', heat: 'K1', spec: '' }
  const welds = [weld(1, { heat1: 'k1', heat2: 'K8, K9' }), weld(2, { heat1: 'K8' })]
  // A record with a receivingId but no document, certificate number or chemistry does not count as
  // a report. K1 has no receivingId, so it counts although it is bare.
  const received = { id: 'r', projectId: 'p', heat: 'K8', receivingId: 'RI-1' }
  const found = atOnce(unreportedHeats([heat, received], welds))
  assert.deepEqual(
    found.map(({ weldNo, message }) => [weldNo, message]),
    [
      ['1', 'Weld 1: heat K8 has no mill test report in the material register'],
      ['1', 'Weld 1: heat K9 has no mill test report in the material register'],
      ['2', 'Weld 2: heat K8 has no mill test report in the material register'],
    ],
  )
  // Together they speak of heats, of which each is on many welds.
  assert.equal(found[0]?.groupMsg, '2 weld heat number(s) have no MTR in the material register')
  // With no report at all the set of known heats is empty, and nothing is flagged.
  for (const none of [[], [received]]) assert.deepEqual(atOnce(unreportedHeats(none, welds)), [])
})
