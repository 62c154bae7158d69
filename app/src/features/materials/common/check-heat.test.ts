import assert from 'node:assert/strict'
import { test } from 'node:test'
import { specificationOf } from '../../../trade/material-limits.ts'
import { checkHeat } from './check-heat.ts'

test('the specification is known however a certificate writes it', () => {
  const written: [string, string | undefined][] = [
    ['ASTM A106 Gr. B', 'A106-B'],
    ['A106 Gr C', 'A106-C'],
    ['A312 TP304L/316L', 'A312-304L'],
    ['TP304H', 'A312-304'],
    ['A403 WP316L', 'A312-316L'],
    ['A182 F11', 'A335-P11'],
    ['A234 WPB', 'A234-WPB'],
    ['A105N', 'A105'],
    ['API 5L X52 PSL2', '5L-X52'],
    ['API 5L Gr B', '5L-B'],
    ['A106 Gr B / API 5L X52', 'A106-B'],
    ['Inconel', undefined],
    ['', undefined],
  ]
  for (const [text, key] of written) assert.equal(specificationOf(text)?.key, key, text)
})

test('values out of their limits are told with the limit', () => {
  const issues = (spec: string, chem: Record<string, string>, ys = '', ts = '') =>
    checkHeat({ spec, chem, ys, ts }).issues
  assert.deepEqual(issues('A106 Gr B', { C: '0.32', Mn: '0,95' }, '30', '415'), [
    'C 0.32% is above the ASTM A106 Gr B pipe maximum of 0.3%',
    'Yield 30 ksi is below the ASTM A106 Gr B pipe minimum of 35 ksi',
  ])
  assert.deepEqual(issues('A106 Gr B', { C: '0.30', S: '<0.005' }, '240'), [
    'Yield 34.8 ksi is below the ASTM A106 Gr B pipe minimum of 35 ksi',
  ])
  assert.deepEqual(issues('API 5L X52', { C: '0.20', Mn: '1.40' }), [
    'Carbon equivalent (IIW) 0.433 is above the API 5L X52 PSL2 maximum of 0.43',
  ])
  assert.deepEqual(checkHeat({ spec: 'unknown', chem: { C: '9' } }), { spec: '', specName: '', issues: [], checked: 0 })
})
