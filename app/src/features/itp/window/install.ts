// All that inspection and test plans add to the window.
import { mine, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render } from '../../../base/kernel/window/screen.ts'
import { html } from '../../../base/page/html.ts'
import { SIG_SCOPE, SIG_TYPES } from '../../quality/window/signatures.ts'
import { specTag } from '../../specs/common/spec-tag.ts'
import { specButtons } from '../../specs/window/spec-detail.ts'
import { currentSpecs } from '../../specs/window/spec-state.ts'
import { installApplyItp } from './apply-itp.ts'
import { buildItp } from './build-itp.ts'
import { installClientMarkup } from './client-markup.ts'
import { installDragRows } from './drag-rows.ts'
import { installHoldRegister } from './hold-register.ts'
import { installIssueItp } from './issue-itp.ts'
import { installItpDetail, itpDetail } from './itp-detail.ts'
import { itpList } from './itp-list.ts'
import { installItpMail } from './itp-mail.ts'
import { installItpRecords } from './itp-records.ts'
import { itpById, itpTabs, showItp } from './itp-state.ts'
import { installItpTable, itpTable } from './itp-table.ts'
import { installRequests } from './requests-screen.ts'

/**
 * Wires the plans into the window's shared tables: lists, views, actions, flags and signatures.
 * The screens and actions find each other by the string keys set here, so a key such as
 * 'itp-build' or 'itp' has to match the data-act and view names used in the other files.
 */
export function installItp(): void {
  EXT.lists.itps = { ofProject: 'ITP', always: { created: '', rows: [{ id: '', phase: '' }], history: [] } }
  EXT.lists.holds = { ofProject: 'hold point' }
  // One view serves both screens: a chosen plan is drawn in detail, and with none found the list
  // appears.
  EXT.views.itp = {
    draw: () => {
      const itp = itpById()
      return itp ? itpDetail(itp) : itpList()
    },
    label: 'ITP & hold points',
    icon: 'itp',
    section: 'Quality management',
    place: 30,
    back: 'itp-back',
  }
  // Pushed before the installers below add the 'mail' and 'history' tabs, so it stands ahead of
  // them. The order matters, because itpDetail falls back on the first tab when the remembered key
  // matches none.
  itpTabs.push({ key: 'itp', label: ({ rows }) => `ITP (${rows.length})`, draw: itpTable })
  // The id is that of a specification, not of a plan. The button for building from codes only
  // passes an empty one.
  EXT.actions['itp-build'] = ({ dataset }) => buildItp(dataset.id)
  EXT.actions['itp-open'] = ({ dataset }) => {
    showItp(dataset.id ?? '')
    render()
  }
  specButtons.add(
    ({ id }) =>
      html`<button class="button" data-act="itp-build" data-id="${id}" title="Draft an Inspection and Test Plan from this spec">Build ITP</button>`,
  )
  EXT.flags.push(itpFlags)
  installItpTable()
  installDragRows()
  installItpRecords()
  installIssueItp()
  installClientMarkup()
  installApplyItp()
  installHoldRegister()
  installItpMail()
  installItpDetail()
  installRequests()
  // The key 'itp' is the one that sigBadges and sigTable are called with on the detail screen and
  // the printed page.
  SIG_TYPES.itp = { lists: ['itps'], byRevision: true, label: ({ docNo, rev }) => `${docNo} Rev ${rev}` }
  SIG_SCOPE.itp = ['docNo', 'rev', 'title', 'rows']
}

/**
 * Only an approved or a returned plan gives a message of its own; drafts and issued plans give
 * none.
 */
function itpFlags() {
  const itps = mine('itps')
  // Asked once for the whole project: when plan A is applied, an approved plan B raises no message
  // either.
  const applied = itps.some(({ id }) => id === proj().itpId)
  // False while the project has a plan, otherwise the first current specification marked as
  // applied, or undefined if there is none.
  const unused = itps.length === 0 && currentSpecs().find(spec => spec.applied)
  const messages = [
    ...(unused
      ? [{ severity: 'info', message: `No ITP yet — build one from client spec ${specTag(unused)}` } as const]
      : []),
    ...itps.flatMap(({ docNo, rev, status }) => {
      const name = `${docNo} Rev ${rev}`
      if (status === 'approved' && !applied)
        return { severity: 'medium', message: `${name} is approved but not applied to the project` } as const
      if (status === 'returned')
        return {
          severity: 'medium',
          message: `${name} came back with client comments — review, then approve or reissue`,
        } as const
      return []
    }),
  ]
  // Each message gets the same category and view here, so the entries above carry only severity
  // and text.
  return messages.map(flag => ({ ...flag, category: 'ITP', view: 'itp' }))
}
