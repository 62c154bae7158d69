/*
 * Checks how the text and the drawn sheets of an isometric become cards, how their welds get
 * numbers, and how a drawing fills the blanks of a logged weld. Small builders give a plain joint,
 * sheet and document, and each test changes only what it is about. Most tests pass these through
 * isoCards and read header or rows. Those on numbering then hand the cards to numberWelds, which
 * writes into the rows in place, so the rows are read only after that call.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { IsoSheet, IsoWeld } from '../../../papers/isometrics/common/records.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { weld } from '../../welding/testing/records.ts'
import { blanksFilled, isoCards, shareLineClasses, wallOf } from './iso-welds.ts'
import { numberWelds } from './welds-in-place.ts'

/**
 * A shop weld of size 2 with neither tag nor drawn number, so its row starts with an empty weldNo
 * and carries an isoPlace.
 */
const joint = (fields: Partial<IsoWeld> = {}): IsoWeld => ({
  ...{
    at: [0, 0] as [number, number],
    drawn: '',
    tag: '',
    kind: 'Shop',
    size: 2,
    sizeSure: true,
    hold: false,
    tieIn: '',
    note: '',
  },
  ...fields,
})
const sheet = (page: number, welds: IsoWeld[], fields: Partial<IsoSheet> = {}): IsoSheet => ({
  ...{ page, iso: true, vector: true, welds, warnings: [] },
  ...fields,
})
const document = {
  file: 'line 7.pdf',
  stored: 'iso/x.pdf',
  kind: 'iso',
  text: 'PIPE, SMLS, 80, A106 GR B\nSOCKET WELDS PER B16.11',
} as const

test('a drawing tells the class that stands within the line number of another', () => {
  const lines = ['0P-4-PL-D5N-7848', 'LINE NUMBER 6"-CW-1680-D5N', '1P-2-FG-A1A-9010']
  // Without pages each text gives one card read from the text alone. Only the second tells its
  // class outright; sharing D5N lets the first be parsed again, while A1A is known from no card
  // and stays missing.
  const cards = lines.flatMap(text => isoCards({ ...document, text }, [], []))
  shareLineClasses(cards)
  assert.deepEqual(
    cards.map(({ header, missing }) => [header.lineClass, missing.has('lineClass')]),
    [
      ['D5N', false],
      ['D5N', false],
      ['', true],
    ],
  )
})

test('each sheet is a card, with joints, walls and notes as a welder needs them', () => {
  const welds = [
    joint({ kind: 'FFW', tag: 'FFW1' }),
    joint({ size: 3, hold: true, tieIn: 'ISO-9' }),
    joint({ size: 0.75, sizeSure: false, note: 'two sizes near' }),
  ]
  // Gives no card of its own, yet counts as a page, hence "of 3", and its warning moves to the
  // first card.
  const scanned = sheet(3, [], { iso: false, warnings: ['No vector drawing on this page'] })
  const cards = isoCards(document, [sheet(1, welds), sheet(2, [joint()]), scanned], [])
  assert.deepEqual(
    cards.map(({ header, page }) => [header.drawing, header.sheet, page]),
    [
      ['line 7 p1', '1 of 3', 1],
      ['line 7 p2', '2 of 3', 2],
    ],
  )
  assert.deepEqual(cards[0]?.warnings, ['Page 3: No vector drawing on this page'])
  // Size 3 is above the largest socket, so it is BW although the text speaks of socket welds.
  assert.deepEqual(
    cards[0]?.rows.map(({ jointType, size, place, note }) => [jointType, size, place, note]),
    [
      ['SW', '2', 'Field fit', 'Field fit weld'],
      ['BW', '3', 'Shop', 'HOLD; Tie-in to ISO-9'],
      ['SW', '3/4', 'Shop', 'Size: two sizes near'],
    ],
  )
})

