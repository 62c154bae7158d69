// How far the project is from its handover: for the client, and on the dashboard.

import { inDays, today } from '../../../base/kernel/common/days.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { tile } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { isOpen } from '../../itp/common/requests.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { systemsOf } from '../common/systems.ts'
import { installClientStatus } from './client-status.ts'

function tiles(): Html {
  const requests = mine('requests')
  const systemsMc = mine('systemsMc')
  const last = inDays(7)
  const soon = requests.filter(request => isOpen(request) && request.date >= today() && request.date <= last)
  const [complete, handedOver] = [systemsMc.filter(({ mc }) => mc), systemsMc.filter(({ ho }) => ho)]
  const systems = () => systemsOf({ welds: pWelds(), testPacks: mine('testPacks'), systemsMc }).length
  return html`${requests.length > 0 && tile('Inspections next 7 days', soon.length)}
    ${complete.length > 0 && tile('Systems MC / handed over', `${complete.length} / ${handedOver.length} of ${systems()}`)}`
}

export function installCompletion(): void {
  installClientStatus()
  EXT.tiles.push(tiles)
}
