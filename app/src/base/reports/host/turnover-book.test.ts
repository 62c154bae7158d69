import assert from 'node:assert/strict'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { PDFArray, PDFDict, PDFDocument, PDFHexString, PDFName, type PDFPage, PDFRef, PDFStream } from '@cantoo/pdf-lib'
import { endlessPages } from '../testing/endless-pages.ts'
import { outlineOf } from '../testing/outline.ts'
import { LeftOut, writeBook } from './turnover-book.ts'

async function paper(pages: number, fill?: (document: PDFDocument, pages: PDFPage[]) => void): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  const made = Array.from({ length: pages }, () => document.addPage())
  fill?.(document, made)
  return document.save({ useObjectStreams: false, updateFieldAppearances: false })
}

interface Given {
  title: string
  pdf?: Uint8Array
  docs: { title: string; pdf: Uint8Array }[]
}

async function bookOf(...given: Given[]) {
  const folder = mkdtempSync(join(tmpdir(), 'book-'))
  const file = join(folder, 'book.pdf')
  const sections = given.map(({ title, pdf, docs }) => ({
    title,
    ...(pdf && { print: async () => pdf }),
    docs: docs.map(doc => ({ title: doc.title, read: async () => doc.pdf })),
  }))
  const progress = { say: () => {}, signal: new AbortController().signal }
  try {
    const told = await writeBook(file, { title: 'Übergabe 焊接', sections }, progress)
    const book = await PDFDocument.load(readFileSync(file), { updateMetadata: false })
    return { ...told, book, outline: outlineOf(book) }
  } finally {
    rmSync(folder, { recursive: true })
  }
}

test('sections and their documents are joined in order, each with its bookmark', async () => {
  const { book, outline, pages, sections, skipped } = await bookOf(
    { title: 'Schweißprotokoll', pdf: await paper(2), docs: [] },
    { title: 'Nothing filed', docs: [] },
    {
      title: `证书 ${'\u{1F600}'.repeat(300)}`,
      docs: [
        { title: 'MTR 12/34', pdf: await paper(3) },
        { title: 'No pages', pdf: await noPages() },
        { title: 'MTR Ø 5″', pdf: await paper(1) },
      ],
    },
  )
  assert.deepEqual(skipped, [{ title: 'No pages', reason: 'a PDF without pages' }])
  assert.equal(pages, 6)
  assert.equal(book.getPageCount(), 6)
  assert.equal(sections, 2)
  assert.deepEqual(outline, [
    { title: 'Schweißprotokoll', page: 0, open: false, docs: [] },
    {
      title: `证书 ${'\u{1F600}'.repeat(197)}`,
      page: 2,
      open: false,
      docs: [
        { title: 'MTR 12/34', page: 2, open: false, docs: [] },
        { title: 'MTR Ø 5″', page: 5, open: false, docs: [] },
      ],
    },
  ])
  assert.equal(book.getTitle(), 'Übergabe 焊接')
  assert.equal(book.catalog.get(PDFName.of('PageMode')), PDFName.of('UseOutlines'))
})

async function noPages(): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  return document.save({ addDefaultPage: false, useObjectStreams: false })
}

test('what cannot be read is left out and listed, never joined in part', async () => {
  const whole = await paper(40)
  const locked = (await PDFDocument.load(whole)) as PDFDocument
  locked.encrypt({ userPassword: 'secret', ownerPassword: 'owner' })
  const lockedAgainstChanges = await PDFDocument.load(whole)
  lockedAgainstChanges.encrypt({ userPassword: '', ownerPassword: 'owner' })
  const { pages, outline, skipped } = await bookOf({
    title: 'Certificates',
    pdf: new TextEncoder().encode('no page'),
    docs: [
      { title: 'needs a password', pdf: await locked.save() },
      { title: 'only locked against changes', pdf: await lockedAgainstChanges.save() },
      { title: 'cut off', pdf: whole.slice(0, whole.length * 0.7) },
      { title: 'cut off at its end', pdf: whole.slice(0, whole.length - 1000) },
      { title: 'empty', pdf: new Uint8Array() },
      { title: 'an error page', pdf: new TextEncoder().encode('<html>404 Not found</html>') },
    ],
  })
  assert.equal(pages, 40)
  assert.deepEqual(
    outline[0]?.docs.map(doc => doc.title),
    ['only locked against changes'],
  )
  assert.match(skipped[0]!.reason, /No PDF header found/)
  assert.deepEqual(skipped.slice(1), [
    { title: 'needs a password', reason: 'password-protected PDF' },
    { title: 'cut off', reason: 'could not be read as a PDF' },
    { title: 'cut off at its end', reason: 'could not be read as a PDF' },
    { title: 'empty', reason: 'could not be read as a PDF' },
    { title: 'an error page', reason: 'could not be read as a PDF' },
  ])
})

test('links from each of a thousand pages to the next still lead there', async () => {
  const linked = await paper(1000, (document, pages) => {
    pages.forEach((page, number) => {
      const next = pages[(number + 1) % pages.length]!
      const link = { Type: 'Annot', Subtype: 'Link', Rect: [0, 0, 9, 9], Dest: [next.ref, 'Fit'] }
      page.node.addAnnot(document.context.register(document.context.obj(link)))
    })
  })
  const { book, skipped } = await bookOf({ title: 'Drawings', docs: [{ title: 'All', pdf: linked }] })
  assert.deepEqual(skipped, [])
  const pages = book.getPages()
  assert.equal(pages.length, 1000)
  pages.forEach(({ node }, number) => {
    const [page] = node.Annots()!.lookup(0, PDFDict).lookup(PDFName.of('Dest'), PDFArray).asArray()
    assert.equal(page, pages[(number + 1) % pages.length]!.ref)
  })
})

