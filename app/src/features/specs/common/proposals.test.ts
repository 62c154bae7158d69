/*
 * Runs short specification texts through the parser, compares each result with a project's
 * settings and plan, and pins the changes that are proposed for it. Most tests compare proposals
 * shortened to one line each. One test also applies the proposals and reads the same specification
 * again, which must then leave nothing to propose. The last test works on the plan's text alone
 * and needs no project. Projects are built afresh from shared defaults because applying a proposal
 * changes the project it is given.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { QualityPlan } from '../../quality/common/records.ts'
import { project as projectWith } from '../../welding/testing/records.ts'
import { applyProposal } from './apply-proposal.ts'
import { conflicts } from './conflicts.ts'
import { parseSpec } from './parse-spec.ts'
import { withPlanBlock } from './plan-block.ts'
import type { ProjectToSetUp } from './project-setup.ts'
import type { Proposal } from './proposal.ts'
import { proposals } from './proposals.ts'

/**
 * Document number and revision replace whatever the parser found, so the messages and the plan
 * block's first line stay the same for every text.
 */
const spec = (text: string, rev = '2') => ({ ...parseSpec(text), file: 'spec.pdf', meta: { docNo: 'ABC-1', rev } })

/**
 * The given settings are spread last and win over the defaults, even when they are empty strings.
 * The plan is replaced as a whole.
 */
const project = (settings: ProjectToSetUp['settings'] = {}, plan: QualityPlan = {}): ProjectToSetUp => ({
  ...projectWith({ defaultPct: 5, continuityMonths: 6, repairAlertPct: 5, ...settings }),
  plan,
})

/**
 * A proposal that is marked as a conflict ends in " !": 5% rt raised to 10% RT gives "nde: 5% rt →
 * 10% RT !".
 */
const shown = ({ kind, from, to, conflict }: Proposal) => `${kind}: ${from} → ${to}${conflict ? ' !' : ''}`
/** All but those of the plan's texts. */
const proposed = (text: string, to: ProjectToSetUp = project()) =>
  proposals(spec(text), to)
    .filter(({ kind }) => kind !== 'plan')
    .map(shown)

/**
 * The action is kept as a literal, since it would otherwise widen to any string.
 */
const jointRule = (pct: string) => [
  { jointType: 'Socket weld', lineClass: '', action: 'method' as const, method: 'PT', pct, reason: '' },
]

