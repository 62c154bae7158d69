// The client specifications of the project.
import { percentOf } from '../../../base/kernel/common/percent.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { shareBar } from '../../../base/page/share-bar.ts'
import { isVerified } from '../common/new-spec.ts'
import type { SpecRecord } from '../common/records.ts'

/**
 * The functions verified and applied are declared further down; function declarations are hoisted,
 * so the table can name them here. An empty document number shows as a dash, with the file name as
 * its tip.
 */
const COLUMNS: readonly Column<SpecRecord>[] = [
  { label: 'Document', cell: spec => spec.meta.docNo || '—', tip: spec => spec.file },
  { label: 'Title', cell: spec => spec.meta.title, style: 'wide' },
  { label: 'Rev', cell: spec => spec.meta.rev },
  { label: 'File', cell: spec => spec.file },
  { label: 'Uploaded', cell: spec => spec.uploaded },
  { label: 'Quality sections', cell: spec => spec.sections.filter(({ quality }) => quality).length, style: 'number' },
  { label: 'Requirements', cell: spec => spec.reqs.length, style: 'number' },
  { label: 'Verified', cell: verified, style: 'whole' },
  { label: 'Applied to project', cell: applied },
]

function verified({ reqs }: SpecRecord): Html {
  // What counts as verified is decided by isVerified, while the failures are counted separately
  // and are named only when there are some.
  const count = reqs.filter(isVerified).length
  const bad = reqs.filter(({ status }) => status === 'Not compliant').length
  // If percentOf has no share to give, the bar stands at 0.
  return shareBar(
    percentOf(count, reqs.length, 0) ?? 0,
    html`${count} of ${reqs.length}${bad > 0 && html` · <span class="bad-value">${bad} not compliant</span>`}`,
  )
}

/**
 * Superseded comes first: such a revision shows that tag even if it was applied once, since it is
 * not the one to apply now.
 */
function applied({ superseded, applied }: SpecRecord): Html {
  if (superseded) return html`<span class="tag">superseded ${superseded}</span>`
  return applied ? html`<span class="tag good">${applied}</span>` : html`<span class="tag bad">not yet</span>`
}

export function specList(): Html {
  // Current revisions come before superseded ones: a current a against a superseded b gives 0 - 1
  // = -1, so a goes first. Only a tie, 0, lets the second comparison decide, which puts the later
  // upload first by comparing the dates as text.
  const specs = mine('specs').sort(
    (a, b) => Number(Boolean(a.superseded)) - Number(Boolean(b.superseded)) || b.uploaded.localeCompare(a.uploaded),
  )
  // A click on a row runs the action spec-open, and the button of the empty list runs the same
  // upload as the one in the heading. Superseded rows are marked as past but can still be opened.
  return html`${screenHead(
    'Client specifications',
    'Upload a client spec (PDF, Word or text). Its quality sections and every requirement are pulled out with clause and page, key values are compared with this project, and inspectors get a checklist. Everything is read on this computer.',
    html`<button class="button main-action" data-act="spec-upload">Upload spec…</button>`,
  )}
  ${register({
    id: 'specList',
    label: 'Client specifications',
    columns: COLUMNS,
    rows: specs,
    open: 'spec-open',
    mark: ({ superseded }) => (superseded ? 'past' : ''),
    empty: {
      text: 'No client specs yet. Upload the project’s piping, welding or quality specification to set the project up from it.',
      buttons: [['Upload spec…', 'spec-upload']],
    },
  })}`
}
