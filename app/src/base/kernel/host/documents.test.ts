/*
 * Tests which stored documents and links reach the user's programs. The desktop here opens
 * nothing: it notes "open …" or "show …" in `done`, and the tests compare that list, where an
 * empty one means that nothing was let through. Each `user()` gets a new folder with a documents
 * folder inside, and the handlers for documents and for the product work on the same host.
 */
import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import type { Desktop } from '../../desktop/desktop.ts'
import { documentHandlers, storedDocument } from './documents.ts'
import type { Host } from './host.ts'
import { productHandlers } from './product.ts'

function user(stored: string[] = []) {
  const folder = mkdtempSync(join(tmpdir(), 'documents-'))
  const documents = join(folder, 'documents')
  mkdirSync(join(documents, 'mail'), { recursive: true })
  // It lies just outside the documents folder, so that paths leading to it are refused for where
  // they lead and not because nothing is there.
  writeFileSync(join(folder, 'qc-data.json'), '{}')
  for (const name of stored) writeFileSync(join(documents, name), '')
  const done: string[] = []
  // Leaves the path below the documents folder, with forward slashes on Windows too.
  const inside = (file: string) => file.replace(documents, '').replaceAll('\\', '/')
  const desktop = {
    open: target => void done.push(`open ${inside(target)}`),
    showInFolder: file => void done.push(`show ${inside(file)}`),
  } as Desktop
  const working: Host['working'] = (_what, work) => work
  const host = { documents: async () => documents, desktop, working, version: '1.2.3' } as Host
  return { documents, done, ...documentHandlers(host), ...productHandlers(host) }
}

test('stored documents open, what could run something is only shown', async () => {
  const harmless = ['mail/a.pdf', 'report.final.docx', 'SCAN.TIF']
  // Only the last ending counts: "mail/invoice.pdf.exe" gives ".exe", "a.pdf." gives "." and "no
  // ending" gives nothing. What is not on the list of harmless endings is shown in its folder, and
  // the answer is still true.
  const programs = [
    'mail/invoice.pdf.exe',
    'x.xll',
    'y.msix',
    'disk.iso',
    'z.exe. ',
    'a.pdf.',
    'm.jnlp',
    'macro.xlsm',
    'old.doc',
    'no ending',
  ]
  const { 'doc:open': open, 'doc:reveal': reveal, done } = user([...harmless, ...programs])
  for (const name of [...harmless, ...programs]) assert.equal(await open(name), true, name)
  assert.deepEqual(done, [...harmless.map(name => `open /${name}`), ...programs.map(name => `show /${name}`)])
  assert.equal(await reveal('mail/a.pdf'), true)
  assert.equal(done.at(-1), 'show /mail/a.pdf')
})

test('nothing outside the documents folder opens, nor what is no longer there', async () => {
  const { 'doc:open': open, 'doc:reveal': reveal, documents, done } = user(['a.pdf'])
  // The empty path and "." are the documents folder itself, and an absolute path replaces it when
  // resolved. "gone.pdf" lies inside but does not exist, and null is taken as the name "null",
  // which is not there either.
  const refused = ['', '.', '..', '../qc-data.json', 'mail/../../qc-data.json', '/etc/hostname', documents, 'gone.pdf']
  for (const path of [...refused, null as never]) {
    assert.equal(await open(path), false, path)
    assert.equal(await reveal(path), false, path)
  }
  assert.deepEqual(done, [])
})

const skip = process.platform === 'win32' && 'Windows lets only administrators make links'

test('no link is followed out of the documents folder, or to what never ends', { skip }, async () => {
  const { documents } = user(['a.pdf'])
  const links = { 'out.pdf': '../qc-data.json', folder: '..', 'device.txt': '/dev/zero' }
  for (const [name, target] of Object.entries(links)) symlinkSync(target, join(documents, name))
  // Every step of a path is examined without following links, so "folder/qc-data.json" already
  // fails at `folder`. "mail" is a real folder, but the last step must be a plain file.
  const all = [...Object.keys(links), 'folder/qc-data.json', 'mail', 'a.pdf']
  const found = await Promise.all(all.map(name => storedDocument(documents, name)))
  assert.deepEqual(found.filter(Boolean), [join(documents, 'a.pdf')])
})

test('web pages and the support mail address open, nothing else does', () => {
  const { 'open:web': open, done } = user()
  // Both are expected back in lower case, so the desktop gets a normalised address and not the
  // text as it was given.
  for (const link of ['HTTPS://Example.com/a?b=1', 'mailto:SUPPORT@tolvex.example']) open(link)
  const refused = [
    'http://example.com',
    'file:///etc/passwd',
    'javascript:alert(1)',
    'mailto:x@example.com',
    'https://',
  ]
  // A refused link must leave no entry in `done`, and the call must not throw, even for null.
  for (const link of [...refused, 'ms-msdt:/id', 'example.com', '', null as never]) open(link)
  assert.deepEqual(done, ['open https://example.com/a?b=1', 'open mailto:support@tolvex.example'])
})
