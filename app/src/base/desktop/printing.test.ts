import assert from 'node:assert/strict'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { test } from 'node:test'
import { PDFDocument } from '@cantoo/pdf-lib'
import { renderPdf } from './printing.ts'

const UPRIGHT = [612, 792]
const ACROSS = [792, 612]

async function sheets(pdf: Uint8Array) {
  const pages = (await PDFDocument.load(pdf)).getPages()
  return pages.map(page => [page.getWidth(), page.getHeight()])
}

test('a printed page runs nothing and loads nothing from outside', async () => {
  const asked: (string | undefined)[] = []
  const outside = createServer((request, response) => {
    asked.push(request.url)
    response.end('<p style="break-before: page">')
  })
  await new Promise<void>(resolve => outside.listen(0, '127.0.0.1', resolve))
  const address = `http://127.0.0.1:${(outside.address() as AddressInfo).port}`
  const pdf = await renderPdf(`<!doctype html>
    <title>NDE report</title>
    <meta http-equiv="refresh" content="0; url=${address}/refresh">
    <link rel="stylesheet" href="${address}/sheet.css"><link rel="prefetch" href="${address}/prefetch">
    <style>@import "${address}/import.css"; body { background: url(${address}/background.png) }</style>
    <img src="${address}/picture" onerror="document.write('<p style=break-before:page>')">
    <iframe src="${address}/frame"></iframe><object data="${address}/object"></object>
    <script>document.write('<p style="break-before: page">two pages now')</script>
    <script src="${address}/script.js"></script>`)
  outside.close()
  assert.deepEqual(asked, [])
  assert.deepEqual(await sheets(pdf), [UPRIGHT])
})

test('reports of any length print on letter paper, upright or across', async () => {
  // More than a data address holds.
  const picture = `<!-- ${'x'.repeat(3_000_000)} -->`
  const three = `${picture}<p>One<p style="break-before: page">Two<p style="break-before: page">Three`
  const [normal, across, bare] = await Promise.all([
    renderPdf(three),
    renderPdf(three, true),
    // Labels and travelers: what asks for landscape as well stays upright.
    renderPdf('<p style="height: 10.9in; margin: 0">A whole sheet', true, true),
  ])
  assert.deepEqual(await sheets(normal), [UPRIGHT, UPRIGHT, UPRIGHT])
  assert.deepEqual(await sheets(across), [ACROSS, ACROSS, ACROSS])
  assert.deepEqual(await sheets(bare), [UPRIGHT])
})
