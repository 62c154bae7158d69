/*
 * Runs the steps of a weld map project on PDFs that are plotted for each test, from adding a file
 * to detecting joints, ordering them and merging what AI found. The plotted sheets come with a
 * list of their true joints, against which the results are held. `added` writes the pages to a
 * folder of its own and adds them to a new project; the tests then change the drawings in place
 * and run a step again, to see that decisions and joints made by a person outlast it.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { test } from 'node:test'
import { PDFDocument } from '@cantoo/pdf-lib'
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import { distance } from '../../../papers/documents/common/geometry.ts'
import { drawnSheet } from '../../../papers/isometrics/testing/drawn-sheet.ts'
import { HOUSE_STYLES } from '../../../papers/isometrics/testing/house-styles.ts'
import { plotter } from '../../../papers/isometrics/testing/plot.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import { joint } from '../testing/weld-map-project.ts'
import {
  addAiJoints,
  addIsoFile,
  detectDrawing,
  newProject,
  readMaterials,
  reorderDrawing,
} from './weld-map-project.ts'

/**
 * The name must be one of the house styles; another gives undefined, which the assertion hides
 * until the sheet is drawn.
 */
const style = (name: string) => HOUSE_STYLES.find(one => one.name === name)!

/** Adds a PDF of these pages to a new project. */
async function added(pages: Uint8Array[], name = 'Line 7 (rev 0).pdf') {
  // A new folder for each call keeps the files of the tests apart. Only the first page of each
  // given PDF is taken, so the drawings come in the order of `pages`.
  const folder = mkdtempSync(join(tmpdir(), 'weld-maps-'))
  const book = await PDFDocument.create()
  for (const page of pages) book.addPage((await book.copyPages(await PDFDocument.load(page), [0]))[0]!)
  writeFileSync(join(folder, name), await book.save())
  const project = newProject('Area 7')
  const drawings = await addIsoFile(project, join(folder, name), join(folder, 'isos'))
  return { project, drawings, folder }
}

test('each page of a PDF becomes a drawing, and what is no isometric is left out until somebody wants it', async () => {
  const { bytes, joints } = await drawnSheet(style('outlines'), 2)
  const cover = await plotter({ width: 600, height: 400 })
  // Sixty lines and not a word: this page is left out as soon as it is added.
  for (let at = 0; at < 60; at++)
    cover.line([
      [at, 0],
      [at, 50],
    ])
  // Sixty circles with some text pass at first, and only detection finds that this is no
  // isometric.
  const notes = await plotter({ width: 600, height: 400 })
  for (let at = 0; at < 60; at++) notes.circle([9 * at, 40], 3)
  notes.text('GENERAL NOTES AND LEGEND OF SYMBOLS', [50, 100], 10)
  const { project, drawings } = await added([bytes, await cover.save(), await notes.save()])
  const [iso, first, last] = drawings as [WeldMapDrawing, WeldMapDrawing, WeldMapDrawing]
  assert.equal(project.drawings.length, 3)
  // Twelve hex digits go before the name, and each run of other characters becomes one underscore:
  // " (" turns into "_", as does ")".
  assert.match(basename(iso.file), /^[\da-f]{12}-Line_7_rev_0_\.pdf$/)
  // The isometric gives its own number and sheet; the other pages fall back on the name of the
  // file and their place in it.
  assert.deepEqual(
    drawings.map(({ number, sheetLabel, vector, excluded }) => [number, sheetLabel, vector, excluded]),
    [
      ['ISO-74-PW-7869-01', '1 of 2', true, undefined],
      ['Line 7 (rev 0)', '2 of 3', false, true],
      ['Line 7 (rev 0)', '3 of 3', true, undefined],
    ],
  )
  assert.match(first.warnings.join(), /^Linework but almost no text/)

  await detectDrawing(project, iso)
  assert.deepEqual(
    iso.joints.map(({ kind, size }) => [kind, size]),
    joints.map(({ kind, size }) => [kind, size]),
  )
  assert.deepEqual(iso.lineBySize, { 1.5: '1-1/2"-PW-7869-A1A' })
  assert.equal(iso.bom!.length, 3)

  // `excluded` has three states: undefined while nobody has decided, true once detection leaves
  // the sheet out, and false when a person wants it. Detection may change the first but not the
  // last.
  await detectDrawing(project, last)
  assert.equal(last.excluded, true)
  last.excluded = false
  await detectDrawing(project, last)
  assert.equal(last.excluded, false)
})

