// What is done with each kind of document: features say here how they review or file theirs. Dropped files come to
// the same place as chosen ones, all of one kind together.
//
//   takeDocuments('ncr', { name: 'NCR', title: 'Upload NCRs', take: reviewNcrs })
//   html`<button data-act="ncr-upload">Upload NCRs</button>`        asks for such files
import { proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { registry } from '../../../base/page/registry.ts'
import type { SortedDocument } from '../common/channels.ts'
import { backIn, inTurn } from './in-turn.ts'
import { readFiles } from './read-files.ts'

interface KindOfDocument {
  /** One of them: "NDE report". */
  name: string
  /** Of the dialog that asks for files: "Upload NDE reports". */
  title: string
  /** What that dialog offers; without it PDF, Word and text. */
  extensions?: string[]
  /** Shows them for review, or files them; ends when the user is done with that. */
  take(documents: SortedDocument[]): Promise<unknown> | unknown
  /** Opened first for dropped files: where they are kept, or brought in. */
  screen?: string
  /** Asks the user nothing, and may run while a dialog is open. */
  isFiled?: true
  /** Brings the welders or procedures that a weld log of the same folder names in its own way: reviewed before it. */
  isNamedByWelds?: true
  /** Brings the welds that other papers of the same folder are about, so it is reviewed before them. */
  hasWelds?: true
  /** Tells a document that the sorting by text and headings does not know. */
  isOne?(document: SortedDocument): boolean
}

/** By the kind that a document is sorted into. */
export const documentKinds = registry<KindOfDocument>('kind of document')

const PAPERS = ['pdf', 'docx', 'txt']
export const PAPERS_AND_SHEETS = ['pdf', 'xlsx', 'xls', 'xlsm', 'csv', 'docx', 'txt']

export function takeDocuments(kind: string, given: KindOfDocument): void {
  documentKinds[kind] = given
  EXT.actions[`${kind}-upload`] = async () => {
    const { title, extensions = PAPERS, take } = given
    const kept = await askHost('documents:pick', { kind, title, extensions })
    if (!kept) return
    const { id } = proj()
    const documents = await readFiles(kept)
    await inTurn(async () => {
      await backIn(id)
      await take(documents)
    })
  }
}
