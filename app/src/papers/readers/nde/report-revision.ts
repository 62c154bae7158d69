// Finds the revision of an NDE report among those of its form, its procedure and its drawings.
import { nextInOrder } from '../../../base/kernel/common/revisions.ts'
import { lines } from '../labelled-values.ts'

const HEADING_LINES = 25

/** "Rev. 1", "Revision No: B", "Issue 2". "Rev. by" and "Revision date" hold none. */
const REVISION =
  /\b(?:rev(?:ision)?|issue|version)\b\.? ?(?:(?:no|number)\b\.?|#)? ?[:-]? *(\d{1,2}|[a-z])(?![\w./-]*\w)/gi

/** What a revision behind it belongs to. */
const DOCUMENT =
  /\b(?:(report|rpt)|form|format|doc(?:ument)?|proc(?:edure)?|technique|drawing|dwg|iso(?:metric)?|line|spec\w*|wps|code|standard|itp|plan)\b/gi

const SUPERSEDED = /\b(?:supersed|replac)\w+\b[^:]*$/i

export function reportRevision(text: unknown, reportNo: string): string {
  const heading = lines(text).slice(0, HEADING_LINES)
  let superseded = ''
  for (const [at, line] of heading.entries())
    for (const { 1: revision = '', index } of line.matchAll(REVISION)) {
      // The box above may hold the number, and that beside it.
      const before = `${heading[at - 1] ?? ''}  ${line.slice(0, index)}`.trimEnd().replace(/[\s,/(-]+$/, '')
      const owner = [...before.matchAll(DOCUMENT)].at(-1)
      const isOfReport = !owner || owner[1] !== undefined || (reportNo !== '' && before.endsWith(reportNo))
      if (!isOfReport) continue
      if (!SUPERSEDED.test(line.slice(0, index))) return revision.toUpperCase()
      superseded = revision
    }
  return nextInOrder(superseded)
}
