import assert from 'node:assert/strict'
import { test } from 'node:test'
import { pNosOfMetals } from './p-numbers.ts'

test('a WPS register names P-Numbers, metals or their groups; what cannot be read limits nothing', () => {
  const cases: [written: string, pNos: string[]][] = [
    ['1, 5A to 4', ['1', '5A/4']],
    ['P-No. 1 Gr. 1 to P-No. 8 Gr. 1', ['1/8']],
    ['P-No 1 Group 2 & P4', ['1', '4']],
    ['A36 to A572 Gr 50', ['1/1']],
    ['API 5L X52, A106 Gr B', ['1', '1']],
    ['Carbon steel', ['1']],
  ]
  for (const [written, pNos] of cases) assert.deepEqual(pNosOfMetals(written), pNos, written)
  for (const unread of ['', 'All', 'D1.1 Group II', 'A709 Gr 50', 'SMYS over 42 and under 65 ksi'])
    assert.deepEqual(pNosOfMetals(unread), [], unread)
})
