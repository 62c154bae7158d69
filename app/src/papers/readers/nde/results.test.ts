/*
 * Runs phrases as reports write them through the word readers and compares each with the result it
 * must give. The first test needs no legend and goes through `resultOf`; the second reads whole
 * cells with `verdictOf` and one shared legend; the third looks up single codes in what `legendIn`
 * builds. The cases stand in tables keyed by the expected outcome, or by the code.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { ExamResult } from '../../../trade/result-words.ts'
import { legendIn } from './legend.ts'
import { resultOf } from './results.ts'
import { type Verdict, verdictOf } from './verdicts.ts'

test('reads the result out of the words of a report', () => {
  // A `Record` has to list every `ExamResult`, so a new one fails the type check until it has
  // phrases here. The order of words counts: "Accept 0-20, reject 20-40, accept 40-0" rejects
  // because a reject follows the first accept, while "Film rejected, reshot: accept" has its only
  // reject before the accept.
  const results: Record<ExamResult, string[]> = {
    Accept: [
      ...['ACC', 'NRI', 'NAD', 'Acceptable', 'A', '0-20 A', 'SAT.', 'root pass OK', 'Accept - no repairs'],
      ...['No recordable indications', 'conforms', 'i.O.', 'Film rejected, reshot: accept', '☐ Reject ☑ Accept'],
      ...['Accepted: 1   Rejected: 0', 'Accept, no nonconformities'],
      ...['found to be acceptable', 'Conforme', 'Aceptado', 'Goedgekeurd', 'Subtotal: 2 accepted, 0 rejected'],
    ],
    Reject: [
      ...['Rej.', 'R', 'R/W', 'CUTOUT', 'A A R', 'Repair', 'Reject - repair required', 'accepted, repaired, rejected'],
      ...['NOT ACCEPTABLE', 'Unacceptable', 'not OK', 'failed to pass', 'Accept 0-20, repair 20-40'],
      ...[
        'Accept 0-20, reject 20-40, accept 40-0',
        'to be repaired',
        'n.i.O.',
        'Rework',
        'RJ',
        'does not conform',
        'Non-conforming',
        ...['Rejected: no penetration', 'Rejected: 0-1'],
        ...['Non conforme', 'No aceptable', 'Afgekeurd', 'Nicht zulässig', 'À réparer', 'Refusé'],
        ...['Accepted: No', 'nicht i.O.', 'niet OK', 'No es aceptable', "n'est pas acceptable", 'not found acceptable'],
      ],
    ],
    'Repaired - Accept': [
      ...[
        'rejected, repaired, then accepted',
        'R1 reshot ACC',
        'R1 repair OK',
        'Accepted after repair',
        'Accepted, after repair',
        'Repaired',
      ],
    ],
    '': [
      ...['Repair required: No', 'Nonconformities: none'],
      ...['', 'accepted/rejected', 'Fail / Pass', 'Rechazado / Aceptado', 'exceeds acceptable limits'],
      ...['□ Accept □ Conditionally Accept □ Reject', 'root pass', 'see acceptance criteria', 'nicht ganz erfüllt'],
      ...['A 106 pipe', 'A crack was looked for', 'Type II, Method A', 'Film A', 'pending', 'Rejected by: ____'],
    ],
  }
  for (const [result, texts] of Object.entries(results)) {
    // The phrase is also the message, as the expected result alone would not tell which one
    // failed.
    for (const text of texts) assert.equal(resultOf(text), result, text)
  }
})

test('a cell of results may hold those of several films, their report, or what became of the weld', () => {
  // Here A means rejected, so "A RT-1907" must reject, though a lone "A" without a legend accepts.
  const legend = legendIn([
    'G = goedgekeurd   A = afgekeurd   e = erfüllt   ne = nicht erfüllt   ACC = accepted   REJ = rejected',
  ])
  const cells: Partial<Record<Verdict, string[]>> = {
    Accept: ['Sin indicaciones', 'Bez vad', 'G RT-1907', 'G (JB 11-02)', 'e e e', '✓ KB 14/3'],
    Reject: ['A RT-1907', 'e ne e', '✗ KB 15/3'],
    Retake: ['ACC RS', 'R/T'],
    // Two of three films show nothing.
    Unclear: ['N.S.D. N.S.D. Lack of penetration 20 mm'],
    'Repaired - Accept': ['REJ 4/8 LOF R1 OK 4/12', 'Approved after repair'],
  }
  for (const [verdict, texts] of Object.entries(cells))
    for (const cell of texts) assert.equal(verdictOf(cell, legend), verdict, cell)
})

test('a legend explains its codes one by one', () => {
  // Only the codes listed are looked up; others in the legend go unchecked. From "1 y 2" the
  // grades 3 and 5 must reject, though the line names neither.
  const cases: [lines: string[], codes: Record<string, Verdict>][] = [
    [['Acc. = acceptable, Not acc. = not acceptable'], { 'Acc.': 'Accept' }],
    [['VISUAL: C complies / NC', '✓ ok ✗ not ok'], { C: 'Accept' }],
    [['NC = non conforme'], { NC: 'Reject', C: 'Accept' }],
    [['Calificación exigida: 1 y 2'], { 1: 'Accept', 2: 'Accept', 3: 'Reject', 5: 'Reject' }],
  ]
  for (const [lines, codes] of cases) {
    const legend = legendIn(lines)
    // `Object.entries` turns the key 1 into "1", the form in which the legend is asked.
    for (const [code, verdict] of Object.entries(codes)) assert.equal(legend.get(code), verdict, `${code} of ${lines}`)
  }
})
