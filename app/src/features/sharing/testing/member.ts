// For tests: the host of one member of a team, spoken to as its window does.
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import type { SharingChannels } from '../common/channels.ts'
import { sharingHandlers } from '../host/sharing.ts'

/** Shares the folder `place`, or joins who does. */
export const member = (home: string, place: string): Handlers<SharingChannels> =>
  sharingHandlers({
    folder: home,
    desktop: { chooseFolder: async () => place },
    window: { notify() {} },
    log() {},
    working: (_text: string, work: Promise<unknown>) => work,
  } as unknown as Host)
