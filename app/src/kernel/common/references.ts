// Numbers of records, such as NCR-014: always one more than the highest so far, so that none is given twice.
// And the revisions of documents.

/** The next reference over the records that count; a gap left by a deleted one is not filled. */
export function nextRef(prefix: string, list: readonly { ref?: string }[]): string {
  const numbers = list.map(({ ref = '' }) => Number(ref.replace(/^\D+/, '')) || 0)
  const highest = numbers.reduce((most, number) => Math.max(most, number), 0)
  return `${prefix}-${String(highest + 1).padStart(3, '0')}`
}

/** The reference itself, or the next of its series when a colleague has taken it meanwhile. */
export function freeRef(ref: string, list: readonly { ref?: string }[]): string {
  if (!list.some(other => other.ref === ref)) return ref
  const prefix = ref.replace(/-?\d+$/, '')
  return nextRef(
    prefix,
    list.filter(other => other.ref?.startsWith(`${prefix}-`)),
  )
}

/** "0" becomes "1", "A" becomes "A1", "A1" becomes "A2". */
export function nextRevision(rev: string): string {
  const [, letters = '', number = '0'] = /^(.*?)(\d+)?$/.exec(rev.trim()) ?? []
  return `${letters}${Number(number) + 1}`
}
