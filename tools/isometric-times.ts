// How long isometrics take to read, beside what the PDF library takes to draw them.
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { readSheet } from '../app/src/papers/isometrics/common/iso-sheet.ts'
import { readIsoPdf } from '../app/src/papers/isometrics/host/read-isometric.ts'
import { readPackage } from '../app/src/papers/isometrics/host/read-package.ts'
import { readPdf } from '../app/src/papers/isometrics/host/read-pages.ts'
import { drawnSheet } from '../app/src/papers/isometrics/testing/drawn-sheet.ts'
import { HOUSE_STYLES, type HouseStyle } from '../app/src/papers/isometrics/testing/house-styles.ts'
import { drawPage, preparePage } from './drawn-pages.ts'

/** Milliseconds, each the best of several runs. */
interface IsometricTimes {
  /** One sheet of each house style, from its lines and texts to its joints. */
  analysed: number
  /** The same sheets, drawn once as wide as a screen. */
  drawn: number
  /** A package of these sheets on the background threads, and one after the other. */
  inThreads: number
  oneByOne: number
}

/** Texts that are drawn as lines are recognised from a picture, which takes seconds. */
const hasTexts = ({ texts }: HouseStyle): boolean => texts !== 'lines'

export async function isometricTimes(page: Page, sheets: number): Promise<IsometricTimes> {
  const drawings = await Promise.all(HOUSE_STYLES.filter(hasTexts).map(style => drawnSheet(style, 4)))
  const files = drawings.map(({ bytes }) => bytes)
  await preparePage(page)
  const pages = (await Promise.all(files.map(readPdf))).flat()
  const drawOnce = async () => {
    let time = 0
    for (const { bytes, width } of drawings) time += await drawPage(page, bytes, 1, 1920 / width)
    return time
  }
  const readAll = async (times: number) => {
    for (let at = 0; at < times; at++) await readIsoPdf(files[at % files.length]!)
  }
  const folder = mkdtempSync(join(tmpdir(), 'isometrics-'))
  const names = Array.from({ length: sheets }, (_, at) => join(folder, `${at}.pdf`))
  names.forEach((name, at) => {
    writeFileSync(name, files[at % files.length]!)
  })
  const times = {
    analysed: await best(async () => pages.forEach(page => void readSheet(page))),
    drawn: Math.min(await drawOnce(), await drawOnce(), await drawOnce()),
    oneByOne: await best(() => readAll(sheets)),
    inThreads: await best(() => readPackage(names, () => {})),
  }
  rmSync(folder, { recursive: true })
  return times
}

async function best(run: () => Promise<unknown>): Promise<number> {
  const times: number[] = []
  for (let at = 0; at < 3; at++) {
    const started = performance.now()
    await run()
    times.push(performance.now() - started)
  }
  return Math.min(...times)
}
