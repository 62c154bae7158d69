// All that team sharing adds to the window.
import { installEditRights } from './edit-rights.ts'
import { installPhotos } from './photos.ts'
import { installSharingScreen } from './sharing-screen.ts'
import { installTeam } from './team.ts'
import { installUnreachable } from './unreachable.ts'

export function installSharing(): void {
  installTeam()
  installUnreachable()
  installSharingScreen()
  installEditRights()
  installPhotos()
}
