// How far the project is from its handover: for the client, and on the dashboard.

import { inDays, today } from '../../../base/kernel/common/days.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { tile } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { isOpen } from '../../itp/common/requests.ts'
import { completionFlags } from '../common/completion-findings.ts'
import { installCertificatePage } from './certificate-page.ts'
import { installCertificates } from './certificates.ts'
import { installClientStatus } from './client-status.ts'
import { mcStatusInSteps, mcSystems } from './completion-state.ts'
import { installSystemsScreen } from './systems-screen.ts'

/**
 * The first tile shows a zero when there are requests but none due, and is left out when the
 * project has no requests at all. The second waits for the first signed mechanical completion.
 */
function tiles(): Html {
  const requests = mine('requests')
  const systemsMc = mine('systemsMc')
  const last = inDays(7)
  // Both ends count, so a request for today or for the last day is included, while an open one
  // from before today is not.
  const soon = requests.filter(request => isOpen(request) && request.date >= today() && request.date <= last)
  const [complete, handedOver] = [systemsMc.filter(({ mc }) => mc), systemsMc.filter(({ ho }) => ho)]
  return html`${requests.length > 0 && tile('Inspections next 7 days', soon.length)}
    ${complete.length > 0 && tile('Systems MC / handed over', `${complete.length} / ${handedOver.length} of ${mcSystems().length}`)}`
}

export function installCompletion(): void {
  installSystemsScreen()
  installCertificates()
  installCertificatePage()
  installClientStatus()
  // Hands over the stepwise form rather than `mcStatus`, which would work out each system in one
  // go. The records are read anew whenever the flags are asked for.
  EXT.flags.push(() => completionFlags(mine('systemsMc'), mcStatusInSteps))
  EXT.tiles.push(tiles)
}
