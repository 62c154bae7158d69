/*
 * Runs the export handlers against a temporary folder, with real files and a desktop that only
 * notes what it is asked to open or show. Each test makes its own user with `using`, so the folder
 * goes away when the test ends, even a failed one. The turnover book passes through the same
 * packed form that the window sends, and the tests compare the handler's answer with what the
 * saved file really holds.
 */
import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { constants, deflateRawSync } from 'node:zlib'
import { PDFDocument } from '@cantoo/pdf-lib'
import { read } from '@e965/xlsx'
import type { WrittenJson } from '../../desktop/common/bridge.ts'
import type { Host } from '../../kernel/host/host.ts'
import { tellWorking } from '../../kernel/host/working.ts'
import type { TurnoverBook } from '../common/channels.ts'
import { exportHandlers } from './exports.ts'

/** `choice` is where the user saves; none cancels the dialog. */
function exporting(choice?: string) {
  // The documents folder below it is not made here: a test that files something makes it first.
  const folder = mkdtempSync(join(tmpdir(), 'exports-'))
  const opened: string[] = []
  const shown: string[] = []
  const desktop = {
    saveFile: async () => (choice ? join(folder, choice) : null),
    open: (file: string) => void opened.push(file),
    showInFolder: (file: string) => void shown.push(file),
  }
  const { working, longWork } = tellWorking(() => {})
  const handlers = exportHandlers({
    documents: async () => join(folder, 'documents'),
    desktop,
    ...{ working, longWork },
  } as unknown as Host)
  // As the window sends it, whose pages are text.
  function build({ parts, ...book }: TurnoverBook) {
    const pages: Buffer[] = []
    // Each page's text moves out of the plan into a buffer of its own, and its index stays in its
    // place. As `push` answers the new length, the first page leaves 0 in the plan and the second
    // 1.
    const plan = JSON.stringify({ ...book, parts }, (key, value) =>
      key === 'html' ? pages.push(Buffer.from(value)) - 1 : value,
    )
    // The lengths let the receiver find the pages again, so they have to be in the order in which
    // the plan numbers them.
    const first = Buffer.from(JSON.stringify({ plan, lengths: pages.map(({ length }) => length) }))
    return handlers['turnover:build']([first, ...pages] as WrittenJson, first.length)
  }
  return { handlers, build, folder, opened, shown, [Symbol.dispose]: () => rmSync(folder, { recursive: true }) }
}

/**
 * One piece of JSON bytes, with a single sheet of one row.
 */
const sheets = [new TextEncoder().encode(JSON.stringify([{ name: 'Weld Log', rows: [{ Weld: 'W-1' }] }]))]
const about = { suggestedName: 'name', project: '', client: '' }

test('a cancelled dialog ends the export', async () => {
  using user = exporting()
  const suggestedName = 'name'
  assert.equal(await user.handlers['report:pdf']({ suggestedName, html: '<p>' }), null)
  assert.equal(await user.handlers['export:xlsx'](sheets, about), null)
  assert.equal(await user.build({ suggestedName, title: '', parts: [] }), null)
  // No file was written before the question, and nothing is opened or shown after it.
  assert.deepEqual([...readdirSync(user.folder), ...user.opened, ...user.shown], [])
})

test('a report is opened, a workbook is shown in its folder', async () => {
  using user = exporting('saved')
  const file = join(user.folder, 'saved')
  assert.equal(await user.handlers['report:pdf']({ suggestedName: '', html: '<title>KPI</title>' }), file)
  assert.equal((await PDFDocument.load(readFileSync(file))).getTitle(), 'KPI')
  assert.equal(await user.handlers['export:xlsx'](sheets, about), file)
  assert.deepEqual(read(readFileSync(file)).SheetNames, ['Weld Log'])
  // One entry in each list: the PDF was not shown in its folder, nor the workbook opened.
  assert.deepEqual([user.opened, user.shown], [[file], [file]])
})

test('an export that cannot be written says why', async () => {
  using user = exporting('no such folder/saved')
  // The async function turns an error thrown at once into a rejection too, so both ways of failing
  // count.
  await assert.rejects(async () => user.handlers['export:xlsx'](sheets, about), /no such folder.*not there/)
})

