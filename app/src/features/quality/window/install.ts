// All that the quality system adds to the window.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { installActions } from './actions.ts'
import { installAuditScreen } from './audit-screen.ts'
import { installAuditTrail } from './audit-trail.ts'
import { installAudits } from './audits.ts'
import { installClientLog } from './client-log.ts'
import { installCostScreen } from './cost-screen.ts'
import { installQualityDemo } from './demo.ts'
import { installKpiScreen } from './kpi-screen.ts'
import { installManual } from './manual.ts'
import { installPlan } from './plan-screen.ts'
import { installQualityFigures } from './quality-figures.ts'
import { installReviews } from './reviews.ts'
import { installSignatures } from './signatures.ts'
import { installSignedChanges } from './signed-changes.ts'
import { installSigners } from './signers.ts'
import { installSigning } from './signing.ts'
import { installSigningAuthority } from './signing-authority.ts'
import { installStaff } from './staff.ts'
import { installTeamScreen } from './team-screen.ts'

/**
 * Joins the quality system to the window by registering the audit log as a list, filling in
 * missing signature settings and calling the install function of each part. It keeps nothing
 * itself: all goes into EXT or into what the parts extend. A new part has to be called here to
 * appear.
 */
export function installQuality(): void {
  // Merges the audit log into the lists already registered. Assigning a new object to EXT.lists
  // would drop those of the other features.
  Object.assign(EXT.lists, {
    auditLog: { forever: true, always: { at: '', by: '', label: '' }, sometimes: { changes: [[]] } },
  })
  EXT.projects.push(({ settings }) => {
    // Fills in each group of settings only when it is missing as a whole, so choices already saved
    // are kept. A group that exists but lacks one key is not completed.
    settings.sigs ??= { punchClose: false, lockSigned: false }
    settings.signAuth ??= { mode: 'warn', rules: [] }
  })
  installAuditTrail()
  installSigners()
  installSignatures()
  installSigning()
  installSignedChanges()
  installPlan()
  installManual()
  installQualityFigures()
  installReviews()
  // In the order of their sheets in the full QC workbook.
  installKpiScreen()
  installStaff()
  installTeamScreen()
  installSigningAuthority()
  installAudits()
  installActions()
  installClientLog()
  installCostScreen()
  installAuditScreen()
  installQualityDemo()
}
