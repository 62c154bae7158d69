// The product itself: its version, and its links into the user's browser and mail program.

import type { Handlers } from '../../desktop/common/bridge.ts'
import { SUPPORT_MAIL } from '../../product.ts'
import type { AppChannels } from '../common/channels.ts'
import type { Host } from './host.ts'

export function productHandlers({
  version,
  desktop,
}: Pick<Host, 'version' | 'desktop'>): Handlers<Pick<AppChannels, 'app:version' | 'open:web'>> {
  return {
    'app:version': () => version,
    'open:web'(address) {
      const link = safeLink(address)
      if (link) desktop.open(link)
    },
  }
}

/** Web pages and the support mail address. Other schemes start programs on the user's computer. */
function safeLink(address: string): string | undefined {
  const url = URL.parse(address)
  if (url?.protocol === 'https:') return url.href
  const mail = `mailto:${SUPPORT_MAIL}`
  return url?.href.toLowerCase() === mail ? mail : undefined
}
