/*
 * Checks that schedules in different formats come out as the same plain activities. The first test
 * reads sample files from disk through `readSchedule`; the others hand text to `parseSchedule`,
 * which chooses the reader by the file's name or content. `lines` brings each result into a short
 * form to compare.
 */
import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseSchedule, readSchedule } from './read-schedule.ts'

type Line = [code: string, name: string, start: string, finish: string]

/**
 * Leaves out `codesMove`, which the last test checks by itself.
 */
const lines = ({ activities }: ReturnType<typeof parseSchedule>): Line[] =>
  activities.map(({ code, name, start, finish }) => [code, name, start, finish])

/**
 * Four of the sample files hold this same activity, each in its own notation.
 */
const LOOP_2: Line = ['P120', 'Hydrotest loop 2', '2026-03-30', '2026-03-31']

test('reads the exports of planning programs', () => {
  const files: Record<string, Line[]> = {
    // Begun work by its actual dates, and nothing of a project that is only referred to.
    'begun-and-linked.xer': [
      ['P100', 'Hydrotest loop 1', '2026-03-02', '2026-03-03'],
      ['P110', 'Weld-out area 3', '2026-03-09', '2026-03-27'],
      LOOP_2,
    ],
    'with-baseline.xml': [['P100', 'Hydrotest loop 1', '2026-03-02', '2026-03-03'], LOOP_2],
    'semicolons-cp1252.csv': [
      ['P120', 'Druckprüfung; Kreis 2', '2026-03-30', '2026-03-31'],
      ['P130', 'Anstrich Halle', '2026-04-02', '2026-04-09'],
    ],
    'two-headings.csv': [LOOP_2, ['P130', 'Paint hall', '2026-04-03', '2026-04-09']],
    'date-forms.csv': [
      ['P100', 'Hydrotest loop 1', '2026-03-02', '2026-03-03'],
      LOOP_2,
      ['P130', 'Paint hall', '2026-04-02', '2026-04-09'],
      ['P140', 'Handover', '', ''],
    ],
  }
  // The file's name is the message, so a failure tells which sample it was.
  for (const [file, expected] of Object.entries(files))
    assert.deepEqual(lines(readSchedule(join(import.meta.dirname, '../testing', file))), expected, file)
})

test('reads lists as different offices save them', () => {
  // In the list with a title above, 04/13 can only have the month first, so 03/04 is the 4th of
  // March; its dates come from "Start", not "Planned Start". A cell that is no date, such as
  // 31/02/2026 or "unit 2", becomes empty and the activity stays. A list without a column for
  // names gives no activities.
  const lists: Record<string, [text: string, expected: Line[]]> = {
    'tabs, with commas in the names': [
      'ID\tName\tStart\tFinish\n7\tHydrotest, unit 2\tMon 30/03/26\tTue 31/03/26',
      [['7', 'Hydrotest, unit 2', '2026-03-30', '2026-03-31']],
    ],
    'a title above, other dates first': [
      'sep=,\nTank farm, rev. 3\nWBS Code,Activity ID,Resource Names,Activity Name,Planned Start,Start,Calendar,Finish\nT.1,P1,Crew B,"Test ""A""",01/02/2026,03/04/2026,5 days,04/13/2026',
      [['P1', 'Test "A"', '2026-03-04', '2026-04-13']],
    ],
    'months in words, an empty cell, no such day': [
      'Activity ID,Activity Name,Start,End\n,Paint,"March 30, 2026 8:00 AM",31/02/2026\nP2,Unit 2,unit 2,16.03.2026',
      [
        ['', 'Paint', '2026-03-30', ''],
        ['P2', 'Unit 2', '', '2026-03-16'],
      ],
    ],
    'names alone': ['Activity\nPaint', [['', 'Paint', '', '']]],
    'no schedule': ['Weld,Size\nW-1,4', []],
    nothing: ['', []],
  }
  for (const [what, [text, expected]] of Object.entries(lists))
    assert.deepEqual(lines(parseSchedule('list.csv', text)), expected, what)
})

test('takes only what is work of this project from XML', () => {
  const task = (values: string) => `<Task><UID>4</UID>${values}</Task>`
  // Only one of the five tasks is to remain: the others are a summary, one of another project, an
  // inactive one and an empty one. Its finish stands only in the baseline and must therefore stay
  // empty.
  const text = `<Project xmlns="x"><Tasks>
    ${task('<Name>Piping</Name><WBS>1</WBS><Summary>1</Summary>')}
    ${task('<Name>Test &amp; flush</Name><WBS>1.1</WBS><Start>2026-03-30T08:00:00</Start><Baseline><Finish>2026-01-01T08:00:00</Finish></Baseline>')}
    ${task('<Name>Of another plant</Name><ExternalTask>1</ExternalTask>')}${task('<Name>Switched off</Name><Active>0</Active>')}${task('<IsNull>1</IsNull>')}
  </Tasks></Project>`
  const read = parseSchedule('plan.xml', text)
  assert.deepEqual(lines(read), [['1.1', 'Test & flush', '2026-03-30', '']])
  // The code was taken from the outline number, which shifts when a line is put in above, so
  // `keptIds` has to go by names.
  assert.equal(read.codesMove, true)
})
