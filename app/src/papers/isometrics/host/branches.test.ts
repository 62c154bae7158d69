/*
 * Draws small piping sheets with `plotter`, saves them as PDF bytes and reads them back, so the
 * whole path from drawn lines to welds is exercised. Two tests go through `readIsoPdf` and check
 * the size of each weld; the other takes the page from `readPdf` to `analyse` and checks positions
 * and kinds.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Point } from '../../documents/common/drawn-page.ts'
import { analyse } from '../common/analyse.ts'
import { plotter } from '../testing/plot.ts'
import { readIsoPdf } from './read-isometric.ts'
import { readPdf } from './read-pages.ts'

test('a branch has its own size up to the run, and the run keeps its own', async () => {
  const plot = await plotter({ width: 1191, height: 842 })
  // A point `by` units along a run that slopes at 30 degrees; `up` is taken off y. So `onRun(200,
  // 70)` is [273.2, 230], straight above the run point [273.2, 300].
  const onRun = (by: number, up = 0): Point => [100 + 0.866 * by, 200 + 0.5 * by - up]
  const pipe = (from: Point, to: Point) => {
    plot.pen(1.6)
    plot.line([from, to])
    plot.pen(0.5)
  }
  const label = (text: string, at: Point) => {
    plot.text(text, [at[0] + 20, at[1] - 30], 6.5)
    plot.line([[at[0] + 22, at[1] - 28], at])
  }
  // 6" to a valve, a tee for the 2" branch behind it, and the 1" of a branch fitting with a body of its own.
  pipe(onRun(0), onRun(100))
  plot.line([onRun(100, 5), onRun(118, -5), onRun(118, 5), onRun(100, -5)], true)
  pipe(onRun(118), onRun(400))
  pipe(onRun(200), onRun(200, 70))
  plot.line([onRun(296), onRun(298, 7), onRun(302, 7), onRun(304)])
  pipe(onRun(300, 7), onRun(300, 70))
  // The expected sizes follow this order: four welds on the 6" run, two at the fitting, then the
  // 2" branch. The weld at `onRun(300)` touches the run but belongs to the fitting, so it takes
  // 1".
  const welds = [onRun(100), onRun(118), onRun(190), onRun(210), onRun(300), onRun(300, 7), onRun(200, 10)]
  for (const weld of welds) plot.circle(weld, 2.2, 'f')
  label('6"NB', onRun(50))
  label('2"NB', onRun(200, 40))
  label('1"NB', onRun(300, 40))
  const [sheet] = await readIsoPdf(await plot.save())
  assert.deepEqual(
    sheet!.welds.map(({ size }) => size),
    [6, 6, 6, 6, 1, 1, 2],
  )
})

test('a weld off the line of the pipe is found where the outline of a fitting leads to it, and its cross is its own', async () => {
  const plot = await plotter({ width: 1191, height: 842 })
  const dot = (at: Point) => plot.circle(at, 2.6, 'f')
  plot.pen(1.4)
  plot.line([
    [238.6 - 130, 301.5 - 75],
    [238.6 + 130, 301.5 + 75],
  ])
  plot.pen(0.5)
  // A branch fitting on the run: the pipe on it goes on elsewhere, and is dashed.
  plot.line([
    [233.4, 298.5],
    [236.2, 293.7],
    [241.2, 293.7],
    [243.8, 304.5],
  ])
  // Six dashes of 6 with gaps of 3, from y 290 down to 239, so no solid line leads to the upper
  // weld.
  for (let y = 290; y > 240; y -= 9)
    plot.line([
      [238.7, y],
      [238.7, y - 6],
    ])
  for (const at of [
    [160, 256.1],
    [238.6, 301.5],
    [238.7, 293.7],
    [320, 348.5],
  ] as Point[])
    dot(at)
  // Both strokes have their middle at [238.7, 293.7], which makes that weld the `FW`. The upright
  // one reaches y 303.4, past the weld at 301.5, which must stay `Shop` all the same.
  plot.line([
    [238.7, 284],
    [238.7, 303.4],
  ])
  plot.line([
    [229, 293.7],
    [248.4, 293.7],
  ])
  const { joints } = analyse((await readPdf(await plot.save()))[0]!)
  const kinds = joints.map(({ pt: [x, y], kind }) => [Math.round(x), Math.round(y), kind])
  assert.deepEqual(
    kinds.sort(([, a], [, b]) => Number(a) - Number(b)),
    [
      [160, 256, 'Shop'],
      [239, 294, 'FW'],
      [239, 302, 'Shop'],
      [320, 349, 'Shop'],
    ],
  )
})

test('one label alone makes no size certain where others name another', async () => {
  const plot = await plotter({ width: 1191, height: 842 })
  const onPipe = (by: number): Point => [100 + 0.866 * by, 200 + 0.5 * by]
  plot.pen(1.6)
  for (const [from, to] of [
    [0, 100],
    [118, 400],
  ])
    plot.line([onPipe(from!), onPipe(to!)])
  for (const by of [40, 100, 118, 300]) plot.circle(onPipe(by), 2.2, 'f')
  plot.pen(0.5)
  plot.text('6"NB', [160, 180], 6.5)
  plot.line([[162, 183], onPipe(70)])
  // This label has no leader. The 6" leader ends at 70, on the piece from 0 to 100, so the welds
  // at 40 and 100 are sure; those at 118 and 300 lie past the gap and get 6" as unsure.
  plot.text('4"NB', [700, 300], 6.5)
  const [sheet] = await readIsoPdf(await plot.save())
  assert.deepEqual(
    sheet!.welds.map(({ size, sizeSure }) => [size, sizeSure]),
    [
      [6, true],
      [6, true],
      [6, false],
      [6, false],
    ],
  )
})
