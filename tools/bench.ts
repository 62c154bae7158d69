// `npm run bench`: how fast the app is on 20,000 welds, each figure beside what it is compared with.
// Ends with status 1 when one is over its limit. Times are the best of several runs,
// since other programs can only make one longer. Run it on a machine that does nothing else.
import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openApp, type TestApp } from '../app/src/base/desktop/testing/open-app.ts'
import { useBrowser } from '../app/src/base/desktop/testing/shared-browser.ts'
import { bulkTimes } from './bulk-times.ts'
import { generatedProject } from './generated-project.ts'
import { isometricTimes } from './isometric-times.ts'
import { ruleTimes } from './rule-times.ts'
import { teamTimes } from './team-times.ts'
import { hostWait, keyWait, openingTime, saveTime, screenTime, shareData } from './window-times.ts'

/**
 * A figure passes when measured divided by yardstick is at most the limit, so both must be in the
 * same unit. A limit below 1 asks for something faster than the yardstick.
 */
interface Figure {
  name: string
  measured: number
  comparedWith: string
  yardstick: number
  /** Of both; milliseconds without it. */
  unit?: 'ms' | 'MB'
  /** How many times the yardstick the measured time may be. */
  limit: number
}

/**
 * They run one after the other in this order, so that none takes processor time from another. A
 * bench that cannot run here may return an empty list.
 */
const BENCHES = [startTime, checkTimes, isometricFigures, windowTimes, yearOldTeamFigures]
const WELDS = 20_000

/**
 * Counted up by print and read once all benches are through, so one figure over its limit does not
 * keep the others from being measured.
 */
let over = 0
for (const bench of BENCHES) for (const figure of await bench()) print(figure)
process.exit(over ? 1 : 0)

function print({ name, measured, comparedWith, yardstick, unit = 'ms', limit }: Figure): void {
  // A figure exactly at its limit still passes: 2000 ms against 2000 ms gives 1.00, which is not
  // over 1.
  const ratio = measured / yardstick
  if (ratio > limit) over++
  const verdict = ratio > limit ? 'OVER' : 'ok'
  console.log(`${verdict.padEnd(5)}${name}: ${amount(measured)} ${unit}`)
  console.log(`     ${comparedWith}: ${amount(yardstick)} ${unit}; ratio ${ratio.toFixed(2)}, limit ${limit}`)
}

/**
 * Small figures keep one decimal, since a tenth matters beside a yardstick of 16: 15.96 prints as
 * 16.0, but 250.6 as 251.
 */
function amount(figure: number): string {
  return figure < 100 ? figure.toFixed(1) : String(Math.round(figure))
}

/** From the command to a window that shows the first screen, on a computer where it ran before. */
async function startTime(): Promise<Figure[]> {
  if (process.platform !== 'linux') return []
  // All four runs share this folder. The first finds it empty, and the later ones find what the
  // app left there, which is the case to be measured.
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  const times: number[] = []
  for (let run = 0; run < 4; run++) times.push(await startOnce(folder))
  rmSync(folder, { recursive: true })
  const measured = Math.min(...times)
  return [{ name: 'npm start to a usable window', measured, comparedWith: 'two seconds', yardstick: 2000, limit: 1 }]
}

function startOnce(folder: string): Promise<number> {
  // The app keeps its settings under the temporary folder and not among those of whoever runs the
  // bench.
  const env = { ...process.env, XDG_CONFIG_HOME: folder, DISPLAY: '', WAYLAND_DISPLAY: '' }
  return new Promise(resolve => {
    const started = performance.now()
    let time = 0
    // Detached makes npm the leader of a process group of its own, so that the signal below, sent
    // to the negative pid, reaches the app that npm started as well.
    const app = spawn('npm', ['start'], { env, detached: true, stdio: ['ignore', 'pipe', 'inherit'] })
    app.stdout.on('data', text => {
      // Without a display the app says when its window is there.
      if (time || !String(text).includes('is running')) return
      // A time other than 0 also marks the message as seen, so later output neither changes the
      // time nor sends a second signal.
      time = performance.now() - started
      process.kill(-app.pid!, 'SIGINT')
    })
    // Resolves when the app has ended, not when its window is there, so two runs do not overlap.
    app.on('close', () => resolve(time))
  })
}

async function checkTimes(): Promise<Figure[]> {
  const { browser, leave } = await useBrowser()
  const { check, tenth } = await ruleTimes(await browser.newPage(), WELDS)
  await leave()
  // One measurement gives two figures. The first holds the check to a fixed time. The second shows
  // how it grows: ten times the welds should take about ten times as long, and 12 leaves some
  // room, while work that grows with the square would come near 100.
  const figure = { name: `a full check of ${WELDS} welds`, measured: check }
  return [
    { ...figure, comparedWith: 'a quarter of a second', yardstick: 250, limit: 1 },
    { ...figure, comparedWith: 'a tenth of them', yardstick: tenth, limit: 12 },
  ]
}

async function isometricFigures(): Promise<Figure[]> {
  const { browser, leave } = await useBrowser()
  // Both comparisons come from the same run over 300 isometrics, so a slow machine slows both
  // sides of each. With a limit of 0.6, a package that takes 10 seconds one by one may take 6 in
  // threads.
  const { analysed, drawn, inThreads, oneByOne } = await isometricTimes(await browser.newPage(), 300)
  await leave()
  return [
    { name: 'isometrics analysed', measured: analysed, comparedWith: 'drawing them once', yardstick: drawn, limit: 1 },
    {
      name: 'a package of 300 isometrics',
      measured: inThreads,
      comparedWith: 'one after the other',
      yardstick: oneByOne,
      limit: 0.6,
    },
  ]
}

