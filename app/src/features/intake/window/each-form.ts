// Reads the forms of all files one after the other, and lets the window answer in between.
import { type FormInFile, formsIn, type KindOfForm } from '../../../papers/readers/forms/forms-in-file.ts'
import { asPages } from '../../../papers/readers/sheets/as-pages.ts'
import type { SortedDocument } from '../common/channels.ts'
import { eachInTurn } from './pauses.ts'

export async function eachForm<Item>(
  documents: readonly SortedDocument[],
  kind: KindOfForm,
  read: (document: SortedDocument, form: FormInFile) => Item,
): Promise<Item[]> {
  const items = await eachInTurn(documents, document =>
    eachInTurn(formsIn(asPages(document).text, kind), form => read(document, form)),
  )
  return items.flat()
}
