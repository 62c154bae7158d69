// Whoever was the team's QC manager on a computer that is no more takes that place back: the PIN of the own signature
// tells who it is. Else nobody could set roles any more.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { toast } from '../../../base/page/toast.ts'
import type { SignerRecord } from '../../quality/common/records.ts'
import { activeSigners, pinHash } from '../../quality/window/signers.ts'
import type { MemberRecord } from '../common/records.ts'
import { proveToBe, TEAM } from './team.ts'

/** People join as "Ann" and sign as "Ann Lee". */
function signerOf({ name }: MemberRecord): SignerRecord | undefined {
  const key = nameKey(name)
  const signers = activeSigners().filter(signer => `${nameKey(signer.name)} `.startsWith(`${key} `))
  return signers.find(signer => nameKey(signer.name) === key) ?? (signers.length === 1 ? signers[0] : undefined)
}

/** QC managers who have a signature. */
export const formerPlaces = (): MemberRecord[] =>
  db.members.filter(member => member.role === 'manager' && member.id !== TEAM?.memberId && signerOf(member))

async function takeFormerPlace(): Promise<void> {
  const places = formerPlaces()
  const asked = await askFields<{ member: string; pin: string }>({
    title: 'Take your place back',
    about: 'You become the QC manager on this computer, and your entry for the former computer is removed.',
    fields: [
      { k: 'member', label: 'You are', type: 'select', options: places.map(({ id, name }) => [id, name] as const) },
      { k: 'pin', label: 'PIN of your signature', type: 'secret' },
    ],
    values: { member: places[0]?.id },
    check: async ({ member, pin }) => ((await isPinOf(member, pin)) ? undefined : { pin: 'Wrong PIN' }),
    saveLabel: 'Take my place',
  })
  const [former, me] = [asked?.member, TEAM?.memberId].map(id => db.members.find(member => member.id === id))
  if (!former || !me) return
  proveToBe(former.id)
  me.role = former.role
  me.joined = former.joined
  db.members = db.members.filter(member => member !== former)
  commit()
  toast('You are the QC manager again')
}

/** Wrong ones are counted, as when signing. */
async function isPinOf(memberId: string, pin: string): Promise<boolean> {
  const signer = formerPlaces()
    .filter(({ id }) => id === memberId)
    .map(signerOf)[0]
  if (!signer || !pin) return false
  if ((await pinHash(pin, signer.salt)) === signer.pinHash) return true
  signer.fails = (signer.fails ?? 0) + 1
  persist(signer)
  return false
}

export function installFormerPlace(): void {
  EXT.actions['team-former-place'] = takeFormerPlace
}
