import assert from 'node:assert/strict'
import { test } from 'node:test'
import { PDFArray, PDFDict, PDFDocument, PDFHexString, PDFName, PDFNumber, type PDFPage, PDFRef } from '@cantoo/pdf-lib'
import { buildBook, type Section } from './turnover-book.ts'

async function paper(pages: number, fill?: (document: PDFDocument, pages: PDFPage[]) => void): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  const made = Array.from({ length: pages }, () => document.addPage())
  fill?.(document, made)
  return document.save({ useObjectStreams: false, updateFieldAppearances: false })
}

async function bookOf(...sections: Section[]) {
  const { bytes, ...told } = await buildBook(sections, { title: 'Übergabe 焊接' })
  const book = await PDFDocument.load(bytes, { updateMetadata: false })
  return { ...told, book, outline: outlineOf(book) }
}

/** As a reader lists it: title, page counted from 0, and what stands below. */
function outlineOf(book: PDFDocument) {
  const pages = book.getPages().map(page => page.ref)
  type Entry = { title: string; page: number; open: boolean; docs: Entry[] }
  function level(parent: PDFDict): Entry[] {
    const entries: Entry[] = []
    for (let item = parent.lookupMaybe(PDFName.of('First'), PDFDict); item; ) {
      const count = item.lookupMaybe(PDFName.of('Count'), PDFNumber)?.asNumber() ?? 0
      const docs = level(item)
      assert.equal(Math.abs(count), docs.length)
      const [page, fit] = item.lookup(PDFName.of('Dest'), PDFArray).asArray()
      assert.equal(fit, PDFName.of('Fit'))
      const title = item.lookup(PDFName.of('Title'), PDFHexString).decodeText()
      entries.push({ title, page: pages.indexOf(page as PDFRef), open: count > 0, docs })
      item = item.lookupMaybe(PDFName.of('Next'), PDFDict)
    }
    return entries
  }
  const root = book.catalog.lookupMaybe(PDFName.of('Outlines'), PDFDict)
  return root ? level(root) : []
}

test('sections and their documents are joined in order, each with its bookmark', async () => {
  const { book, outline, pages, marks, skipped } = await bookOf(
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
  assert.equal(marks.length, 2)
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
  const field = book.getPage(0).node.Annots()!.lookup(0, PDFDict)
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
