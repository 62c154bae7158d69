// All that team sharing adds to the window.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { installEditRights } from './edit-rights.ts'
import { installFormerPlace } from './former-place.ts'
import { installJoining } from './joining.ts'
import { installMovedFolder } from './moved-folder.ts'
import { installOverlooked } from './overlooked.ts'
import { installPhotos } from './photos.ts'
import { installReplaced } from './replaced.ts'
import { installSameNumbers } from './same-numbers.ts'
import { installSharingScreen } from './sharing-screen.ts'
import { installTeam, TEAM } from './team.ts'
import { installUnreachable } from './unreachable.ts'

/**
 * The calls fill shared registries such as EXT.actions, EXT.views and EXT.flags. Actions are plain
 * keys there, so of two features that take the same name the later call would win.
 */
export function installSharing(): void {
  EXT.firstSteps.push({
    place: 70,
    title: 'Bring in your team',
    text: 'Share a OneDrive, SharePoint or network folder.',
    screen: 'sharing',
    // TEAM is a live import binding and is read at each call, so the step follows the present team
    // and not the state at installation.
    isDone: () => TEAM !== undefined,
  })
  installTeam()
  installUnreachable()
  installJoining()
  installMovedFolder()
  installFormerPlace()
  installSharingScreen()
  installEditRights()
  installPhotos()
  installSameNumbers()
  installOverlooked()
  installReplaced()
}
