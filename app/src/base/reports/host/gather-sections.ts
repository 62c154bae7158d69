// What goes into the turnover book: the printed pages of each section and the files of its documents, each read when its
// turn comes, and what cannot come in, with the reason that the user reads.
import { open } from 'node:fs/promises'
import { basename, extname } from 'node:path'
import { escaped } from '../../desktop/page-files.ts'
import { renderPdf } from '../../desktop/printing.ts'
import { storedDocument } from '../../kernel/host/documents.ts'
import { answered } from '../../kernel/host/silent-folder.ts'
import {
  type BookPart,
  MOST_DOCUMENTS,
  MOST_PARTS,
  type PartDocument,
  type Skipped,
  type TurnoverBook,
} from '../common/channels.ts'
import { fillPages } from './contents-pages.ts'
import { type BookContent, type Contents, LeftOut, type Section } from './turnover-book.ts'

export function contentOf({ title, parts }: TurnoverBook<Uint8Array>, documents: string): BookContent {
  const [first] = parts
  // Only a first part that asks for contents becomes the front. It is then taken out of the
  // sections below; otherwise it stays an ordinary one.
  const hasFront = first?.hasContents === true
  // The front counts towards the limit as well: with 60 parts allowed, places 0 to 59 are in.
  const sections = parts.map((part, at) => sectionOf(part, at < MOST_PARTS, documents))
  return {
    title: title || 'Turnover package',
    ...(hasFront && {
      front: {
        title: sections[0]!.title,
        print: contents => printFront(Buffer.from(first.html ?? []).toString(), contents),
      },
    }),
    sections: sections.slice(hasFront ? 1 : 0),
  }
}

function sectionOf(
  { title: given, html, landscape, docs = [] }: BookPart<Uint8Array>,
  isInBook: boolean,
  documents: string,
): Section {
  const title = given || 'Section'
  const beyond = async () => {
    throw new LeftOut(`beyond the ${MOST_PARTS} sections that a book holds`)
  }
  if (!isInBook) {
    // The section itself stands first among its documents, so that the list of what is missing
    // names it even if it has none.
    const all = [{ title }, ...docs.map(doc => ({ title: nameOf(doc) }))]
    return { title, docs: all.map(doc => ({ ...doc, read: beyond })) }
  }
  return {
    title,
    ...(html && { print: () => renderPdf(html, landscape) }),
    docs: docs.map((doc, number) => ({
      title: nameOf(doc),
      reports: 'reports' in doc ? doc.reports : undefined,
      async read() {
        // The place in the section decides, so documents refused for other reasons use up the
        // limit too.
        if (number < MOST_DOCUMENTS)
          return 'reports' in doc ? renderPdf(doc.html, false, true) : readFiled(documents, doc.stored)
        throw new LeftOut(`beyond the ${MOST_DOCUMENTS.toLocaleString('en')} documents that a section holds`)
      },
    })),
  }
}

/**
 * A stored "mtr/letter.docx" without a title is called "letter.docx".
 */
const nameOf = (doc: PartDocument<Uint8Array>): string =>
  'reports' in doc ? doc.reports.map(({ title }) => title).join(', ') : doc.title || basename(doc.stored)

async function readFiled(documents: string, stored: string): Promise<Uint8Array> {
  const file = await storedDocument(documents, stored)
  if (!file) throw new LeftOut('file not found in the documents folder')
  const extension = extname(file)
  // The check ignores case, but the reason shows the ending as it is written.
  if (extension.toLowerCase() !== '.pdf') throw new LeftOut(`${extension} file, not a PDF`)
  return readSlowly(file)
}

/**
 * In bytes for one read: a file of 10 MB takes three, of 4, 4 and 2 MB, and each is waited for by
 * itself.
 */
const PART = 4e6

/** A large file on a slow network may take its time, as long as something comes. */
async function readSlowly(file: string): Promise<Uint8Array> {
  const handle = await answered(() => open(file).catch(refuse))
  try {
    const { size } = await answered(() => handle.stat())
    // This memory is not cleared, so only the part that was read may be handed out.
    const content = Buffer.allocUnsafeSlow(size)
    for (let at = 0; at < size; ) {
      const { bytesRead } = await answered(() => handle.read(content, at, Math.min(PART, size - at)).catch(refuse))
      // The file became shorter after its size was asked; without this the loop would never end.
      if (bytesRead === 0) return content.subarray(0, at)
      at += bytesRead
    }
    return content
  } finally {
    // Not waited for, and a failure to close must not replace the content or the error that is on
    // its way.
    void handle.close().catch(() => {})
  }
}

function refuse({ code, message }: NodeJS.ErrnoException): never {
  throw new LeftOut(`the file cannot be read (${code ?? message})`)
}

/** Tells where the sections begin, and what the book lacks. */
function printFront(html: string, { pageOf, skipped }: Contents): Promise<Uint8Array> {
  const row = ({ title, reason }: Skipped) => `<tr><td>${escaped(title)}</td><td>${escaped(reason)}</td></tr>`
  const none = '<tr><td colspan="2">None: every filed document is in this book.</td></tr>'
  // A function gives the rows, because in a plain replacement text a title with "$&" would be
  // expanded.
  const filled = html.replace(/(?<=<tbody data-left-out>)/, () => skipped.map(row).join('') || none)
  // The places in the HTML count from 1 and `pageOf` from 0, so "3" asks for 2. The rows go in
  // first and the numbers after.
  return renderPdf(fillPages(filled, id => pageOf(Number(id) - 1)))
}