test('the turnover book lists every document that it lacks', async () => {
  using user = exporting('book.pdf')
  // The library adds an empty page when it saves a document without any, so each copy of this
  // brings one page to the book.
  const certificate = await (await PDFDocument.create()).save()
  mkdirSync(join(user.folder, 'documents/mtr'), { recursive: true })
  // All four have the same sound content. What is refused is therefore refused for its name or its
  // place, and the ending in capitals must pass.
  for (const name of ['documents/mtr/k1-MTR.PDF', 'documents/mtr/letter.docx', 'documents/mtr/scan', 'outside.pdf'])
    writeFileSync(join(user.folder, name), certificate)
  // An empty title makes the book fall back on the file's own name, as for "letter.docx"; without
  // a title the whole stored path is shown.
  const filed = (stored: string, title = stored) => ({ title, stored })
  const built = await user.build({
    suggestedName: '',
    title: '',
    parts: [
      { title: '', html: '<p>Cover', landscape: true },
      {
        title: 'Certificates',
        docs: [
          filed('mtr/k1-MTR.PDF', ''),
          filed('mtr/letter.docx', ''),
          filed('mtr/scan'),
          filed('../outside.pdf'),
          filed('mtr/gone.pdf'),
          ...Array.from({ length: 1996 }, () => filed('mtr/k1-MTR.PDF')),
        ],
      },
      ...Array.from({ length: 58 }, () => ({ title: 'Empty' })),
      { title: 'One more', docs: [filed('mtr/k1-MTR.PDF', 'MTR')] },
    ],
  })
  const file = join(user.folder, 'book.pdf')
  // The certificates have 5 + 1,996 = 2,001 documents, so the last is one too many. Of the 2,000
  // others four are refused, which leaves 1,996 pages, and the cover makes 1,997. Cover,
  // certificates and 58 empty parts fill the 60 sections, so "One more" is listed itself and then
  // its document. Parts without pages do not count among the 2 sections.
  assert.deepEqual(built, {
    path: file,
    pages: 1997,
    sections: 2,
    skipped: [
      { title: 'letter.docx', reason: '.docx file, not a PDF' },
      { title: 'mtr/scan', reason: ' file, not a PDF' },
      { title: '../outside.pdf', reason: 'file not found in the documents folder' },
      { title: 'mtr/gone.pdf', reason: 'file not found in the documents folder' },
      { title: 'mtr/k1-MTR.PDF', reason: 'beyond the 2,000 documents that a section holds' },
      { title: 'One more', reason: 'beyond the 60 sections that a book holds' },
      { title: 'MTR', reason: 'beyond the 60 sections that a book holds' },
    ],
  })
  const book = await PDFDocument.load(readFileSync(file))
  assert.equal(book.getPageCount(), 1997)
  assert.equal(book.getTitle(), 'Turnover package')
  // 792 points are 11 inches, the long side of a Letter page: the cover comes first and was
  // printed in landscape.
  assert.equal(book.getPage(0).getWidth(), 792)
  assert.deepEqual(user.opened, [file])
})

test('a document that unpacks to gigabytes is left out, and the book has the others', async () => {
  using user = exporting('book.pdf')
  mkdirSync(join(user.folder, 'documents/mtr'), { recursive: true })
  writeFileSync(join(user.folder, 'documents/mtr/sound.pdf'), await (await PDFDocument.create()).save())
  writeFileSync(join(user.folder, 'documents/mtr/bomb.pdf'), bomb())
  // The sound document comes second, so its page proves that the build goes on after the failure.
  const docs = ['bomb', 'sound'].map(title => ({ title, stored: `mtr/${title}.pdf` }))
  const built = await user.build({ suggestedName: '', title: '', parts: [{ title: '', docs }] })
  assert.equal(built?.pages, 1)
  // The default is reached only if nothing was skipped, and fails the test there.
  const [{ title, reason } = assert.fail(), ...others] = built.skipped
  assert.deepEqual([title, others], ['bomb', []])
  // A busy machine runs out of time before it runs out of memory.
  assert.match(reason, /^(could not be read as a PDF|took too long)$/)
})

/** One page, and a list of objects that is 3 GB of blanks in 3 MB. */
function bomb(): Buffer {
  // A full flush ends on a whole byte, leaves the stream open and forgets what came before. That
  // is why copies of this one piece can follow each other and still unpack: 300 times 10 MB make
  // the 3 GB, though only 10 MB are ever packed here.
  const blanks = deflateRawSync(Buffer.alloc(10e6, ' '), { finishFlush: constants.Z_FULL_FLUSH })
  // The two bytes are the header of a zlib stream, which FlateDecode expects before the raw data.
  const packed = Buffer.concat([Buffer.from([0x78, 0x9c]), ...Array.from({ length: 300 }, () => blanks)])
  return Buffer.concat([
    Buffer.from(`%PDF-1.7
1 0 obj <</Type/Catalog/Pages 2 0 R>> endobj
2 0 obj <</Type/Pages/Count 1/Kids[3 0 R]>> endobj
3 0 obj <</Type/Page/Parent 2 0 R/MediaBox[0 0 9 9]>> endobj
4 0 obj <</Type/ObjStm/N 1/First 5/Filter/FlateDecode/Length ${packed.length}>>
stream
`),
    packed,
    Buffer.from(`
endstream endobj
trailer <</Root 1 0 R>>
startxref
0
%%EOF`),
  ])
}