test('line classes and joint types get the extent that the specification sets', () => {
  const a1 = '10% RT of butt welds in line class A1 is required.'
  // The project writes the class as "a1" and the texts write "A1", so these cases also need
  // matching that ignores case. With 10 and "rt" nothing is proposed, because only the case
  // differs.
  const set = (pct: string, method = 'rt') => project({ lineClasses: [{ lineClass: 'a1', pct, method }] })
  // Each case holds the text, the project and the expected lines. The mark depends on which side
  // is stricter: a project at 5% is in conflict with 10%, while one at 20% gets the same proposal
  // without the mark.
  const cases: [string, ProjectToSetUp, string[]][] = [
    [a1, project(), ['nde-new: not set (uses project default) → 10% RT']],
    [
      '100% RT of butt welds in line class A1, severe cyclic service, is required.',
      project(),
      ['nde-new: not set (uses project default) → 100% RT (Severe cyclic)'],
    ],
    [a1, set('10'), []],
    [a1, set('5'), ['nde: 5% rt → 10% RT !']],
    [a1, set('20'), ['nde: 20% rt → 10% RT']],
    [a1, set('10', 'RT or UT'), ['nde: 10% RT or UT → 10% RT']],
    ['10% RT or PAUT of butt welds in line class A1 is required.', set('10', 'RT/PAUT'), []],
    [a1, set('', 'RT'), ['nde: % RT → 10% RT !']],
    [
      'Line class A1 welds shall be radiographed 100% when the wall exceeds 19 mm, otherwise 10%.',
      project(),
      ['nde-new: not set (uses project default) → 10% RT'],
    ],
    // The highest holds, whatever stands last; a joint type or tie-ins alone raise no line class.
    [
      'RT shall be 100% in line class A1. RT shall be 10% in line class A1.',
      project(),
      ['nde-new: not set (uses project default) → 100% RT'],
    ],
    ['100% RT of branch welds in line class A1 is required.', set('10'), ['nde-joint: line class rule → 100% RT']],
    ['100% RT of tie-in welds in line class A1 is required.', set('10'), []],
    ['100% MT of socket welds is required.', project(), ['nde-joint: line class rule → 100% MT']],
    // Of some of them there is no rule for all.
    ['100% MT of socket welds in steam lines is required.', project(), []],
    ['All socket welds of the diesel system shall be examined 100% by MT.', project(), []],
    ['4.1 Hydrogen service:\n- socket welds: PT 100%', project(), []],
    ['Branches that cannot be radiographed: 100% MT.', project(), []],
    ['Socket welds in Category D piping shall be exempt from NDE.', project(), []],
    // When and by which standard limits none.
    [
      'Socket welds shall be examined 100% by PT in accordance with ASME B31.3 after completion of welding.',
      project(),
      ['codes:  → ASME B31.3', 'nde-joint: line class rule → 100% PT'],
    ],
    [
      'Seal welds shall be exempt from NDE unless otherwise specified.',
      project(),
      ['nde-joint: counted in NDE lots → excluded'],
    ],
    ['Socket welds: PT 100% of the first 50, later 10%.', project(), []],
    [
      '20% of socket welds shall be examined by MT (PT for austenitic stainless steel).',
      project(),
      ['nde-joint: line class rule → 20% MT/PT'],
    ],
    ['100% RT/UT of socket welds is required.', project(), ['nde-joint: line class rule → 100% RT/UT (set as RT)']],
    ['10% RT of butt and socket welds is required.', project(), []],
    // Who exempts from one method, and asks for another, exempts from no examination; also once that is set.
    [
      '100% PT of socket welds is required. Socket welds shall not require radiography.',
      project(),
      ['nde-joint: line class rule → 100% PT'],
    ],
    [
      '100% PT of socket welds is required. Socket welds shall not require radiography.',
      project({ jointRules: jointRule('100') }),
      [],
    ],
  ]
  // The text doubles as the assertion's message, so a failure names the sentence that caused it.
  for (const [text, to, expected] of cases) assert.deepEqual(proposed(text, to), expected, text)
})

test('codes that the plan names in whole are not proposed again', () => {
  // The plan holds near misses on purpose: "ASME Section IX" begins with "ASME Section I", and
  // "ASME B31.12" with "ASME B31.1". A plain substring search would take both shorter codes as
  // present. B31.3-2020 counts as named although the plan gives no year.
  const plan = { codes: 'ASME B31.3 Process Piping (edition per contract)\nASME Section IX\nASME B31.12' }
  const text = 'Work to ASME B31.3-2020, ASME BPVC Section I, ASME Section IX and ASME B31.1.'
  assert.deepEqual(proposed(text, project({}, plan)), ['codes:  → ASME B31.1\nASME BPVC Section I'])
})

test('limits, targets and certificates', () => {
  const text = [
    'Welders who have not welded with a process for three months shall be requalified.',
    'Where the repair rate exceeds 3% the welder shall be retrained.',
    'Inspectors shall be CWI certified.',
  ].join(' ')
  // The percent sign is part of the setting, which must still be compared as the number 5.
  const to = project({ repairAlertPct: '5%' })
  assert.deepEqual(proposed(text, to), [
    'continuity: 6 months → 3 months !',
    'repair: 5% → 3%',
    'cert:  → QC Inspector: CWI',
  ])
  // Emptied settings are no numbers: the code's six months hold then.
  const emptied = project({ continuityMonths: '', repairAlertPct: '' })
  // The repair rate has no such fallback and shows as not set. The slice leaves out the
  // certificate, which is checked above.
  assert.deepEqual(proposed(text, emptied).slice(0, 2), ['continuity: 6 months → 3 months !', 'repair: not set → 3%'])
  // Conflicts reach further than the mark on a proposal: the repair rate and the certificate are
  // listed here as medium, though their proposals carry no mark.
  assert.deepEqual(
    conflicts(spec(text), to).map(({ severity, message }) => `${severity}: ${message}`),
    [
      'high: Welder continuity is set to 6 months but client spec ABC-1 requires requalification after 3 months',
      'medium: Repair-rate alert is 5% but client spec ABC-1 sets 3%',
      "medium: Client spec ABC-1 requires CWI for QC Inspector; it is not in the plan's competence requirements",
    ],
  )
})

