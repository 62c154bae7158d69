/*
 * Tests the code library and what is worked out from it, with short specification texts in place
 * of real documents. The first three tests look at the library itself: its facts, how codes and
 * clauses are found in a text, and how a user's changes are laid over it. The others parse a text,
 * compare it with the project and the governing codes through inForce, and in two cases raise the
 * proposals to the code minimum. Expected values come from the built-in facts, so a change of a
 * fact there can call for a change here.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { project } from '../../../welding/testing/records.ts'
import { applyProposal } from '../apply-proposal.ts'
import { parseSpec } from '../parse-spec.ts'
import { proposals } from '../proposals.ts'
import { adjustedToCode } from './adjust-to-code.ts'
import { checklist } from './checklist.ts'
import { codeFlags, inForce } from './in-force.ts'
import { BUILT_IN, detect, label, library, patternOf, refsIn } from './library.ts'
import { PROVISION_TOPICS, PROVISION_UNITS } from './records.ts'

test('every fact of the built-in library is whole', () => {
  const { codes, provisions } = BUILT_IN
  // Codes and provisions share one set, so an id may not occur in both. A clause number alone
  // would not do: ASME B31.1 has 136.4.2 twice.
  assert.equal(new Set([...codes, ...provisions].map(({ id }) => id)).size, codes.length + provisions.length)
  for (const provision of provisions) {
    const { clause, title, summary, topic, value, unit } = provision
    assert.ok(clause && title && summary && (PROVISION_TOPICS as readonly string[]).includes(topic), provision.id)
    // A provision without a value has no unit either. One with a value needs the unit of its topic
    // if the topic sets one; otherwise its own stands, as lowhyd has both °F and hours.
    assert.ok(
      value === null ? !unit : Number.isFinite(value) && unit === (PROVISION_UNITS[topic]?.unit ?? unit),
      provision.id,
    )
  }
  // Clauses that were never read in a source say so.
  const checked = (id: string) => provisions.find(provision => provision.id === id)?.verified
  assert.deepEqual(
    [checked('asme-b31.3 341.3.4'), checked('asme-b31.3 345.2.2'), checked('asme-b31.4 434.8.5')],
    [true, false, false],
  )
})

// Names are expected in the order of the text, not of the library. "B31.12" must not also count as
// B31.1, and "D1.1/D1.1M" gives one name.
test('texts name codes and clauses in many ways', () => {
  const named = (text: string) => detect(library(), text).map(({ name }) => name)
  assert.deepEqual(
    named('ASME B31.3-2020 Process Piping\nASME BPVC Section IX\nASME Section VIII, Division 1; B31.12'),
    ['ASME B31.3', 'ASME Section IX', 'ASME Section VIII Div. 1', 'ASME B31.12'],
  )
  assert.deepEqual(named('49 CFR Part 192, SNT-TC-1A, AWS D1.1/D1.1M'), ['49 CFR 192', 'ASNT SNT-TC-1A', 'AWS D1.1'])
  // 5.1.2 looks like a clause but is none of the library's, so it is left out. The paragraph "(d)"
  // stays part of the clause.
  const cited = refsIn(library(), 'as in 341.3.4 and § 192.243(d), not in 5.1.2').map(({ clause, prov }) => [
    clause,
    prov?.topic,
  ])
  assert.deepEqual(cited, [
    ['341.3.4', 'progressive'],
    ['192.243(d)', 'nde-extent'],
  ])
})

test("a user's changes stand over the built-in library", () => {
  const provision = BUILT_IN.provisions.find(({ id }) => id === 'asme-b31.3 341.4.1(b)')!
  // The edit lacks the service on purpose: that it is undefined afterwards shows that an edited
  // provision replaces the built-in one whole, and is not merged with it.
  const { service: _, ...withoutService } = provision
  const code = {
    id: 'u-1',
    name: 'API  RP 577 (draft)',
    edition: '3',
    title: '',
    kind: 'Inspection',
    published: '',
    note: '',
  }
  // The double space and the brackets in the added name test patternOf: the text below has a
  // single space and ends in a full stop.
  const changed = library({
    codes: { 'asme-b31.3': { edition: '2020' } },
    provisions: { [provision.id]: { ...withoutService, value: 20, verified: false } },
    added: { codes: [{ ...code, pattern: patternOf(code.name) }] },
    removed: ['asme-b31.3 341.4.2'],
    asOf: '2020-01-01',
  })
  assert.equal(changed.codes.find(({ id }) => id === 'asme-b31.3')?.edition, '2020')
  const edited = changed.provisions.find(({ id }) => id === provision.id)!
  assert.deepEqual([edited.value, edited.service, edited.edited, edited.verified], [20, undefined, true, false])
  // One less, for the removed clause; the edited one takes the place of its original and adds
  // nothing.
  assert.equal(changed.provisions.length, BUILT_IN.provisions.length - 1)
  // The earlier day in the user's changes does not replace that of the built-in library.
  assert.equal(changed.asOf, BUILT_IN.asOf)
  assert.deepEqual(
    detect(changed, 'per API RP 577 (draft).').map(({ id }) => id),
    ['u-1'],
  )
})

test('the specification governs where it is at least as strict, or else the code', () => {
  const text = [
    'RT shall be 3% in line class A1 and 20% in line class B2.',
    'Welders who have not welded with a process for three months shall be requalified.',
    'The hydrotest pressure shall be 1.5 times the design pressure.',
  ].join(' ')
  const rules = project({
    defaultPct: 5,
    continuityMonths: 6,
    lineClasses: [
      { lineClass: 'a1', pct: 3 },
      { lineClass: 'M1', service: 'Category M', pct: 20 },
    ],
  })
  // An id that the library does not know adds no row and raises no error.
  const rows = inForce(library(), rules, [parseSpec(text)], ['asme-b31.3', 'asme-section-ix', 'no longer there'])
  // The exclamation mark means that the project falls short. For a1 the specification's 3% is
  // below the code's 5%, so 5 holds. For continuity its 3 months are stricter than the code's 6,
  // so 3 holds and the project's 6 is too long.
  assert.deepEqual(
    rows.map(({ item, inForce, projectOk, status }) => `${item}: ${inForce.value} ${status}${projectOk ? '' : ' !'}`),
    [
      'Line class a1 (Normal): 5 spec-below !',
      'Line class M1 (Category M): 20 code',
      'Line class B2 (Normal): 20 spec !',
      'Welder continuity: 3 spec !',
      'Hydrostatic test pressure: 1.5 equal',
      'Pressure test hold time: 10 code',
      'Pneumatic test pressure: 1.1 code',
      'Records retention: 5 code',
    ],
  )
  // Flags compare the project with the code alone: B2, which the project lacks, and the continuity
  // that only the specification shortens give none.
  const flags = codeFlags(inForce(library(), rules, [parseSpec(text)], ['asme-b31.3']))
  assert.deepEqual(
    flags.map(({ message }) => message),
    ['Line class a1 (Normal) is set to 3% but ASME B31.3 341.4.1(b) requires 5%'],
  )
  assert.deepEqual(inForce(library(), rules, [], []), [])
})

// "A" is Normal, so 2% becomes 5%. Matched by the start of the name, it could take the 20% of "A
// 1".
test('a line class is raised to its own code minimum', () => {
  const lineClasses = [
    { lineClass: 'A 1', service: 'Category M' },
    { lineClass: 'A', service: 'Normal' },
  ]
  const rules = project({ lineClasses })
  const read = { file: 'spec.pdf', ...parseSpec('RT shall be 2% in line class A.') }
  const raised = adjustedToCode(proposals(read, rules), inForce(library(), rules, [read], ['asme-b31.3']))
  assert.equal(raised.find(({ kind }) => kind === 'nde')?.to, '5% RT')
})

test('cooling water that is examined visually alone stays so, whether the weld log has named its line class or not', () => {
  const table = 'Line class   Service   VT   RT\nA1   Gas   100%   10%\nW1   Water (Category D)   100%   -'
  const read = { file: 'spec.pdf', ...parseSpec(table) }
  const found = { lineClass: 'w1', service: 'Normal', pct: '', description: 'Found in weld log', auto: true }
  // Once with no line classes, once with W1 as the weld log left it: Normal and without a
  // percentage. Taken as Normal, W1 would be raised to 5%; as Category D its minimum is 0.
  for (const lineClasses of [[], [found]]) {
    const rules = project({ lineClasses })
    const raised = adjustedToCode(proposals(read, rules), inForce(library(), rules, [read], ['asme-b31.3']))
    for (const change of raised) if (change.kind === 'nde-new') applyProposal(rules, change)
    // Upper case and sorting even out the two runs: the found row keeps its "w1" and stands before
    // A1.
    assert.deepEqual(
      rules.settings.lineClasses?.map(({ lineClass, service, pct }) => [lineClass.toUpperCase(), service, pct]).sort(),
      [
        ['A1', undefined, 10],
        ['W1', 'Category D', 0],
      ],
    )
    assert.ok(rules.settings.lineClasses?.every(({ description }) => description === 'From client spec'))
    assert.deepEqual(codeFlags(inForce(library(), rules, [read], ['asme-b31.3'])), [])
  }
})

test('the checklist tells what the specification addresses', () => {
  const items = checklist(library(), [parseSpec('Welds shall be visually examined.')], ['asme-b31.1'])
  const covered = items.filter(({ specCovers }) => specCovers).map(item => label(library(), item))
  // ASME B31.1 has nine clauses to check, and the sentence matches only the pattern for visual
  // examination. The other 136.4.2, on acceptance, stays open.
  assert.deepEqual([items.length, covered], [9, ['ASME B31.1 136.4.2']])
})
