import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { TextRun } from '../../documents/common/drawn-page.ts'
import { readBom, readCuts } from './bill-of-materials.ts'
import { DEFAULT_PROFILE, patternsOf } from './profile.ts'
import { inchesOf } from './sizes.ts'

/** Cells five points high, at their place in a line of text; lines stand six points apart. */
const table = (...lines: string[]): TextRun[] =>
  lines.flatMap((line, row) =>
    Array.from(line.matchAll(/\S+(?: \S+)*/g), ({ 0: str, index }) => {
      const [x0, y0] = [4 * index, 6 * row]
      return { str, x0, y0, x1: x0 + 4 * str.length, y1: y0 + 5, angle: 0, size: 5, base: [x0, y0 + 4], dir: [1, 0] }
    }),
  )

test('the bill of materials is read by its headings, rows close to each other included', () => {
  const { items, pipeMarks } = readBom(
    table(
      'PT   COMPONENT DESCRIPTION       N.B.     QTY',
      'NO                               (INS)    (mm)',
      '     PIPE',
      '1    PIPE SMLS ASTM A106 SCH 80  1 1/2    9703',
      '2    SMLS, ASTM A106 SCH 80      3/4      99',
      '     FITTINGS',
      '3    PIPE NIPPLE, TBE            3/4      2',
      '4    REDUCER CONC                2 X 1    1',
    ),
  )
  assert.deepEqual(
    items.map(({ mark, size, sizeNum, qty, pipe }) => [mark, size, sizeNum, qty, pipe]),
    [
      ['1', '1 1/2', 1.5, '9703', true],
      ['2', '3/4', 0.75, '99', true],
      ['3', '3/4', 0.75, '2', false],
      ['4', '2 X 1', 2, '1', false],
    ],
  )
  assert.deepEqual([...pipeMarks.values()], [1.5, 0.75])
})

test('a bill of materials may grow upwards, over or beside the list of cut pieces', () => {
  const rows = [
    '2    3 X 2   TEE                 1      ',
    '1    3"      PIPE SMLS A106      9703   ',
    'MK   ID      DESCRIPTION         QTY    ',
  ]
  const cuts = ['CUT NO.  DIA  LENGTH  END 1', '1        3"   2684    BE', '2        2"   681     PE']
  const list = {
    items: [
      ['2', '3 X 2', 3, '1'],
      ['1', '3', 3, '9703'],
    ],
    cuts: [
      ['1', '3', '2684'],
      ['2', '2', '681'],
    ],
  }
  for (const runs of [
    table('MATERIAL LIST', ...rows, '', 'CUT LIST', ...cuts),
    table(...rows.map((row, at) => row + cuts[at])),
  ]) {
    assert.deepEqual(
      {
        items: readBom(runs).items.map(({ mark, size, sizeNum, qty }) => [mark, size, sizeNum, qty]),
        cuts: readCuts(runs).map(({ piece, size, length }) => [piece, size, length]),
      },
      list,
    )
  }
})

test('inches stay inches under the heading DN', () => {
  const { items } = readBom(
    table('POS  QTY    DN     DESCRIPTION', '1    9703   8"     PIPE SMLS A106', '2    1      8" x 6"  REDUCER CONC'),
  )
  assert.deepEqual(
    items.map(({ size, sizeNum }) => [size, sizeNum]),
    [
      ['8', 8],
      ['8 x 6', 8],
    ],
  )
})

test('rows may be numbered in their last column, and headed in other languages', () => {
  const tables = [
    table('QTY   SIZE   DESCRIPTION   ITEM', '2     1 1/2  GATE VALVE BW  1', '9703  1 1/2  PIPE SMLS     2'),
    table('Pos.  Menge  Benennung      DN', '1     2      GATE VALVE BW  1 1/2', '2     9703   PIPE SMLS      1 1/2'),
  ]
  for (const runs of tables) {
    assert.deepEqual(
      readBom(runs).items.map(({ mark, size, desc, qty }) => [mark, size, desc, qty]),
      [
        ['1', '1 1/2', 'GATE VALVE BW', '2'],
        ['2', '1 1/2', 'PIPE SMLS', '9703'],
      ],
    )
  }
})

test('texts of the drawing that stand level with the table are no part of it', () => {
  const { items, region } = readBom(
    table(
      'N                    QTY   SIZE   DESCRIPTION   ITEM',
      '                     2     1 1/2  GATE VALVE    1',
      '       4207          9703  1 1/2  PIPE SMLS     2',
    ),
  )
  assert.deepEqual(
    items.map(({ desc, qty }) => [desc, qty]),
    [
      ['GATE VALVE', '2'],
      ['PIPE SMLS', '9703'],
    ],
  )
  assert.equal(region?.[0], 84)
})

test('sizes in millimetres are told by their numbers', () => {
  const { items } = readBom(table('ITEM  SIZE  DESCRIPTION', '1     150   PIPE SMLS', '2     20    PIPE SMLS'))
  assert.deepEqual(
    items.map(({ sizeNum }) => sizeNum),
    [6, 0.75],
  )
})

