// Drafts of AI assistants, and how a person takes them over: the form of the real record opens, filled in, and nothing
// is made before it is saved.
import { localTime, today } from '../../../base/kernel/common/days.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT, type ListKey } from '../../../base/kernel/window/registry.ts'
import { whyNotSaved } from '../../../base/kernel/window/rights.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { compose } from '../../mail/window/compose.ts'
import { ownerBy } from '../../mail/window/threads.ts'
import { editNcr } from '../../ncrs/window/ncrs.ts'
import { editClientItem } from '../../quality/window/client-log.ts'
import type { AiDraftRecord } from '../common/records.ts'
import { SCREEN } from './connector-state.ts'

/** Of the open project, oldest first. */
const waiting = (): AiDraftRecord[] => mine('aiDrafts').filter(({ status }) => status === 'pending')

export function draftsSection(): Html {
  const drafts = waiting()
  return html`<div class="section-head"><h2>Drafts waiting for approval ${
    drafts.length > 0 && html`<span class="tag">${drafts.length}</span>`
  }</h2></div>
  ${drafts.length > 0 ? drafts.map(draftCard) : html`<p class="muted between">No drafts waiting.</p>`}`
}

const KINDS: Record<AiDraftRecord['kind'], string> = { ncr: 'NCR', rfi: 'RFI', reply: 'Client reply' }

const draftCard = (draft: AiDraftRecord): Html => html`<section class="card between ai-draft">
    <div class="section-head"><p><span class="tag">${KINDS[draft.kind]}</span> <b>${draft.ref}</b>
        <span class="muted">from ${draft.by} · ${localTime(draft.at)}</span></p>
      <div class="buttons"><button class="button" data-act="ai-discard" data-id="${draft.id}">Discard</button>
        <button class="button main-action" data-act="ai-approve" data-id="${draft.id}">${
          draft.kind === 'reply' ? 'Open as email draft' : 'Review and create'
        }</button></div></div>
    ${contentOf(draft)}</section>`

function contentOf({ kind, payload }: AiDraftRecord): Html {
  if (kind === 'rfi')
    return html`<p><b>${payload.subject}</b>${payload.from && ` · to ${payload.from}`}</p><p class="written">${payload.details}</p>`
  if (kind === 'reply') return html`<p><b>Reply on ${payload.ref}</b></p><p class="written">${payload.body}</p>`
  const { title, weldNo, description, requirement, disposition } = payload
  return html`<p><b>${title}</b>${weldNo && ` · weld ${weldNo}`}</p><p class="written">${description}</p>
    ${requirement && html`<p>Requirement: ${requirement}</p>`}${disposition && html`<p>Proposed: ${disposition}</p>`}`
}

const find = (id = ''): AiDraftRecord | undefined => waiting().find(draft => draft.id === id)

/** A colleague may have decided meanwhile, and that stands. */
function decide(id: string, status: 'approved' | 'discarded', result?: string): void {
  const draft = find(id)
  if (draft) commit(Object.assign(draft, { status, decided: today(), ...(result && { result }) }))
}

/** Where the draft goes when it is approved. */
const LISTS: Record<AiDraftRecord['kind'], ListKey> = { ncr: 'ncrs', rfi: 'client', reply: 'mail' }

async function approve(id: string): Promise<void> {
  const draft = find(id)
  if (!draft) return
  const { kind, payload, by, ref } = draft
  // Otherwise the refused save would undo what was typed into the form.
  const reason = whyNotSaved('aiDrafts') || whyNotSaved(LISTS[kind])
  if (reason) return showFailure(reason)
  if (kind === 'reply') {
    if (!ownerBy(payload.recKey)) return showFailure(`${payload.ref} was deleted. Discard this draft.`)
    decide(id, 'approved', payload.ref)
    return compose(payload.recKey, undefined, payload.body)
  }
  if (kind === 'ncr') {
    go('ncr')
    const ncr = await editNcr(undefined, { ...payload, raisedBy: `${by} (AI draft ${ref})` })
    if (ncr) decide(id, 'approved', ncr.ref)
    return
  }
  go('client')
  const item = await editClientItem(undefined, { type: 'RFI', ...payload })
  if (item) decide(id, 'approved', item.ref)
}

function findings(): QcFlag[] {
  const count = waiting().length
  const message = `${plural(count, 'AI draft')} waiting for approval`
  return count > 0 ? [{ severity: 'info', category: 'AI', view: SCREEN, message }] : []
}

export function installAiDrafts(): void {
  EXT.lists.aiDrafts = { always: { ref: '', by: '', at: '', payload: {} } }
  EXT.flags.push(findings)
  EXT.actions['ai-approve'] = ({ dataset }) => approve(dataset.id ?? '')
  EXT.actions['ai-discard'] = ({ dataset }) => {
    const reason = whyNotSaved('aiDrafts')
    if (reason) showFailure(reason)
    else decide(dataset.id ?? '', 'discarded')
  }
}
