// Changes of the code library, as a file that other computers take over.
import type { Day } from '../../../../base/kernel/common/records.ts'
import { LIBRARY_AS_OF } from './facts.ts'
import { patternOf } from './library.ts'
import type { CodeLibEdits, CodeRecord, Provision } from './records.ts'

const TYPE = 'tolvex-qms-code-library'
/** Files of the app's former name are read as well. */
const TYPES = [TYPE, 'quorvane-code-library']

export const libraryFile = (
  { codes = {}, provisions = {}, added, removed = [] }: CodeLibEdits,
  exported: Day,
  asOf: Day,
) => ({
  type: TYPE,
  exported,
  asOf,
  codes,
  provisions,
  added: { codes: added?.codes ?? [], provisions: added?.provisions ?? [] },
  removed,
})

/** Nothing when the file is no code library. */
export function mergedLibrary(edits: CodeLibEdits, file: unknown): CodeLibEdits | undefined {
  const given = file as (CodeLibEdits & { type?: unknown }) | null
  if (!given || !TYPES.includes(String(given.type))) return undefined
  const known = edits.added ?? {}
  const { codes = [], provisions = [] } = given.added ?? {}
  const isNew = ({ id }: CodeRecord) => !known.codes?.some(code => code.id === id)
  const replaced = new Map(
    [...(known.provisions ?? []), ...provisions].map((provision): [string, Provision] => [provision.id, provision]),
  )
  const asOf = [edits.asOf || LIBRARY_AS_OF, String(given.asOf ?? '')].sort().at(-1)!
  return {
    codes: { ...edits.codes, ...given.codes },
    provisions: { ...edits.provisions, ...given.provisions },
    added: {
      // A pattern from elsewhere could stop every search for codes: it is made from the name again.
      codes: [
        ...(known.codes ?? []),
        ...codes.filter(isNew).map(code => ({ ...code, pattern: patternOf(String(code.name)) })),
      ],
      provisions: Array.from(replaced.values()),
    },
    removed: [...new Set([...(edits.removed ?? []), ...(given.removed ?? [])])],
    ...(asOf !== LIBRARY_AS_OF && { asOf }),
  }
}
