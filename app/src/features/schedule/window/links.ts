// Links to documents that are kept elsewhere.
import { today } from '../../../base/kernel/common/days.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { editRecord } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { type DocumentLink, LINK_KINDS } from '../common/records.ts'

const COLUMNS: readonly Column<DocumentLink>[] = [
  {
    ...{ label: 'Title', style: 'wide' },
    // The scheme is left out, in whatever case it was typed, and the rest is cut after 70
    // characters, so that a long address doesn't swamp the title.
    cell: ({ title, url }) =>
      html`<b>${title}</b> <small class="muted">${url.replace(/^https:\/\//i, '').slice(0, 70)}</small>`,
    // The full address, as the cell may show just its beginning.
    tip: ({ url }) => url,
  },
  { label: 'Where', cell: ({ kind }) => kind, style: 'whole' },
  { label: 'Related to', cell: ({ ref }) => ref },
  { label: 'Added', cell: ({ added }) => added },
  {
    ...{ label: 'Open', unseen: true, stays: true },
    // Carries the id, not the address: the action looks the address up, so it opens what the
    // record holds at that moment.
    cell: ({ id }) => html`<button class="button small" data-act="link-open" data-id="${id}">Open ↗</button>`,
  },
]

export const linksTab = (): Html =>
  register({
    id: 'documentLinks',
    label: 'Document links',
    columns: COLUMNS,
    rows: mine('links'),
    open: 'link-edit',
    empty: {
      text: "No links yet. Link the drawings folder, the client's document control site, procedures on SharePoint — anything kept outside Tolvex.",
      buttons: [['Add link', 'link-new']],
    },
  })

const linkOf = (id = ''): DocumentLink | undefined => mine('links').find(link => link.id === id)

/**
 * Serves new and existing links alike. Without an id no link is found, so the title falls back to
 * that of a new one.
 */
const editLink = (id?: string) =>
  editRecord({
    list: 'links',
    id,
    title: linkOf(id)?.title ?? 'Add document link',
    fields: [
      { k: 'title', label: 'Title', full: true },
      { k: 'url', label: 'Web address (https://…)', full: true },
      { k: 'kind', label: 'Where', type: 'select', options: LINK_KINDS },
      { k: 'ref', label: 'Related to (drawing, test pack, system…)' },
    ],
    preset: { kind: 'SharePoint', added: today() },
    deleted: 'Link deleted',
    // The values of the form are laid over the earlier record, so a field that the form doesn't
    // hand over counts with its old value. One problem is told at a time, a missing title before a
    // bad address, with the same words for both. A url of undefined means that nothing is wrong.
    check(values, before) {
      const { title, url } = { ...before, ...values }
      const problem = 'Give a title and a full https:// address'
      return title ? { url: isWebAddress(url) ? undefined : problem } : { title: problem }
    },
  })

/**
 * Both tests are needed. The pattern demands https, in any case, and refuses white space, which
 * URL.canParse alone would accept within a path. URL.canParse in turn refuses what the pattern
 * lets through, such as a host with an unclosed bracket.
 */
const isWebAddress = (url = ''): boolean => /^https:\/\/\S+$/i.test(url) && URL.canParse(url)

export function installLinks(): void {
  EXT.lists.links = { ofProject: 'document link', always: { title: '', url: '' } }
  EXT.actions['link-new'] = () => editLink()
  EXT.actions['link-edit'] = ({ dataset }) => editLink(dataset.id)
  // A link that no longer exists gives an empty address, and the host has to answer for that.
  EXT.actions['link-open'] = ({ dataset }) => askHost('open:web', linkOf(dataset.id)?.url ?? '')
}