test('a weld has the wall of its own size', () => {
  const [card] = isoCards(document, [sheet(1, [joint()])], [])
  // The only joint makes 2 the size of the sheet, and an empty weld size means that one. Size 3
  // gets its own wall from schedule 80, and a size without a listed wall gives an empty text.
  assert.deepEqual(
    ['', '2', '3', '5'].map(size => wallOf(size, card!.header, card!.bom)),
    ['0.218', '0.218', '0.300', ''],
  )
  // A typed wall holds for the size of the sheet alone: 3 still gets 0.300 from the schedule.
  const typed = { ...card!.header, thk: '0.250' }
  assert.deepEqual(
    ['', '2', '3'].map(size => wallOf(size, typed, card!.bom)),
    ['0.250', '0.250', '0.300'],
  )
})

test('a branch has the wall of its own schedule', () => {
  const text = '6"-P-1001-A1A\n6" PIPE API 5L GR.B SCH 40\n2" PIPE A106 GR.B SCH 80'
  // Two joints of 6 against one of 2 make 6 the main size, with 0.280 from schedule 40. The branch
  // takes 0.218 from the schedule 80 of its own line in the bill.
  const [card] = isoCards({ ...document, text }, [sheet(1, [joint({ size: 6 }), joint({ size: 6 }), joint()])], [])
  const { material, thk } = card!.header
  assert.deepEqual([material, thk, wallOf('2', card!.header, card!.bom)], ['API 5L B', '0.280', '0.218'])
})

test('a sheet has the wall of its own pipe, not that of the first in its bill of materials', () => {
  const text = '3"  PIPE SEAMLESS ASTM A106-B SCH STD\n2"  PIPE SEAMLESS ASTM A106-B SCH STD'
  const [card] = isoCards({ ...document, text }, [sheet(1, [joint()])], [])
  assert.deepEqual([card!.header.size, card!.header.thk], ['2', '0.154'])
})

test('welds without a number never share one, though sheets share a drawing', () => {
  // The tag FW has no digit, so it counts as no number. Both spellings are one drawing, so the
  // second sheet goes on at 3, and as W4 uses up 4, the last joint becomes 5.
  const cards = isoCards(
    document,
    [
      sheet(1, [joint({ kind: 'FW', tag: 'FW' }), joint()], { drawing: 'ISO-7' }),
      sheet(2, [joint(), joint({ drawn: 'W4' }), joint()], { drawing: 'ISO 7' }),
    ],
    [],
  )
  numberWelds(cards)
  assert.deepEqual(
    cards.map(({ rows }) => rows.map(({ weldNo }) => weldNo)),
    [
      ['1', '2'],
      ['3', 'W4', '5'],
    ],
  )
})

test('a sheet that comes again, or revised, has the same welds', () => {
  const at = (...places: number[]) => places.map(x => joint({ at: [x, 0.5] }))
  const numbers = (log: WeldRecord[], ...sheets: [revision: string, places: number[]][]) => {
    // Each sheet goes through isoCards alone, as if it came in a file of its own, before all are
    // numbered together.
    const cards = sheets.flatMap(([revision, places]) =>
      isoCards(document, [sheet(1, at(...places), { drawing: 'ISO-7', sheet: '1 of 1', revision })], []),
    )
    numberWelds(cards, log)
    return cards.map(({ rows }) => rows.map(({ weldNo }) => weldNo).join(' '))
  }
  assert.deepEqual(numbers([], ['0', [0.1, 0.2, 0.3]], ['0', [0.1, 0.2, 0.3]]), ['1 2 3', '1 2 3'])
  // A weld is new between the others, and the files come by their names.
  assert.deepEqual(numbers([], ['1', [0.1, 0.15, 0.201, 0.3]], ['0', [0.1, 0.2, 0.3]]), ['1 4 2 3', '1 2 3'])
  const log = [0.1, 0.2, 0.3].map((x, place) =>
    weld(place + 1, { drawing: 'iso 7', sheet: '1 of 1', isoPlace: [x, 0.5] }),
  )
  // The place 0.15 is new and gets 4, not 3, because the log still holds weld 3 at 0.3, which this
  // revision no longer draws.
  assert.deepEqual(numbers(log, ['1', [0.1, 0.15, 0.2]]), ['1 4 2'])
  assert.deepEqual(numbers(log, ['1', [0.4, 0.5, 0.6, 0.7]]), ['1 2 3 4'], 'drawn anew')
  // The logged weld has no place, so the first joint takes its number 1 instead of starting at 2.
  assert.deepEqual(numbers([weld(1, { drawing: 'ISO-7' })], ['0', [0.1, 0.2]]), ['1 2'], 'the log came first')
})

