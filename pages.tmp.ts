/*
 * Builds the turnover book of the demo project in the app and prints the closing message. The save
 * path is set before the build starts.
 */
import { openApp } from './app/src/base/desktop/testing/open-app.ts'
import { addSigner } from './app/src/features/quality/testing/signer.ts'
const app = await openApp({ size: { width: 1400, height: 1000 } })
await app.act('demo')
await app.saved()
app.dialogs.save = '/tmp/look/demo.pdf'
await app.act('go', { v: 'turnover' })
await app.act('to-build')
for (;;) { await new Promise(r => setTimeout(r, 300)); const s = await app.said(); if (/saved|Could not/.test(s ?? '')) { console.log(s); break } }
await app.close()
process.exit()
