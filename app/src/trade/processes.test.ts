/*
 * Runs tables of typed process names through the functions of `processes.ts` and compares the
 * whole list of codes, so order and repeats count as much as the codes. Free text goes through
 * `normProcesses`, where numbers name nothing; fields known to hold processes go through
 * `processesInField`, which turns the numbers into codes first. The later tests build on that
 * second path.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { inCodes, normProcesses, processesInField, processesTested, procsOf } from './processes.ts'

test('names of processes become standard codes, in the order of the text', () => {
  // Each process is reported once, at its place in the text, so "Submerged-arc, then subarc" gives
  // a single SAW.
  const cases: [unknown, string[]][] = [
    ['TIG/Stick', ['GTAW', 'SMAW']],
    ['SMAW + GTAW root', ['SMAW', 'GTAW']],
    ['GTAW-SMAW', ['GTAW', 'SMAW']],
    ['Flux-core', ['FCAW']],
    ['Flux cored', ['FCAW']],
    ['fluxcored', ['FCAW']],
    ['WIG / E-Hand', ['GTAW', 'SMAW']],
    ['Submerged-arc, then subarc', ['SAW']],
    ['MAGNETIC particle', []],
    ['', []],
    [null, []],
    [141, []],
    ['Gas Tungsten Arc / Shielded Metal Arc', ['GTAW', 'SMAW']],
    ['Gas-Metal-Arc Welding, flux-cored arc', ['GMAW', 'FCAW']],
    ['F.C.A.W. after G.T.A.W', ['FCAW', 'GTAW']],
  ]
  for (const [text, codes] of cases) assert.deepEqual(normProcesses(text), codes, String(text))
})

test('where processes are asked for, the numbers of ISO 4063 name them', () => {
  // A number counts only when it stands alone: 111 before "A" is a current, and the 12 of
  // "12-Jun-24" would otherwise read as SAW.
  const cases: [unknown, string[]][] = [
    ['141 / 111', ['GTAW', 'SMAW']],
    ['141+136', ['GTAW', 'FCAW']],
    [135, ['GMAW']],
    ['142 (orbital)', ['GTAW']],
    ['SMAW, 111 A, 12 mm', ['SMAW']],
    ['2141', []],
    ['12-Jun-24', []],
  ]
  for (const [text, codes] of cases) assert.deepEqual(processesInField(text), codes, String(text))
})

test('a test by machine is told from one by hand', () => {
  // "automatic" after "semi" is still welding by hand, so GMAW keeps its plain code.
  const cases: [string, string[]][] = [
    ['GTAW (orbital)', ['GTAW (machine)']],
    ['141 mechanised', ['GTAW (machine)']],
    ['GTAW (machine)', ['GTAW (machine)']],
    ['GMAW semi-automatic', ['GMAW']],
    ['FCAW semiautomatic / SMAW manual', ['FCAW', 'SMAW']],
  ]
  for (const [text, tested] of cases) assert.deepEqual(processesTested(text), tested, text)
  assert.deepEqual(procsOf({ process: 'GTAW (machine)' }), ['GTAW'])
})

test('a WPS names each process that a welder must be qualified for', () => {
  for (const process of [
    'gtaw and smaw',
    'GTAW + SMAW',
    'GTAW-SMAW',
    'GTAW SMAW',
    'GTAW (root) / SMAW (fill)',
    '141/111',
  ])
    assert.deepEqual(procsOf({ process }), ['GTAW', 'SMAW'], process)
  // A part that names no known process stays in the list as its own text, so the requirement isn't
  // lost.
  assert.deepEqual(procsOf({ process: 'GMAW-S, Friction' }), ['GMAW', 'FRICTION'])
  assert.deepEqual(procsOf(undefined), [])
})

test('a typed process is kept as its code, and with all that the code does not say', () => {
  const cases: [typed: string, kept: string][] = [
    ['141/111', 'GTAW/SMAW'],
    ['wig + Stick', 'GTAW + SMAW'],
    [' 136, gas metal arc', ' FCAW, GMAW'],
    ['GMAW-S', 'GMAW-S'],
    ['TIG hot wire', 'TIG hot wire'],
    ['', ''],
  ]
  for (const [typed, kept] of cases) assert.equal(inCodes(typed), kept)
})
