/*
 * Applies two templates in turn to a project that has its own line class, test code and signing
 * rule, and then one of them again. It checks what is kept, what is added and that repeating
 * changes nothing.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Project } from '../../../base/kernel/common/records.ts'
import { applyIndustry } from './apply.ts'
import { INDUSTRY } from './templates.ts'

test('a template adds what is missing once, and leaves the rules of the project alone', () => {
  const own = { lineClass: 'normal', pct: 20 }
  const project = {
    settings: {
      lineClasses: [own],
      testCode: 'client',
      signAuth: { mode: 'block', rules: [{ kind: 'hold', cert: 'CWI' }] },
    },
  } as unknown as Project
  applyIndustry(project, 'd11')
  assert.deepEqual([project.settings.heatRules, project.settings.testCode], [[], 'client'])
  applyIndustry(project, 'b313')
  // A deep copy, since applyIndustry changes the project itself.
  const once = structuredClone(project)
  applyIndustry(project, 'b313')
  assert.deepEqual(project, once)
  const { lineClasses = [], signAuth, heatRules = [], testCode, repairAlertPct } = project.settings
  assert.deepEqual(
    lineClasses.map(({ lineClass, pct }) => `${lineClass} ${pct}`),
    ['normal 20', 'CJP-T 100', 'CJP-C 25', 'FILLET 10', 'CAT-D 0', 'CAT-M 20', 'SEVERE 100'],
  )
  // The hold rule was there already, so only the pack rule is new.
  assert.deepEqual([signAuth?.mode, signAuth?.rules.length, testCode, repairAlertPct], ['block', 2, 'B31.3', 5])
  // Editing the project's rule must not reach the shared template.
  heatRules[0]!.pwht = false
  assert.equal(INDUSTRY.b313?.heatRules[0]?.pwht, true)
})
