// A picture of a screen with the demo project, to look at what was built:
//   npm run shot -- SCREEN FILE.png [--dark] [--size 1920x1080] [steps]
// Steps run in their order, before the picture is taken:
//   --act ACTION[=VALUE]     as if a button with this data-act (and data-v) had been clicked
//   --click SELECTOR         a click on an element; `text=Save` finds one by its text
//   --type SELECTOR=TEXT     fills a field in
//   --press KEY              such as Escape or Control+k
//   --wait MS
//   npm run shot -- welds drawer.png --click 'tbody tr' --type '#f_dia=4'
import type { KeyInput } from 'puppeteer-core'
import { openApp, type TestApp } from '../app/src/base/desktop/testing/open-app.ts'

const STEPS: Record<string, (app: TestApp, what: string) => Promise<unknown>> = {
  act(app, what) {
    const [action, v] = halves(what)
    return app.act(action, { v })
  },
  click: (app, selector) => app.page.locator(find(selector)).click(),
  type(app, what) {
    const [selector, text] = halves(what)
    return app.page.locator(find(selector)).fill(text)
  },
  press: (app, keys) => app.press(...(keys.split('+') as KeyInput[])),
  wait: (_app, time) => new Promise(resolve => setTimeout(resolve, Number(time))),
}

const [screen, file, ...options] = process.argv.slice(2)
if (!screen || !file?.endsWith('.png')) {
  console.error('npm run shot -- SCREEN FILE.png [--dark] [--size 1920x1080] [--act …] [--click …] [--type …]')
  process.exit(2)
}

const steps: [step: string, what: string][] = []
let dark = false
let [width, height] = [1400, 900]
for (let at = 0; at < options.length; at++) {
  const name = options[at]!.replace(/^--/, '')
  if (name === 'dark') dark = true
  else if (name === 'size') [width = width, height = height] = options[++at]!.split('x').map(Number)
  else if (STEPS[name]) steps.push([name, options[++at] ?? ''])
  else throw new Error(`Unknown option ${options[at]}`)
}

const app = await openApp({ dark, size: { width, height } })
await app.act('demo')
await app.saved()
// The picture is of the screen, not of its loading.
await app.page.evaluate(() => document.querySelector<HTMLElement>('#toast:popover-open')?.hidePopover())
await app.act('go', { v: screen })
for (const [name, what] of steps) await STEPS[name]!(app, what)
await app.page.evaluate(async () => {
  await document.fonts.ready
  await Promise.all(document.getAnimations().map(animation => animation.finished.catch(() => {})))
})
await app.page.screenshot({ path: file as `${string}.png` })
await app.close()
console.log(`${file}: ${screen}, ${width} × ${height}`)

function find(selector: string): string {
  return selector.replace(/^text=(.*)$/, '::-p-text($1)')
}

/** Around the last "=", since selectors have their own. */
function halves(what: string): [string, string] {
  const at = what.lastIndexOf('=')
  return at < 0 ? [what, ''] : [what.slice(0, at), what.slice(at + 1)]
}