test('a filled-in form shows its values, and a layer that is switched off stays so', async () => {
  const form = await paper(1, (document, [page]) => {
    const field = document.getForm().createTextField('wps')
    field.setText('WPS-001')
    field.addToPage(page!)
    field.acroField.getWidgets()[0]!.dict.delete(PDFName.of('AP'))
    for (const [name, isTicked] of Object.entries({ Accept: true, Reject: false })) {
      const box = document.getForm().createCheckBox(name)
      box.addToPage(page!)
      if (isTicked) box.check()
      const drawings = box.acroField.getWidgets()[0]!.dict.lookup(PDFName.of('AP'), PDFDict)
      drawings.lookup(PDFName.of('N'), PDFDict).delete(PDFName.of('Off'))
    }
  })
  const drawing = await paper(1, (document, [page]) => {
    const { context, catalog } = document
    const layer = (name: string) => context.register(context.obj({ Type: 'OCG', Name: PDFHexString.fromText(name) }))
    const [shown, hidden] = [layer('Current'), layer('Earlier revision')]
    page!.node.Resources()!.set(PDFName.of('Properties'), context.obj({ L0: shown, L1: hidden }))
    catalog.set(PDFName.of('OCProperties'), context.obj({ OCGs: [shown, hidden], D: { OFF: [hidden] } }))
  })
  const { book } = await bookOf({
    title: 'Papers',
    docs: [
      { title: 'Form', pdf: form },
      { title: 'Drawing', pdf: drawing },
      { title: 'The same again', pdf: drawing },
    ],
  })
  const fields = book.getPage(0).node.Annots()!
  // Of a box without a drawing readers would make a stamp that looks ticked.
  assert.equal(fields.size(), 2)
  const field = fields.lookup(0, PDFDict)
  assert.equal(field.get(PDFName.of('Subtype')), PDFName.of('Stamp'))
  assert.ok(field.lookup(PDFName.of('AP'), PDFDict).get(PDFName.of('N')) instanceof PDFRef)
  assert.deepEqual(
    book.getOptionalContentGroups().map(({ name, visible }) => [name, visible]),
    [
      ['Current', true],
      ['Earlier revision', false],
      ['Current', true],
      ['Earlier revision', false],
    ],
  )
})

test('a paper of some lines with a billion pages is left out at once', async () => {
  const started = performance.now()
  const { pages, skipped } = await bookOf({
    title: 'Papers',
    docs: [
      { title: 'endless', pdf: new TextEncoder().encode(endlessPages()) },
      { title: 'sound', pdf: await paper(1) },
    ],
  })
  assert.deepEqual([pages, skipped], [1, [{ title: 'endless', reason: 'could not be read as a PDF' }]])
  assert.ok(performance.now() - started < 60_000, 'going through its pages takes hours')
})

test('the first pages tell where each section begins, and what the book lacks', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'book-'))
  const file = join(folder, 'book.pdf')
  const read = async () => paper(3)
  const refused = async () => {
    throw new LeftOut('.docx file, not a PDF')
  }
  const told: unknown[] = []
  const progress = { say: () => {}, signal: new AbortController().signal }
  try {
    const { pages, sections } = await writeBook(
      file,
      {
        title: '',
        front: {
          title: 'Cover',
          async print({ pageOf, skipped }) {
            told.push([pageOf(0), pageOf(1), pageOf(2), skipped.length])
            return paper(2)
          },
        },
        sections: [
          { title: 'MTRs', docs: [{ title: 'MTR 1', read }] },
          { title: 'Letters', docs: [{ title: 'Letter', read: refused }] },
          { title: 'Drawings', docs: [{ title: 'ISO-1', read }] },
        ],
      },
      progress,
    )
    // It has two pages, which only its first print tells.
    assert.deepEqual(told, [
      [2, undefined, 5, 1],
      [3, undefined, 6, 1],
    ])
    assert.deepEqual([pages, sections], [8, 3])
    const book = await PDFDocument.load(readFileSync(file))
    assert.deepEqual(
      outlineOf(book).map(({ title, page }) => [title, page]),
      [
        ['Cover', 0],
        ['MTRs', 2],
        ['Drawings', 5],
      ],
    )
    assert.deepEqual([numberOf(book, 0), numberOf(book, 7)], ['Book page 1 of 8', 'Book page 8 of 8'])
  } finally {
    rmSync(folder, { recursive: true })
  }
})

/** What stands at the corner of a page. */
function numberOf(book: PDFDocument, page: number): string | undefined {
  const drawings = book.getPage(page).node.Resources()!.lookup(PDFName.of('XObject'), PDFDict)
  const drawing = drawings.lookup(PDFName.of('BookPage'), PDFStream)
  return /\((.*)\)/.exec(Buffer.from(drawing.getContents()).toString())?.[1]
}

test('a cancelled book leaves the one before as it was', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'book-'))
  const file = join(folder, 'book.pdf')
  writeFileSync(file, 'the book of last week')
  const control = new AbortController()
  const never = () => new Promise<never>(() => {})
  const say = () => void setTimeout(() => control.abort())
  const sections = [{ title: 'MTRs', docs: [{ title: 'on a drive that is gone', read: never }] }]
  await assert.rejects(writeBook(file, { title: '', sections }, { say, signal: control.signal }), {
    name: 'AbortError',
  })
  assert.deepEqual(readdirSync(folder), ['book.pdf'])
  assert.equal(readFileSync(file, 'utf8'), 'the book of last week')
  rmSync(folder, { recursive: true })
})
