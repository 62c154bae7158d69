// Reads dropped files and sorts them by what they are. What was found is reviewed group after group, and a drop that
// comes meanwhile waits behind.
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { leftUndone } from '../../../base/kernel/window/saving.ts'
import { go } from '../../../base/kernel/window/screen.ts'
import { unsavedIn } from '../../../base/page/patch.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { SortedDocument } from '../common/channels.ts'
import { backIn, inTurn } from './in-turn.ts'
import { documentKinds } from './kinds.ts'
import { readFiles } from './read-files.ts'

/**
 * Only the ending of the name counts here, in either case, so "Scan.PDF" passes and "scan.pdf.zip"
 * does not.
 */
const READABLE = /\.(?:pdf|docx|txt|xlsx|xls|xlsm|csv)$/i
/**
 * The limit is 62,914,560 bytes. A file of just that size is still read. The message in
 * tellFailures writes the limit out as 60 MB and has to change with it.
 */
const MOST_BYTES = 60 * 2 ** 20

type Group = [kind: string, documents: SortedDocument[]]

/** Dropped files that are being read, or whose review has not ended. */
let waiting = 0
let whenTaken: (() => void)[] = []

/** Until no dropped file is being read or reviewed. */
export const untilTaken = (): Promise<void> =>
  waiting === 0 ? Promise.resolve() : new Promise(resolve => whenTaken.push(resolve))

/**
 * Each document is counted off once, either as unknown right after reading or at the end of its
 * group. With three files, one of them unknown, the count goes from 3 to 2 and then to 0 when the
 * group of two is done. The sum works out only if readFiles gives one document for each file.
 */
function taken(count: number): void {
  waiting -= count
  if (waiting > 0) return
  for (const resolve of whenTaken) resolve()
  whenTaken = []
}

export async function takeDropped(files: readonly File[]): Promise<void> {
  const readable = files.filter(({ name, size }) => READABLE.test(name) && size > 0 && size <= MOST_BYTES)
  if (readable.length > 0) toast(`Reading ${plural(readable.length, 'file')}…`)
  // Raised before the first await, so that untilTaken waits during the reading too.
  waiting += readable.length
  // The project is noted before the reading, since the user may open another one before a group's
  // turn comes.
  const { id } = proj()
  const documents = await readFiles(readable)
  const groups = Map.groupBy(documents, kindOf)
  // Documents of no known kind have the key '' and get no review, so they are counted off here.
  // Their group is then deleted, as documentKinds has no entry for it.
  taken(groups.get('')?.length ?? 0)
  groups.delete('')
  tellFailures(files, documents)
  if (groups.size > 0) toast(`Found ${[...groups].map(counted).join(', ')}`)
  // What asks nothing need not wait for open dialogs, but may open one with a question.
  for (const group of groups) if (documentKinds[group[0]]!.isFiled) await takeGroup(group, id)
  const reviewed = [...groups].filter(([kind]) => !documentKinds[kind]!.isFiled)
  // Lower places are reviewed first. Kinds of the same place keep the order in which they were
  // found, because the sort is stable.
  const place = ([kind]: Group) => {
    const { isNamedByWelds, hasWelds } = documentKinds[kind]!
    return isNamedByWelds ? 0 : hasWelds ? 1 : 2
  }
  // Not awaited, so takeDropped ends while the reviews still wait for their turn.
  for (const group of reviewed.sort((a, b) => place(a) - place(b))) void inTurn(() => takeGroup(group, id))
}

/**
 * The test that a kind brings along, isOne, goes before the kind the document was sorted as. The
 * empty string stands for unknown, and both the grouping and tellFailures rely on it.
 */
function kindOf(document: SortedDocument): string {
  const own = Object.entries(documentKinds).find(([, { isOne }]) => isOne?.(document))
  return own?.[0] ?? (document.kind in documentKinds ? document.kind : '')
}

const counted = ([kind, { length }]: Group): string => plural(length, documentKinds[kind]!.name)

/**
 * Gets all dropped files, not just the readable ones, since those that were filtered out are to be
 * named as well.
 */
function tellFailures(files: readonly File[], documents: readonly SortedDocument[]): void {
  const failed = [
    ...files.filter(({ name, size }) => size === 0 && READABLE.test(name)).map(({ name }) => `${name} (it is empty)`),
    ...files.filter(({ size }) => size > MOST_BYTES).map(({ name }) => `${name} (it is larger than 60 MB)`),
    ...documents.filter(({ error }) => error).map(({ file, error }) => `${file} (${error})`),
  ]
  if (failed.length > 0) showFailure(`Couldn't read ${inShort(failed)}`)
  const unknown = [
    ...files.filter(({ name }) => !READABLE.test(name)).map(({ name }) => name),
    ...documents.filter(document => !document.error && !kindOf(document)).map(({ file }) => file),
  ]
  const [is, it] = unknown.length > 1 ? ['are', 'them'] : ['is', 'it']
  // The accepted types are listed only if some name has another ending. For a PDF that was read
  // but not recognized, the hint would be of no help.
  const forms = unknown.every(name => READABLE.test(name)) ? '' : ' They take PDF, Word (docx), Excel and text files.'
  if (unknown.length > 0)
    showFailure(`Couldn't tell what ${inShort(unknown)} ${is} — use the upload buttons for ${it}.${forms}`)
}

async function takeGroup(group: Group, project: string): Promise<void> {
  const [kind, documents] = group
  const { screen, take } = documentKinds[kind]!
  try {
    await backIn(project)
    // The screen stays as it is while the page holds unsaved input, but the group is taken in all
    // the same.
    if (screen && unsavedIn(document.body).length === 0) go(screen)
    await take(documents)
  } catch (failure) {
    showFailure(`${counted(group)} could not be taken in: ${(failure as Error).message}`)
  }
  // Stands after the catch, so a group that failed is counted off too. Otherwise untilTaken would
  // not resolve any more.
  taken(documents.length)
}

export function installTakeFiles(): void {
  leftUndone.extend(next => () => [
    ...next(),
    ...(waiting > 0 ? [`${plural(waiting, 'dropped file is', 'dropped files are')} not reviewed yet.`] : []),
  ])
}
