// All that the quality system adds to the window.
import { EXT } from '../../kernel/window/registry.ts'
import { installActions } from './actions.ts'
import { installAuditScreen } from './audit-screen.ts'
import { installAuditTrail } from './audit-trail.ts'
import { installSignatures } from './signatures.ts'
import { installSignedChanges } from './signed-changes.ts'
import { installSigners } from './signers.ts'
import { installSigning } from './signing.ts'

/**
 * Registers the lists and the project defaults first, then lets each part of the quality system
 * install itself.
 */
export function installQuality(): void {
  Object.assign(EXT.lists, { auditLog: {}, staff: {}, client: { ofProject: true } })
  // Fills in only what a project lacks, so choices already made stay. Each project gets objects of
  // its own, and a change in one does not reach another.
  EXT.projects.push(({ settings }) => {
    settings.sigs ??= { punchClose: false, lockSigned: false }
    settings.signAuth ??= { mode: 'warn', rules: [] }
  })
  installAuditTrail()
  installSigners()
  installSignatures()
  installSigning()
  installSignedChanges()
  installActions()
  installAuditScreen()
}