test('a joint that a weld map has sent by its own number is the same weld', () => {
  const drawn = [
    joint({ at: [0.1, 0.5], tag: 'FW-1' }),
    joint({ at: [0.2, 0.5], tag: 'FW-2' }),
    joint({ at: [0.3, 0.5] }),
  ]
  const numbers = (log: WeldRecord[]) => {
    const cards = isoCards(document, [sheet(1, drawn, { drawing: 'ISO-7', sheet: '1 of 1' })], [])
    numberWelds(cards, log)
    return cards[0]!.rows.map(({ weldNo }) => weldNo)
  }
  const sent = (number: string, x: number) => ({
    ...weld(1, { drawing: 'ISO-7', sheet: '1 of 1', isoPlace: [x, 0.5] }),
    weldNo: number,
  })
  // The places match those in the log, so the logged numbers win over the tags FW-1 and FW-2.
  assert.deepEqual(numbers([sent('W-011', 0.1), sent('W-012', 0.2), sent('W-013', 0.3)]), ['W-011', 'W-012', 'W-013'])
  const own = { ...weld(1, { drawing: 'ISO-7' }), weldNo: 'FW-1' }
  // Here the log has a weld FW-1 itself, so that joint keeps its tag, and the other two are still
  // found by their places.
  assert.deepEqual(numbers([own, sent('W-012', 0.2), sent('W-013', 0.3)]), ['FW-1', 'W-012', 'W-013'])
})

test('a drawing completes the welds of a log, and overwrites nothing', () => {
  const drawn = { lineClass: 'B2', size: '4', thk: '0.237', material: 'A106 B', sheet: '1' }
  const known = { id: '1', projectId: 'p', weldNo: '1', material: 'A333 6' }
  assert.deepEqual(blanksFilled(known, drawn), { lineClass: 'B2', size: '4', thk: '0.237', sheet: '1' })
  // An outside diameter already tells the size, so neither size nor wall is taken from the
  // drawing.
  assert.deepEqual(blanksFilled({ ...known, od: '1.75' }, drawn), { lineClass: 'B2', sheet: '1' })
  // The wall 0.237 belongs to size 4 and would be wrong on a weld of size 2.
  assert.deepEqual(blanksFilled({ ...known, size: '2' }, drawn), { lineClass: 'B2', sheet: '1' })
})

test('the P-No. follows the grade, not only the specification', () => {
  const pNo = (material: string) =>
    isoCards({ ...document, text: `6"-P-1001-B2\nPIPE SMLS ${material}, 6", SCH 40` }, [sheet(1, [joint()])], [])[0]
      ?.header.pNo
  // A333 stands here twice, with 1 for grade 6 and 9B for grade 3, so a lookup by specification
  // alone would fail.
  const materials = {
    ...{ 'A106 GR B': '1', 'A312 TP316L': '8', 'A335 P11': '4', 'A790 S31803': '10H' },
    ...{ 'A333 GR 6': '1', 'A333 GR 3': '9B', 'A234 WP5': '5B', 'A694 F60': '1' },
  }
  for (const [material, expected] of Object.entries(materials)) assert.equal(pNo(material), expected, material)
})
