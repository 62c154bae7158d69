/*
 * Checks how a manual begins and how its revisions go forward and back. The first test builds
 * manuals from each template and from an unknown key. The second carries one manual through
 * approval, a new draft, edits to that draft and its dropping; its steps share one object that is
 * changed in place, so their order matters.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { dropRevision, filledText, followingRevision, newManual, startRevision } from './manual.ts'
import type { ManualRecord } from './records.ts'

const manual = (template: string): ManualRecord => ({
  id: 'm',
  ...newManual(() => 'id', { template, by: 'Ana', day: '2026-05-01' }),
})

test('a manual starts with the sections of its template', () => {
  const counts = ['asme', 'nbr', 'iso', 'b313', 'blank'].map(template => manual(template).sections.length)
  // The counts follow the order of the keys above. 'blank' is no template, so it shows the
  // fallback of one section. Adding or removing a template section means changing its number here.
  assert.deepEqual(counts, [13, 14, 7, 9, 1])
  assert.deepEqual(manual('asme').sections[6]?.evidence, ['wps', 'welders', 'consumables'])
  // The manager is the person who began the manual, while the company starts empty and is printed
  // as a bracketed reminder.
  assert.equal(filledText('{manager} of {company}', manual('iso')), 'Ana of [Company]')
})

test('whoever drops the draft of a new revision has the approved one again', () => {
  const one = manual('b313')
  // A new manual is a draft, so approval is set by hand. It has to be there before the copy is
  // taken, because dropRevision always restores the status 'Approved'.
  Object.assign(one, { status: 'Approved', approved: '2026-05-02', approvedBy: 'Ana' })
  // A deep copy, since the calls below change the manual itself; a plain reference would compare
  // the object with itself.
  const approved = structuredClone(one)
  // Only a revision made of digits alone is counted up; "1.1" and "A" get ".1" appended.
  assert.deepEqual(['3', '1.1', 'A'].map(followingRevision), ['4', '1.1.1', 'A.1'])
  startRevision(one, '1', 'New oven', 'Ben', '2026-06-01')
  Object.assign(one, { title: 'QC system', company: 'Acme' })
  // Changes a section in place. The comparison at the end holds only because startRevision put a
  // copy of the sections in the history and not the same objects.
  one.sections[0]!.text = 'changed'
  // The approval date is cleared for the draft, and the list of revisions holds the first issue
  // and the new one.
  assert.deepEqual([one.rev, one.status, one.approved, one.revs.length], ['1', 'Draft', '', 2])
  assert.equal(dropRevision(one), true)
  assert.deepEqual(one, approved)
  // The first drop used up the only entry in the history. With none left, dropRevision answers
  // false and leaves the manual as it is.
  assert.equal(dropRevision(one), false)
})
