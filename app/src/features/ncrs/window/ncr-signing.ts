// Whoever closes an NCR signs for it, where the project asks for that. An NCR that was closed without stays in sight.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { afterRecordSave, saveOpenRecord } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { view } from '../../../base/kernel/window/screen.ts'
import { needSig, SIG_TYPES, sigsFor } from '../../quality/window/signatures.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { lacksSignature } from './ncrs.ts'

const signClosure = (id: string) =>
  signFlow({
    type: 'ncr',
    id,
    meaning: 'NCR closed — disposition completed and verified',
    isOpen: () => db.ncrs.some(ncr => ncr.id === id && lacksSignature(ncr)),
  })

const isUnsigned = (id: string): boolean => sigsFor('ncr', id).length === 0

function unsignedNcrs(): QcFlag[] {
  if (!needSig('ncrClose') || db.signers.length === 0) return []
  return mine('ncrs')
    .filter(({ id, status }) => status === 'Closed' && isUnsigned(id))
    .map(({ ref }) => ({
      severity: 'info',
      category: 'Signatures',
      view: 'ncr',
      message: `NCR ${ref} is closed without an electronic signature`,
      group: 'ncr-unsigned',
      groupMsg: '{n} closed NCR(s) have no electronic signature',
    }))
}

export function installNcrSigning(): void {
  SIG_TYPES.ncr = { lists: ['ncrs'], label: ({ ref }) => `NCR ${ref}` }
  EXT.flags.push(unsignedNcrs)
  afterRecordSave.extend(next => (list, record, before) => {
    next(list, record, before)
    const wasClosed = list === 'ncrs' && record.status === 'Closed' && before?.status !== 'Closed'
    // Another screen that raises one goes on with its own work.
    if (wasClosed && view === 'ncr' && needSig('ncrClose') && isUnsigned(record.id)) void signClosure(record.id)
  })
  // Nobody had the PIN at hand, or the record has changed since.
  EXT.actions['ncr-sign'] = async ({ dataset }) => {
    if (!(await saveOpenRecord())) return
    const ncr = db.ncrs.find(({ id }) => id === dataset.id)
    if (ncr && lacksSignature(ncr)) await signClosure(ncr.id)
  }
}
