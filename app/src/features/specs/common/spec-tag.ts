// How a specification is named: by its number and revision, or by its file.
import type { SpecMeta } from './records.ts'

interface NamedSpec {
  file: string
  meta: Pick<SpecMeta, 'docNo' | 'rev'>
}

export const specKey = ({ meta, file }: NamedSpec): string => meta.docNo || file

/** "ABC-PIP-SP-001 Rev 2" */
export const specTag = (spec: NamedSpec): string =>
  spec.meta.rev ? `${specKey(spec)} Rev ${spec.meta.rev}` : specKey(spec)
