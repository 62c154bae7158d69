// How long a key would wait, and the host leave its windows without an answer, while something is done to the whole
// weld log at once, in milliseconds.
import { monitorEventLoopDelay } from 'node:perf_hooks'
import type { TestApp } from '../app/src/base/desktop/testing/open-app.ts'
import { drop } from '../app/src/features/intake/testing/papers.ts'

const RUNS = 3

export interface BulkTime {
  what: string
  key: number
  host: number
}

/** The best of several runs. Each leaves the log as it was. */
export async function bulkTimes(app: TestApp, welds: number): Promise<BulkTime[]> {
  const best = new Map<string, BulkTime>()
  for (let run = 0; run < RUNS; run++) {
    for await (const { what, key, host } of bulkWork(app, welds, run)) {
      const before = best.get(what) ?? { key, host }
      best.set(what, { what, key: Math.min(key, before.key), host: Math.min(host, before.host) })
    }
  }
  return [...best.values()]
}

async function* bulkWork(app: TestApp, welds: number, run: number): AsyncGenerator<BulkTime> {
  const { page, act } = app
  const timed = async (what: string, button: string, said: string): Promise<BulkTime> => {
    // The host runs in this process.
    const delays = monitorEventLoopDelay({ resolution: 1 })
    delays.enable()
    const key = await page.evaluate(clickAndWatch, button, said)
    delays.disable()
    return { what, key, host: delays.max / 1e6 }
  }
  const undone = (what: string) => timed(`${what} is taken back`, '#toast [data-act="undo"]', 'Restored')
  // What was ticked when it was deleted comes back ticked.
  const tickAll = () => page.$eval('#pickAll', box => (box as HTMLInputElement).checked || (box as HTMLElement).click())
  await act('go', { v: 'welds' })
  await tickAll()
  await act('sel-edit')
  await page.locator('#bulkForm [name=lineClass]').fill(`L${run}`)
  yield await timed('all welds are edited', '#modal [data-act="bulk-go"]', 'updated')
  yield await undone('the edit of all welds')

  await tickAll()
  await act('del-selected')
  await page.locator('#typedWord').fill('DELETE')
  yield await timed('all welds are deleted', '#typedGo', 'deleted')
  yield await undone('the deletion of all welds')

  const rows = Array.from({ length: welds }, (_, at) => `N${run}-${at};NEW-${Math.floor(at / 12)};D101;H${at % 900}`)
  await drop(app, { 'log.csv': ['Weld no.;ISO No;Welder;Heat No', ...rows].join('\n') })
  await page.waitForSelector(`#review ::-p-text(${welds.toLocaleString('en')} new)`)
  yield await timed('a log of as many new welds is stored', '#modal [data-act="review-save"]', 'added')
  yield await undone('the import')
}

/** Runs in the page: as if keys were pressed all the time, until all is done and saved. */
async function clickAndWatch(button: string, said: string): Promise<number> {
  Object.defineProperty(navigator, 'scheduling', { value: { isInputPending: () => true }, configurable: true })
  const toast = document.getElementById('toast')!
  const state = document.getElementById('saveState')!
  let isSaid = false
  const isDone = () => {
    // The message may be gone before the data are saved.
    isSaid ||= toast.textContent.includes(said)
    return isSaid && /saved/i.test(state.textContent)
  }
  let last = performance.now()
  let end = Number.POSITIVE_INFINITY
  let longest = 0
  document.querySelector<HTMLElement>(button)!.click()
  while (last < end) {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
    if (end === Number.POSITIVE_INFINITY && isDone()) end = now + 1000
    await new Promise(resolve => setTimeout(resolve))
  }
  Reflect.deleteProperty(navigator, 'scheduling')
  return longest
}
