// The host's part of team sharing.
import { setImmediate as nextTurn } from 'node:timers/promises'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import type { SharingChannels } from '../common/channels.ts'
import { joiningHandlers } from './joining.ts'
import { membershipOf } from './membership.ts'
import { memberName, statsOf } from './team-link.ts'

/**
 * Answers the window's calls. Calls that need the team go through open, which throws without a
 * link, while status and load give null.
 */
export function sharingHandlers(host: Host): Handlers<SharingChannels> {
  const membership = membershipOf(host)
  const { open, status, look } = membership
  return {
    ...joiningHandlers(host, membership),

    'team:status': () => (membership.link() ? status() : null),

    async 'team:load'() {
      const dir = membership.link()?.dir
      if (!dir) return null
      try {
        // Where it hangs, the window would stay empty for minutes.
        await statsOf(dir)
        const data = await open().load()
        return { ...status(), ...open().activity(), data: data as unknown as Database }
      } finally {
        // Runs after a failed load too, so the watch begins either way. Nobody waits for it.
        look()
      }
    },

    'team:save'(changes) {
      // Saving comes first, so that the look finds the changes. True does not mean that the folder
      // has them.
      open().save(changes)
      look()
      return true
    },

    async 'team:news'() {
      const team = open()
      // Fetching the news empties the list of touched records, so each is handed out once. The
      // same team answers both halves, even if another is opened in between.
      const news = { ...status(), ...team.news() }
      // After thousands of changes either takes a while: others are answered in between.
      await nextTurn()
      return { ...news, ...team.activity() }
    },

    'team:compact': () => open().compact(),

    'team:rename': name => membership.rename(memberName(name)),

    'team:reveal'() {
      const link = membership.link()
      if (link) host.desktop.open(link.dir)
    },
  }
}