test('flanged pipe without welds stays in the package, and so does a scan, which says what it is', async () => {
  const flanged = await plotter({ width: 1191, height: 842 })
  // A point `by` units along a pipe drawn at 30 degrees, since 0.866 and 0.5 are its cosine and
  // sine; `up` shifts it in y alone. A distance of 300 ends at about (460, 450).
  const onPipe = (by: number, up = 0): Point => [200 + 0.866 * by, 300 + 0.5 * by - up]
  flanged.pen(1.6)
  flanged.line([onPipe(0), onPipe(300)])
  flanged.pen(0.5)
  for (let by = 0; by <= 300; by += 5) flanged.line([onPipe(by, 40), onPipe(by, 60)])
  flanged.text('FLANGED SPOOL WITH LINING', [400, 250], 6.5)
  const scan = await PDFDocument.create()
  const dot = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGP4DwABAQEAG7buVgAAAABJRU5ErkJggg=='
  const paper = scan.addPage([1191, 842])
  // The picture covers the whole page, which makes it a scan in spite of the lines and text put
  // over it.
  paper.drawImage(await scan.embedPng(dot), { x: 0, y: 0, width: 1191, height: 842 })
  // A stamp, and the text that a scanner recognised.
  for (let at = 0; at < 60; at++) paper.drawLine({ start: { x: 9 * at, y: 40 }, end: { x: 9 * at, y: 50 } })
  paper.drawText('APPROVED FOR CONSTRUCTION BY THE CLIENT', { x: 50, y: 100, size: 8 })
  const { project, drawings } = await added([await flanged.save(), await scan.save()])
  for (const drawing of drawings) await detectDrawing(project, drawing)
  // Neither sheet is left out: finding no joints is told as a warning, and the scan stays `vector:
  // false` although it has 60 lines.
  assert.deepEqual(
    drawings.map(({ excluded, vector, warnings }) => [excluded, vector, warnings.join()]),
    [
      [undefined, true, 'No weld joints were found on this sheet — use manual mode or AI assist'],
      [
        undefined,
        false,
        'This sheet is a scanned image (no drawing data). Add joints by clicking on the drawing, or use AI assist.',
      ],
    ],
  )
})

test('joints placed by hand stay when a drawing is read again, each after its neighbour', async () => {
  const { bytes } = await drawnSheet(style('plain'), 2)
  const { project, drawings } = await added([bytes])
  const [drawing] = drawings as [WeldMapDrawing]
  await detectDrawing(project, drawing)
  const found = drawing.joints.map(({ pt }) => pt)
  // One unit beside the third joint found, but pushed to the end of the list, so reading again has
  // to move it to place 3, right behind that neighbour.
  const byHand = joint('by hand', { pt: [found[2]![0] + 1, found[2]![1]], manual: true })
  drawing.joints.push(byHand, joint('gone', { manual: true, deleted: true }))
  await detectDrawing(project, drawing)
  assert.equal(drawing.joints.indexOf(byHand), 3)
  // The one more is the joint placed by hand; the deleted one is not kept.
  assert.equal(drawing.joints.length, found.length + 1)

  drawing.joints.splice(0, 2)
  // Without replacing, only what is missing is added: two joints were taken out and two come back,
  // with no doubles of the rest.
  await detectDrawing(project, drawing, { replace: false })
  assert.equal(drawing.joints.length, found.length + 1)
})

test('joints that are known by their numbers alone can be put in order from any of them', async () => {
  const { bytes, joints } = await drawnSheet(style('only-numbers'), 2)
  const { project, drawings } = await added([bytes])
  const [drawing] = drawings as [WeldMapDrawing]
  await detectDrawing(project, drawing)
  // Turns each joint into its place in the sheet's true list, or -1 when none lies within 3 units,
  // so that orders can be compared although ids differ.
  const order = () => drawing.joints.map(({ pt }) => joints.findIndex(({ x, y }) => distance([x, y], pt) < 3))
  const inOrder = order()
  assert(!inOrder.includes(-1), 'they lie on the pipe')
  const last = drawing.joints.at(-1)!
  // Reversed and with a deleted joint in front, so a reorder that does nothing would fail the next
  // assertion.
  drawing.joints.reverse()
  drawing.joints.unshift(joint('gone', { deleted: true }))
  await reorderDrawing(project, drawing, last.id)
  assert.equal(drawing.joints.at(-1)!.id, 'gone')
  // Starting from the joint that was last gives another order. The deleted joint at the end is cut
  // off before comparing.
  assert.notDeepEqual(order().slice(0, -1), inOrder)

  // With its PDF gone a drawing can still be reordered without losing a joint, whereas reading
  // materials needs the file and must reject.
  rmSync(drawing.file)
  await reorderDrawing(project, drawing)
  assert.equal(drawing.joints.length, inOrder.length + 1)
  await assert.rejects(readMaterials(drawing))
})

test('AI assist adds what nobody has, and fills what is blank', async () => {
  const { bytes } = await drawnSheet(style('plain'), 2)
  const { project, drawings } = await added([bytes])
  const [drawing] = drawings as [WeldMapDrawing]
  await detectDrawing(project, drawing)
  const [known] = drawing.joints
  const found = { kind: 'FW' as const, tag: 'FW-9', size: 2, confidence: 0.8 }
  // The picture that AI saw is twice the size of the drawing, so its places are halved. The first
  // falls on a known joint, the second becomes (50, 50), and the third, at (52, 50), is too close
  // to the second to count as another.
  const joints = [
    { x: known!.pt[0] * 2, y: known!.pt[1] * 2, ...found },
    { x: 100, y: 100, ...found },
    { x: 104, y: 100, ...found },
  ]
  const facts = { number: 'X', rev: '9', sheet: '3 of 3', lineNumbers: ['2"-A'], material: 'A106', system: '' }
  const count = addAiJoints(drawing, { joints, drawing: facts }, drawing.width * 2, drawing.height * 2)
  assert.equal(count, 1)
  const { pt, ai, sizeNote } = drawing.joints.at(-1)!
  assert.deepEqual([pt, ai, sizeNote], [[50, 50], true, 'read by AI'])
  const { number, rev, sheetLabel, material } = drawing
  // Number, revision and sheet were known and stay; only the blank material is taken from the AI.
  assert.deepEqual([number, rev, sheetLabel, material], ['ISO-74-PW-7869-01', '0', '1 of 2', 'A106'])
})