async function windowTimes(): Promise<Figure[]> {
  // The app is closed when this function ends, also when a measurement throws.
  await using app = await openApp({ data: generatedProject(WELDS) })
  // Taken before the data are shared, because it is the yardstick for opening them in a team at
  // the end.
  const alone = await openingTime(app.page)
  const screens: Figure[] = []
  // No others work out more about every weld.
  for (const [what, screen] of [
    ['register of heat treatments', 'heat'],
    ['test packs with their readiness', 'testpacks'],
    ['systems with what is open', 'mc'],
    ['turnover package with what it will hold', 'turnover'],
  ] as const) {
    const measured = await screenTime(app.page, screen)
    screens.push({
      ...{ name: `opening the ${what}`, measured },
      ...{ comparedWith: 'a tenth of a second', yardstick: 100, limit: 1 },
    })
  }
  // The awaits run from left to right, so no two measurements compete for the same window.
  const figures = [...(await usedTimes(app, '')), ...(await wholeLogTimes(app)), ...(await bulkFigures(app, ''))]
  const folder = mkdtempSync(join(tmpdir(), 'bench-team-'))
  try {
    // From here on the same app works on shared data. The typing and bulk figures are taken a
    // second time, with a name that tells them from those above.
    await shareData(app, folder)
    const shared = ', shared with a team'
    const inTeam = [...(await usedTimes(app, shared)), ...(await bulkFigures(app, shared))]
    const opened = {
      name: 'opening the data of a team',
      measured: await openingTime(app.page),
      comparedWith: 'opening the same data alone',
      yardstick: alone,
      limit: 2,
    }
    return [...screens, ...figures, ...inTeam, opened]
  } finally {
    rmSync(folder, { recursive: true })
  }
}

async function yearOldTeamFigures(): Promise<Figure[]> {
  const { team, alone, wait } = await teamTimes(generatedProject(WELDS))
  // The same key picks the value from the team and from the data alone, so time is held against
  // time and disk against disk. Without a unit, print falls back on milliseconds.
  const figure = (name: string, what: keyof typeof team, limit: number, unit?: 'MB') => ({
    name: `${name} of a team that is a year old`,
    measured: team[what],
    comparedWith: 'the same data alone',
    yardstick: alone[what],
    limit,
    ...(unit && { unit }),
  })
  return [
    figure('opening the data', 'time', 1.5),
    figure('memory for the data', 'memory', 2, 'MB'),
    figure('the folder', 'disk', 2, 'MB'),
    {
      name: 'the longest that the host answers nobody while it tidies up after the team',
      measured: wait,
      comparedWith: 'a tenth of a second',
      yardstick: 100,
      limit: 1,
    },
  ]
}

/** What takes all the welds at once. */
async function wholeLogTimes({ page, act, dialogs }: TestApp): Promise<Figure[]> {
  dialogs.save = 'saved'
  // The search box that keyWait types in belongs to the weld log, so that screen has to be open
  // first.
  await act('go', { v: 'welds' })
  const tenth = { comparedWith: 'a tenth of a second', yardstick: 100, limit: 1 }
  const keyFigure = async (what: string, action: string): Promise<Figure> => ({
    name: `the longest that a key waits while ${what}`,
    measured: await keyWait(page, '#weldSearch', 0, action),
    ...tenth,
  })
  // The entries are awaited in the order written: export, then backup, then the wait of the host.
  return [
    await keyFigure('the weld log is exported', 'export-log'),
    await keyFigure('a backup is saved', 'backup'),
    { name: 'the longest that the host answers nobody meanwhile', measured: await hostWait(page, act), ...tenth },
  ]
}

/** What changes all the welds at once. */
async function bulkFigures(app: TestApp, how: string): Promise<Figure[]> {
  const tenth = { comparedWith: 'a tenth of a second', yardstick: 100, limit: 1 }
  // Six kinds of bulk work come back, each with a wait for the window and one for the host, which
  // makes twelve figures.
  return (await bulkTimes(app, WELDS)).flatMap(({ what, key, host }) => [
    { name: `the longest that a key waits while ${what}${how}`, measured: key, ...tenth },
    { name: 'the longest that the host answers nobody meanwhile', measured: host, ...tenth },
  ])
}

async function usedTimes({ page, act }: TestApp, how: string): Promise<Figure[]> {
  // A frame lasts about 16 ms on a screen that is drawn 60 times a second. A key that waits longer
  // misses one.
  const keyFigure = async (where: string, ...keys: [field: string, pause: number, action?: string]) => ({
    name: `the longest that a key waits ${where}${how}`,
    measured: await keyWait(page, ...keys),
    comparedWith: 'a frame of the screen',
    yardstick: 16,
    limit: 1,
  })
  await act('go', { v: 'welds' })
  // Waits until the log has at least six rows, so that the measurements do not start on a table
  // that is still being filled.
  await page.waitForSelector('#weldTable tbody tr:nth-child(6)')
  const saved = {
    name: `a saved weld on the screen, with its flags${how}`,
    measured: await saveTime(page),
    comparedWith: 'a tenth of a second',
    yardstick: 100,
    limit: 1,
  }
  const drawer = await keyFigure(
    'in the drawer while a weld is checked and saved',
    '#weldForm [name="notes"]',
    0,
    'save-weld',
  )
  // What was typed last would be asked about on the way to another screen.
  await act('save-weld')
  const search = await keyFigure('in the search box', '#weldSearch', 140)
  await act('go', { v: 'wps' })
  // No action is passed here, because the register saves what is typed by itself.
  const register = await keyFigure('in a register that is being saved', '[data-wps="number"]', 250)
  return [saved, drawer, search, register]
}
