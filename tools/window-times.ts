// How long a user waits in the real window, in milliseconds: for a saved weld, and for a key while the app is busy.
import type { Page } from 'puppeteer-core'
import type { TestApp } from '../app/src/base/desktop/testing/open-app.ts'

const RUNS = 6

/** The best of several runs, from Save in the drawer to the open weld log with the new value and its flag. */
export async function saveTime(page: Page): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) times.push(await page.evaluate(saveWeld, run))
  return Math.min(...times)
}

/** The best of several runs, until the projects show. */
export async function openingTime(page: Page): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    const started = performance.now()
    await page.reload({ waitUntil: 'domcontentloaded' })
    await page.waitForSelector('#projectSel option')
    times.push(performance.now() - started)
  }
  return Math.min(...times)
}

/** The best of several runs, from the click in the side bar. */
export async function screenTime(page: Page, screen: string): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) times.push(await page.evaluate(openScreen, screen))
  return Math.min(...times)
}

/** Runs in the page. */
async function openScreen(screen: string): Promise<number> {
  const open = (key: string) => document.querySelector<HTMLElement>(`[data-act="go"][data-v="${key}"]`)!.click()
  open('settings')
  await new Promise(resolve => setTimeout(resolve, 500))
  const started = performance.now()
  open(screen)
  await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
  return performance.now() - started
}

/** The longest that a small question waits, in the best of several runs, while all data are written. */
export async function hostWait(page: Page, act: TestApp['act']): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    await act('backup')
    times.push(await page.evaluate(askForAWhile))
  }
  return Math.min(...times)
}

/** Runs in the page. */
async function askForAWhile(): Promise<number> {
  const end = performance.now() + 2000
  let longest = 0
  while (performance.now() < end) {
    const asked = performance.now()
    await fetch('call/app:version', { method: 'POST', body: '[]' })
    longest = Math.max(longest, performance.now() - asked)
  }
  return longest
}

/** Makes the app the first member of a team. */
export async function shareData({ page, act, dialogs }: TestApp, folder: string): Promise<void> {
  dialogs.folder = folder
  await act('go', { v: 'sharing' })
  await page.type('#createTeam [name=name]', 'Ann')
  await act('team-create')
  await page.waitForSelector('#main ::-p-text(Recent changes)')
}

/** Runs in the page. Gives a weld a WPS that is not registered, which raises a flag. */
async function saveWeld(run: number): Promise<number> {
  const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))
  const frame = () => new Promise(resolve => requestAnimationFrame(resolve))
  const find = <E extends HTMLElement>(selector: string) => document.querySelector<E>(selector)!
  const { id } = document.querySelectorAll('#weldTable tbody tr')[run]!
  const flags = () => find(`#${id} td:nth-child(2)`).innerHTML
  find(`#${id}`).click()
  await pause(500)
  const wps = find<HTMLInputElement>('#weldForm [name="wps"]')
  // Another one each time: the flag tells it.
  const unknown = `X-${Math.round(performance.now())}`
  wps.value = unknown
  wps.dispatchEvent(new Event('input', { bubbles: true }))
  await pause(500)

  const flagsBefore = flags()
  const started = performance.now()
  find('[data-act="save-weld"]').click()
  while (flags() === flagsBefore || find(`#${id} .c-wps`).textContent !== unknown) await frame()
  await frame()
  return performance.now() - started
}

/**
 * The longest that a key waits until its field has taken it, in the middle one of several runs:
 * the best would be one in which no key fell into the work. `pause` is the time between two keys,
 * and something more each time, so that they fall into whatever the app does after such a pause.
 * `action` is clicked at the start of each run.
 */
export async function keyWait(page: Page, field: string, pause: number, action = ''): Promise<number> {
  await page.evaluate(watchKeys)
  const longest: number[] = []
  for (let run = 0; run < RUNS; run++) {
    await page.focus(field)
    await page.evaluate(clickSoon, action)
    const end = performance.now() + 1000 + 15 * pause
    // The field ends as it was.
    for (let key = 0; key % 2 || performance.now() < end; key++) {
      await page.keyboard.press(key % 2 ? 'Backspace' : 'a')
      if (pause) await new Promise(resolve => setTimeout(resolve, pause + ((key * 7) % 40)))
    }
    longest.push(await page.evaluate(takeLongestWait))
  }
  return longest.sort((a, b) => a - b)[RUNS / 2]!
}

type Watching = typeof globalThis & { longestWait: number }

function watchKeys(): void {
  let pressed = 0
  const watching = window as unknown as Watching
  watching.longestWait = 0
  // The browser notes when the key arrived, however late the page hears of it.
  window.addEventListener('keydown', event => (pressed = event.timeStamp), { capture: true })
  window.addEventListener('input', () => {
    watching.longestWait = Math.max(watching.longestWait, performance.now() - pressed)
  })
}

function takeLongestWait(): number {
  const watching = window as unknown as Watching
  const { longestWait } = watching
  watching.longestWait = 0
  return longestWait
}

/** While keys are being pressed. */
function clickSoon(action: string): void {
  setTimeout(() => document.querySelector<HTMLElement>(`[data-act="${action}"]`)?.click(), 100)
}
