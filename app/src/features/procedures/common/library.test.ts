/*
 * Pins how loosely typed text becomes values that the trade tables can work with: base metals,
 * filler classes, lengths, temperatures and position letters. Expected results stand beside their
 * inputs, and only the first test uses the table of written specs, so the tests need no order.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { filler } from '../../../trade/fillers.ts'
import { inches } from '../../../trade/lengths.ts'
import { fahrenheit, fmtIn } from '../../../trade/measures.ts'
import { posText } from '../../../trade/positions.ts'
import { pNoOf, STEELS, steelOf } from '../../../trade/steels.ts'

/**
 * The key is what someone types, the value the spec that must be found; undefined means that no
 * steel may be matched.
 */
const written: Record<string, string | undefined> = {
  'SA-106 Gr. B': 'A106 Gr B',
  A106B: 'A106 Gr B',
  'ASTM A106 Grade B': 'A106 Gr B',
  'A333 6': 'A333 Gr 6',
  'SA-312 TP316L': 'A312 TP316L',
  'SA-335 P11': 'A335 P11',
  ' api 5l x52 ': 'API 5L X52',
  'A537 Class 1': 'A537 Cl 1',
  'SA-516 GR 70N': 'A516 Gr 70',
  'A403 WP316L': 'A403 WP316L',
  'A182 F22': 'A182 F22 Cl 3',
  'API 5L X52N PSL2': 'API 5L X52',
  A999: undefined,
  '': undefined,
}

test('a base metal is found however it is written, a filler by its class', () => {
  for (const [spec, known] of Object.entries(written)) assert.equal(steelOf(spec)?.spec, known, spec)
  assert.equal(filler('e7018 ')?.cls, 'E7018')
  assert.equal(filler('7018'), undefined)
})

test('drawings and heats have the P-No. of the metal that procedures are written for', () => {
  for (const { spec, p } of STEELS) assert.equal(pNoOf(spec), p, spec)
})

test('lengths and temperatures as people type them', () => {
  // A range counts from its lower end: 100 °C gives 212. -29 °C is -20.2 °F, rounded to -20.
  assert.deepEqual(['300', '1,150 °F', '150 °C', '100–150 °C', '-29 °C', 'RT'].map(fahrenheit), [
    ...[300, 1150, 302, 212, -20],
    undefined,
  ])
  // "Unlimited" is Infinity, while unreadable text is undefined, so no limit and no answer stay
  // apart.
  const typed = ['0.375 in', '3/8', '1-1/2"', '1 1/2', '1½', '12.7 mm', 'Unlimited']
  assert.deepEqual(typed.map(inches), [0.375, 0.375, 1.5, 1.5, 1.5, 0.5, Infinity])
  for (const none of ['', 'TBD', 'sch 80', '80S', '6" SCH80']) assert.equal(inches(none), undefined, none)
  assert.deepEqual([0.1875, Infinity, undefined].map(fmtIn), ['0.188"', 'Unlimited', ''])
  assert.deepEqual(['FHVO', 'FVO', ''].map(posText), ['All', 'Flat, Vertical, Overhead', ''])
})
