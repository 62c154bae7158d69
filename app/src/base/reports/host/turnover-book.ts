// The book that the client gets at handover: printed sections and the documents filed with them, one after the other in
// one PDF with bookmarks and page numbers, and an exact list of what it lacks. Thousands of scans go through the memory
// one by one, each on a thread of its own that can fail without harm to the book.
import { inBackground, type Limits, TookTooLong } from '../../kernel/host/background.ts'
import { writePieces } from '../../kernel/host/files.ts'
import type { BuiltBook, Skipped } from '../common/channels.ts'
import type { Piece } from './book-piece.ts'
import type { Bookmark, SectionBookmark } from './bookmarks.ts'

export interface BookContent {
  title: string
  /** What stands first and tells the contents, which are known last. */
  front?: { title: string; print: (contents: Contents) => Promise<Uint8Array> }
  sections: Section[]
}

export interface Section {
  title: string
  /** The pages that it begins with. */
  print?: () => Promise<Uint8Array>
  docs: {
    title: string
    read: () => Promise<Uint8Array>
    /** What it holds, by the ids of the elements: each has its own bookmark. */
    reports?: { id: string; title: string }[]
  }[]
}

export interface Contents {
  /** The page on which a section begins, counted from 1; none when it has no pages. */
  pageOf: (section: number) => number | undefined
  skipped: readonly Skipped[]
}

/** Why a document does not come into the book, in the words that the user reads. */
export class LeftOut extends Error {}

interface Progress {
  say: (what: string) => void
  signal: AbortSignal
}

export async function writeBook(
  file: string,
  content: BookContent,
  progress: Progress,
): Promise<Omit<BuiltBook, 'path'>> {
  const book = startBook()
  let failure: unknown
  async function* pieces() {
    try {
      yield* joined(book, content, progress)
    } catch (reason) {
      failure = reason
      throw reason
    }
  }
  // Only what fails while writing is about the file.
  await writePieces(file, pieces()).catch(reason => Promise.reject(failure ?? reason))
  const { pages, marks, refused, failed } = book
  return { pages, sections: marks.length, skipped: [...refused, ...failed] }
}

type Book = ReturnType<typeof startBook>

const startBook = () => ({
  pieces: [] as Omit<Piece, 'bytes' | 'numbers' | 'places'>[],
  marks: [] as SectionBookmark[],
  pages: 0,
  /** Before they were read, and while they were joined. */
  refused: [] as Skipped[],
  failed: [] as Skipped[],
  next: FIRST_FREE,
  places: new Float64Array(10_000),
  length: HEADER.length,
})

/** The catalog and the list of all pages have the first two numbers. */
const FIRST_FREE = 3

/** Bytes above 127 tell every program that it is no text. */
const HEADER = Buffer.from('%PDF-1.7\n%\xe2\xe3\xcf\xd3\n', 'latin1')

const { endOfBook } = inBackground<typeof import('./book-end.ts')>(import.meta.resolve('./book-end.ts'))

async function* joined(book: Book, content: BookContent, progress: Progress): AsyncGenerator<Uint8Array> {
  const { title, front, sections } = content
  const { say, signal } = progress
  const starts = new Map<number, number>()
  const all = sections.reduce((sum, { docs }) => sum + docs.length, 0)
  let done = 0
  const sayNext = () => say(`Turnover book: document ${(++done).toLocaleString('en')} of ${all.toLocaleString('en')}…`)
  yield HEADER
  const prints = fewAhead(sections, ({ print }) => print?.())
  for (const [at, section] of sections.entries()) {
    const { pages: before, pieces } = book
    const first = pieces.length
    const docs: Bookmark[] = []
    yield* printedPages(book, section, prints(at), progress)
    yield* documents(book, section, docs, sayNext, signal)
    if (book.pages === before) continue
    starts.set(at, before)
    book.marks.push({ title: section.title, page: pieces[first]!.pages[0]!.page, docs })
  }
  say('Turnover book: contents and bookmarks…')
  if (front) {
    const piece = await frontPiece(book, front, starts, signal)
    yield add(book, piece)
    book.pieces.unshift(book.pieces.pop()!)
    book.marks.unshift({ title: front.title, page: piece.pages[0]!.page, docs: [] })
  }
  yield await until(signal, endOfBook({ ...book, title }))
}

async function* printedPages(
  book: Book,
  { title }: Section,
  print: Promise<Uint8Array> | undefined,
  { say, signal }: Progress,
): AsyncGenerator<Uint8Array> {
  if (!print) return
  say(`Turnover book: printing “${title}”…`)
  const printed = await until(signal, print)
  try {
    yield add(book, await until(signal, pieceOf(printed, book.next, OWN)))
  } catch (failure) {
    signal.throwIfAborted()
    book.failed.push({ title, reason: (failure as Error).message })
  }
}

