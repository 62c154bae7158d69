// What is done with each kind of document: the table in which features say how they review or file theirs.
//
//   documentKinds.ncr = { name: 'NCR', title: 'Upload NCRs', take: reviewNcrs }
//   uploadButton('ncr', 'Upload NCRs')          a button that asks for such files
//
// Dropped files come to the same `take` as chosen ones, all of one kind together.
import type { Html } from '../../page/html.ts'
import { html } from '../../page/html.ts'
import { registry } from '../../page/registry.ts'
import type { SortedDocument } from '../common/channels.ts'

export interface KindOfDocument {
  /** One of them: "NDE report". */
  name: string
  /** Of the dialog that asks for files: "Upload NDE reports". */
  title: string
  /** Without it: PDF, Word and text. */
  extensions?: string[]
  /** Shows them for review, or files them; ends when the user is done with that. */
  take(documents: SortedDocument[]): Promise<unknown> | unknown
  /** Asks the user nothing, and may run while a dialog is open. */
  isFiled?: true
  /** Tells a document that the sorting by text and headings does not know. */
  isOne?(document: SortedDocument): boolean
}

/** By the kind that a document is sorted into. */
export const documentKinds = registry<KindOfDocument>('kind of document')

export const uploadButton = (kind: string, label: string): Html =>
  html`<button class="button" data-act="upload" data-v="${kind}">${label}</button>`