test('headings and descriptions take several lines, and what follows the table is no part of it', () => {
  const { items } = readBom(
    table(
      'PT                              DIAM.',
      'NO   DESCRIPTION                (NS)   CODE   QTY',
      '     FABRICATION MATERIALS',
      '1    PIPES (LENGTH) A106 GR.B   6      P12    9.7 M',
      '     SCH 40 BE',
      '     FITTINGS',
      '2    REDUCER                    6 X 4  R7     1',
      '     ERECTION MATERIALS',
      '3    STUD BOLT                  5/8    B2     16',
      '4    SPRING HANGER                     S1     1',
      '',
      'REV  DATE                       BY',
      '0    12/12/19                   JMK',
      '1    ISSUED FOR CONSTRUCTION    JMK',
    ),
  )
  assert.deepEqual(
    items.map(({ mark, size, desc, qty, pipe }) => [mark, size, desc, qty, pipe]),
    [
      ['1', '6', 'PIPES (LENGTH) A106 GR.B SCH 40 BE', '9.7 M', true],
      ['2', '6 X 4', 'REDUCER', '1', false],
      ['3', '5/8', 'STUD BOLT', '16', false],
      ['4', '', 'SPRING HANGER', '1', false],
    ],
  )
})

test('bills of many offices: lettered marks, sizes in two columns or within the description, headings below', () => {
  const cases: [lines: string[], items: string[]][] = [
    [
      ['MARK  QTY     SIZE  DESCRIPTION', 'A     12.5 M  6     PIPE SMLS', 'F-2   1       6X4   REDUCER'],
      ['A: 6, 12.5 M', 'F-2: 6X4, 1'],
    ],
    [
      [
        'PT  DESCRIPTION  SIZE 1  SIZE 2  QTY',
        '1.  PIPE SMLS    6               12',
        '2.  REDUCER      6       4       1',
      ],
      ['1: 6, 12', '2: 6 X 4, 1'],
    ],
    [
      ['ITEM  QTY   DESCRIPTION', '1     12 M  1 1/2" PIPE SCH 40', '2     2     ELBOW 90 LR, 1 1/2", SCH 40'],
      ['1: 1 1/2, 12 M', '2: 1 1/2, 2'],
    ],
    [
      [
        '3   SPRING HANGER          1',
        '2   REDUCER        6X4     1',
        '1   PIPE SMLS      6       12',
        'PT  DESCRIPTION    N.S.    QTY',
        'NO                 (INS)',
      ],
      ['3: , 1', '2: 6X4, 1', '1: 6, 12'],
    ],
    [['NO  DATE      DESCRIPTION              BY', '0   12/12/19  ISSUED FOR CONSTRUCTION  JK'], []],
    [['MARK  SIZE  RATING  SERVICE', 'N1    6     150     INLET', 'N2    4     150     OUTLET'], []],
  ]
  for (const [lines, items] of cases) {
    const found = readBom(table(...lines)).items
    assert.deepEqual(
      found.map(({ mark, size, qty }) => `${mark}: ${size}, ${qty}`),
      items,
      lines[0],
    )
  }
})

test('cut lists of many offices: a length is never the size, and one that is not certain stays blank', () => {
  const cases: [lines: string[], cuts: string[]][] = [
    [
      [
        'PIECE  CUT LENGTH  N.S.  REMARKS  PIECE  CUT LENGTH  N.S.',
        '<1>    1443        3              <2>    925         3',
        '<3>    99          1',
      ],
      ['1: 3, 1443', '2: 3, 925', '3: 1, 99'],
    ],
    [
      ['PIECE  N.S.  CUT TO', 'P1     2     850', 'P2     3     90'],
      ['P1: 2, 850', 'P2: 3, 90'],
    ],
    [
      ['PIECE  N.S.  TRIM', 'P1     2     850', 'P2     3     90'],
      ['P1: 2, 850', 'P2: 3, 90'],
    ],
    [
      ['<1>    1085   18   <2>    850   18', '<3>    99     2'],
      ['1: 18, 1085', '2: 18, 850', '3: 2, 99'],
    ],
    [
      ['1     6"    3\'-4 1/2"  40    BE', '2     6"    11 1/2"    40    BE'],
      ['1: 6, 3\'-4 1/2"', '2: 6, 11 1/2"'],
    ],
    [
      ['PIECE  SIZE  LENGTH', 'A      6     1200', 'B      6     850'],
      ['A: 6, 1200', 'B: 6, 850'],
    ],
    [
      ['1    1200', '2    850'],
      ['1: , 1200', '2: , 850'],
    ],
    [
      ['<1>    100    200', '<2>    150    300'],
      ['1: , ', '2: , '],
    ],
  ]
  for (const [lines, cuts] of cases) {
    const found = readCuts(table('CUT PIPE LENGTH', ...lines))
    assert.deepEqual(
      found.map(({ piece, size, length }) => `${piece}: ${size}, ${length}`),
      cuts,
      lines[0],
    )
  }
  assert.deepEqual(readCuts(table('3. CUT PIPE LENGTHS INCLUDE A GAP OF 3 MM', '4   20')), [])
})

test('the size of a line number is read whole', () => {
  const { linePattern } = patternsOf(DEFAULT_PROFILE)
  const sizes: [string, number | undefined][] = [
    ['6"-CW-2001', 6],
    ['3/4"-CW-2001', 0.75],
    ['1-1/2"-CW-2001', 1.5],
    ['1 1/2" -CW-2001', 1.5],
    ['11/2"-CW-2001', 1.5],
    ['12"-PL-6981-ISO', 12],
    ['20\'-10 13/16"', undefined],
  ]
  for (const [text, size] of sizes) assert.equal(inchesOf(linePattern.exec(text)?.[1] ?? ''), size, text)
})
