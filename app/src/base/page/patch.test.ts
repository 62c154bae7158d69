/*
 * Bundles the redrawing code for the browser, runs it in a page of the app and draws twice, the
 * second time with the datalist in another parent.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { build } from 'esbuild'
import { openApp } from '../desktop/testing/open-app.ts'

test('suggestions may change their place in a redraw', async () => {
  // As an iife the bundle leaves its exports on the global `redrawing`, where the later `evaluate`
  // finds them; `write: false` keeps the script in memory as `outputFiles[0]`.
  const { outputFiles } = await build({
    stdin: {
      contents: `export { patch } from './patch.ts'; export { html } from './html.ts'`,
      resolveDir: import.meta.dirname,
    },
    bundle: true,
    format: 'iife',
    globalName: 'redrawing',
    write: false,
  })
  await using app = await openApp()
  await app.page.evaluate(outputFiles[0]!.text)
  const left = await app.page.evaluate(async () => {
    const { patch, html } = (globalThis as unknown as { redrawing: { patch: Patch; html: Markup } }).redrawing
    const place = document.body.appendChild(document.createElement('div'))
    patch(
      place,
      html`<div><p id="first"></p></div><div><input list="list"><datalist id="list"><option value="a"></datalist></div>`,
    )
    // Once it was laid out, its moving matters.
    await new Promise(resolve => setTimeout(resolve, 100))
    // The list keeps its id but goes from the second div into the first, right behind the
    // paragraph, while its old parent disappears.
    patch(place, html`<div><p id="first"></p><datalist id="list"><option value="a"></datalist></div>`)
    await new Promise(resolve => setTimeout(resolve, 100))
    // Counts the list only directly after `#first`, so 1 means that it arrived there once.
    return place.querySelectorAll('#first + #list').length
  })
  assert.equal(left, 1)
})

type Patch = typeof import('./patch.ts').patch
type Markup = typeof import('./html.ts').html
