/*
 * Checks how a weld's examination is decided: the method and percentage of its line class, the
 * code that a written joint type comes down to, and which of weld, joint type and line class has
 * the last word. The tests are tables of inputs with the expected outcome, so a new case is a new
 * row. The last table runs through both the single lookup and the remembering one, which must
 * agree.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { project } from '../testing/records.ts'
import { jointCode, lineRule, ndeRule, ndeRules } from './nde-rules.ts'
import type { JointRuleRow } from './records.ts'

/**
 * A blank field has a meaning in a rule: without a line class it holds for lines that have no rule
 * of their own, and without a method or percentage it takes the line's.
 */
const jointRule = (
  jointType: string,
  action: JointRuleRow['action'],
  fields: Partial<JointRuleRow> = {},
): JointRuleRow => ({
  jointType,
  action,
  lineClass: '',
  method: '',
  pct: '',
  reason: '',
  ...fields,
})

test('a line class has its own method and percentage, or the project defaults', () => {
  const classes = project({
    defaultPct: 10,
    defaultMethod: 'UT',
    lineClasses: [
      { lineClass: 'B2', method: 'rt ', pct: '20' },
      { lineClass: 'F1 ', pct: '100%' },
      { lineClass: 'A1', pct: 0 },
      { lineClass: 'C3', pct: 'all' },
      { lineClass: 'D4', pct: 1000 },
      { lineClass: 'E5', method: 'x-ray', pct: 5 },
    ],
  })
  // "all" cannot be read as a percentage, so C3 falls back to 10, while 1000 is cut to 100 and a
  // typed 0 stays 0.
  const rules: [string | undefined, string, number][] = [
    ['b2', 'RT', 20],
    ['F1', 'UT', 100],
    ['A1', 'UT', 0],
    ['C3', 'UT', 10],
    ['D4', 'UT', 100],
    ['E5', 'RT', 5],
    ['unlisted', 'UT', 10],
    [undefined, 'UT', 10],
  ]
  for (const [lineClass, method, pct] of rules)
    assert.deepEqual(lineRule(classes, lineClass), { method, pct }, lineClass)
  // Without a project 5 per cent holds, but a default that was emptied gives 0.
  assert.deepEqual(lineRule(undefined, 'B2'), { method: 'RT', pct: 5 })
  assert.deepEqual(lineRule(project({ defaultPct: '' }), 'B2'), { method: 'RT', pct: 0 })
})

test('joint types are one code however they are written', () => {
  const codes = {
    ...{
      'Socket  weld': 'SW',
      'Socket-weld': 'SW',
      'S/W': 'SW',
      socketweld: 'SW',
      Stumpfnaht: 'BW',
      Muffenschweißnaht: 'SW',
      'spoina czołowa': 'BW',
      butt: 'BW',
      'B.W.': 'BW',
      'BW orbital': 'BW',
      Orbitalnaht: 'BW',
    },
    ...{
      Olet: 'BR',
      'Pipe shoe': 'ATT',
      'Dummy leg': 'ATT',
      Weldolet: 'BR',
      'stub-in': 'BR',
      'Fillet welds': 'FW',
      Kehlnaht: 'FW',
      LAP: 'LAP',
      Weld: 'WELD',
      ' ': '',
    },
  }
  // "Weld" is stripped to nothing, which matches no alias, so the written form is kept. A blank
  // must stay blank and not pass for BW.
  for (const [written, code] of Object.entries(codes)) assert.equal(jointCode(written), code, written)
})

test('the weld itself, then its joint type, then its line class decide', () => {
  // The include rule lifts the general SW exclusion for CAT-M, which has no row and so gets 5. The
  // branch rule names no percentage and keeps the 10 of B2.
  const rules = project({
    lineClasses: [{ lineClass: 'B2', pct: 10 }],
    jointRules: [
      jointRule('SW', 'exclude', { reason: 'clause 6.4' }),
      jointRule('socket', 'include', { lineClass: 'CAT-M' }),
      jointRule('branch connection', 'method', { method: 'MT' }),
      jointRule('FW', 'method', { method: 'PT', pct: '100%' }),
    ],
  })
  const excluded = { excluded: true, source: 'joint', jointType: 'SW' }
  const cases = [
    [
      { lineClass: 'B2', jointType: 'BW' },
      { excluded: false, source: 'line', method: 'RT', pct: 10 },
    ],
    [{ lineClass: 'B2' }, { excluded: false, source: 'line', method: 'RT', pct: 10 }],
    [
      { lineClass: 'B2', jointType: 'socket weld' },
      { ...excluded, reason: 'SW joints excluded from NDE by project rule — clause 6.4' },
    ],
    [
      { lineClass: 'cat-m', jointType: 'SW' },
      { excluded: false, source: 'line', method: 'RT', pct: 5 },
    ],
    [
      { lineClass: 'B2', jointType: 'Olet' },
      { excluded: false, source: 'joint', jointType: 'BR', method: 'MT', pct: 10 },
    ],
    [{ jointType: 'Fillet' }, { excluded: false, source: 'joint', jointType: 'FW', method: 'PT', pct: 100 }],
    [{ ndeExcluded: true }, { excluded: true, source: 'weld', reason: 'Excluded on the weld record' }],
    [
      { ndeExcluded: true, ndeExcludeReason: 'RFI-014' },
      { excluded: true, source: 'weld', reason: 'RFI-014' },
    ],
  ] as const
  // Made once for all cases, so that a remembered rule would show if it leaked into another weld's
  // answer.
  const ruleOf = ndeRules(rules)
  for (const [weld, rule] of cases) {
    assert.deepEqual(ndeRule(rules, weld), rule)
    assert.deepEqual(ruleOf(weld), rule)
  }
})