/** Notes their bookmarks. */
async function* documents(
  book: Book,
  { docs }: Section,
  marks: Bookmark[],
  sayNext: () => void,
  signal: AbortSignal,
): AsyncGenerator<Uint8Array> {
  const files = fewAhead(docs, ({ read }) => read())
  for (const [at, { title, reports }] of docs.entries()) {
    sayNext()
    const piece = await joinDocument(book, title, until(signal, files(at)!), signal)
    if (!piece) continue
    const first = piece.pages[0]!.page
    if (reports) marks.push(...reports.map(report => ({ title: report.title, page: piece.pageOf[report.id] ?? first })))
    else marks.push({ title, page: first })
    yield add(book, piece)
  }
}

/** Notes a piece, whose bytes come next in the file. */
function add(book: Book, { bytes, numbers, places, ...piece }: Piece): Uint8Array {
  if (piece.next > book.places.length) {
    const longer = new Float64Array(2 * piece.next)
    longer.set(book.places)
    book.places = longer
  }
  for (const [at, number] of numbers.entries()) book.places[number] = book.length + places[at]!
  book.length += bytes.length
  book.next = piece.next
  book.pages += piece.pages.length
  book.pieces.push(piece)
  return bytes
}

/** Notes why it cannot come in. */
async function joinDocument(
  book: Book,
  title: string,
  file: Promise<Uint8Array>,
  signal: AbortSignal,
): Promise<Piece | undefined> {
  let pdf: Uint8Array
  try {
    pdf = await file
  } catch (failure) {
    if (!(failure instanceof LeftOut)) throw failure
    book.refused.push({ title, reason: failure.message })
    return undefined
  }
  try {
    const piece = await until(signal, pieceOf(pdf, book.next, foreign(pdf)))
    if (piece.pages.length > 0) return piece
    book.failed.push({ title, reason: 'a PDF without pages' })
  } catch (failure) {
    signal.throwIfAborted()
    book.failed.push({ title, reason: whyUnreadable(failure as Error) })
  }
  return undefined
}

const whyUnreadable = (failure: Error): string =>
  failure instanceof TookTooLong
    ? 'took too long'
    : /password|crypt/i.test(failure.message)
      ? 'password-protected PDF'
      : 'could not be read as a PDF'

const pieceOf = (pdf: Uint8Array, first: number, limits: Limits): Promise<Piece> =>
  inBackground<typeof import('./book-piece.ts')>(import.meta.resolve('./book-piece.ts'), limits).pieceOf(pdf, first)

/** A small file can be made to unpack to gigabytes, or to pages without end. */
function foreign({ length }: Uint8Array): Limits {
  const size = length / 1e6
  return { seconds: 20 + size / 5, megabytes: 500 + size * 8 }
}

/** What the app has printed itself. */
const OWN: Limits = { seconds: 600, megabytes: 8000 }

/** Its numbers depend on how many pages it has itself, which only its print tells. */
async function frontPiece(
  book: Book,
  { print }: NonNullable<BookContent['front']>,
  starts: ReadonlyMap<number, number>,
  signal: AbortSignal,
): Promise<Piece> {
  const skipped = [...book.refused, ...book.failed]
  for (let own = 1; ; ) {
    const pageOf = (section: number) => (starts.has(section) ? own + starts.get(section)! + 1 : undefined)
    const piece = await until(
      signal,
      print({ pageOf, skipped }).then(pdf => pieceOf(pdf, book.next, OWN)),
    )
    if (piece.pages.length <= own) return piece
    own = piece.pages.length
  }
}

/** So many are read or printed at a time. */
const AHEAD = 4

/** Answers each result in its turn, while the next ones are on their way. */
function fewAhead<Item, Result>(items: readonly Item[], load: (item: Item) => Promise<Result> | undefined) {
  const started: (Promise<Result> | undefined)[] = []
  return (at: number): Promise<Result> | undefined => {
    while (started.length < Math.min(items.length, at + AHEAD)) {
      const result = load(items[started.length]!)
      // Whoever asks for it hears of a failure.
      result?.catch(() => {})
      started.push(result)
    }
    const result = started[at]
    started[at] = undefined
    return result
  }
}

/** Whoever cancels waits for nothing. */
function until<Result>(signal: AbortSignal, work: Promise<Result>): Promise<Result> {
  signal.throwIfAborted()
  return new Promise((resolve, reject) => {
    const abort = () => reject(signal.reason)
    signal.addEventListener('abort', abort, { once: true })
    work.then(resolve, reject).finally(() => signal.removeEventListener('abort', abort))
  })
}