test('a project that was set up to a specification has nothing left to change', () => {
  const text = [
    '5 WELDING\n5.1 Work to ASME B31.3 and ASME SEC II. Inspectors shall be CWI certified.',
    '5.2 RT shall be 10% in line class A1 and 100% in line class B2.',
    '5.3 Socket welds shall receive 100% MT. Seal welds shall not require radiography.',
    '5.4 Where the repair rate exceeds 3% the welder shall be retrained. Audit findings shall be closed within 14 days.',
  ].join('\n')
  // The existing row and the inspection text are there to show what survives when the proposals
  // are applied.
  const to = project(
    { lineClasses: [{ lineClass: 'a1', pct: 5, method: 'UT', service: 'Normal' }] },
    { inspection: 'By the ITP.' },
  )
  // This has to be read before the loop below, which changes the same project in place.
  const before = conflicts(spec(text), to)
  assert.match(before[0]!.message, /^NDE for line class A1 is 5% but client spec ABC-1 §5\.2 requires 10% RT$/)
  assert.match(before[1]!.message, /^NDE for line class B2 is 5% \(project default\) but/)

  // The list is computed once, against the untouched project, and then applied one by one.
  for (const proposal of proposals(spec(text), to)) applyProposal(to, proposal)
  // The unfiltered list is used here, so the plan's texts must not be proposed a second time
  // either.
  assert.deepEqual(proposals(spec(text), to), [])
  assert.deepEqual(conflicts(spec(text), to), [])
  // The A1 row is updated where it stands and keeps its spelling and service. B2 had no row and
  // gets a new one.
  assert.deepEqual(to.settings.lineClasses, [
    { lineClass: 'a1', pct: 10, method: 'RT', service: 'Normal' },
    { lineClass: 'B2', pct: 100, method: 'RT', description: 'From client spec' },
  ])
  assert.match(to.plan!.inspection!, /^By the ITP\.\n\n--- Client specification ABC-1 ---\nABC-1 Rev 2\n- \[5\.2\] /)
})

test('a later revision takes the place of the earlier text in the plan, and of nothing else', () => {
  // Both revisions share the key, by which the earlier block is found; only the tag and the lines
  // differ.
  const lines = (rev: string) => ({ key: 'ABC-1', tag: `ABC-1 Rev ${rev}`, lines: [`[5.1] As of ${rev}.`] })
  const first = withPlanBlock('Above.', lines('A'))
  // "Below." follows the end line directly, so a block measured one character too long or too
  // short would fail here.
  assert.equal(withPlanBlock(`${first}\nBelow.`, lines('B')), `${withPlanBlock('Above.', lines('B'))}\nBelow.`)
  // Somebody deleted the line that ends the block.
  const other = withPlanBlock('', { ...lines('C'), key: 'XYZ-9' })
  // The dot stops at a line break, so only the end line goes. The one end line left belongs to
  // XYZ-9 and stands after that block's first line, so it must not close this block. Counting from
  // 0, the block then has its first line, tag and one item at 0 to 2, and "Below." at 3 ends it.
  const broken = `${first.replace(/\n--- end.*/, '')}\nBelow.\n${other}`
  assert.equal(withPlanBlock(broken, lines('B')), `${withPlanBlock('Above.', lines('B'))}\nBelow.\n${other}`)
})
