// The way of a test pack: walked down, released for its test, tested and accepted; or repaired and tested again.
// What still stands open can be waived, with a reason that somebody signs.
import { today } from '../../../base/kernel/common/days.ts'
import { inShort } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { needSig, SIG_SCOPE, SIG_TYPES } from '../../quality/window/signatures.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { weldName } from '../../welding/common/named-weld.ts'
import { NOT_RELEASED, type PackWaiver, TEST_RESULT, type TestPackRecord } from '../common/records.ts'
import { changedSinceTest, testShortfalls } from '../common/test-result.ts'
import { packById, packReq, readiness } from './packs.ts'

/** Writes a step as it is signed; the pack may be another object by then. */
const write = (id: string, values: Partial<TestPackRecord>): void => {
  // The pack is looked up by id at the moment of writing. If it is gone, the values land in a
  // throwaway object and nothing fails.
  Object.assign(packById(id) ?? {}, values)
}

function walkDown({ id }: TestPackRecord) {
  return signFlow({
    type: 'pack',
    id,
    meaning: 'Line walkdown completed — system built to the drawings, supports and blinds in place',
    noteLabel: 'Walkdown notes',
    // Closes the step once a walkdown signature is there, so a second person can't sign over the
    // first.
    isOpen: () => !packById(id)?.walkdownSig,
    onSigned: signature => write(id, { walkdownSig: signature.id, walkdownDate: today(), walkdownBy: signature.name }),
  })
}

/** Says what has to be cleared or waived before the pack can be released. */
function isHeldUp(pack: TestPackRecord | undefined): boolean {
  // A check counts as open when it fails and nobody has waived it. For a pack that no longer
  // exists the list is empty and nothing is said.
  const found = pack ? readiness(pack).checks.filter(({ ok, waived }) => !ok && !waived) : []
  if (found.length > 0) toast(`Clear or waive first: ${found.map(({ label }) => label).join('; ')}`)
  return found.length > 0
}

/**
 * Readiness is tested twice: here before the form opens, and again through isOpen while it is
 * being signed. The first spares the user a PIN that would be wasted.
 */
async function release(pack: TestPackRecord): Promise<void> {
  const { id, number } = pack
  if (isHeldUp(pack)) return
  // Shared by both ways of releasing. Without a required signature the mark is the word manual and
  // the name stays blank, and the report then leaves out who released it.
  const finish = (releasedSig: string, releasedBy: string) =>
    write(id, { status: 'Released', releasedSig, releasedDate: today(), releasedBy })
  if (!needSig('packRelease')) {
    finish('manual', '')
    return commit(pack)
  }
  const signature = await signFlow({
    type: 'pack',
    id,
    meaning: `Test pack ${number} released for pressure test`,
    // A colleague may find something while the PIN is being typed.
    isOpen: () => isOpenFor(id, now => !now.releasedSig && readiness(now).ready),
    onSigned: signature => finish(signature.id, signature.name),
  })
  // No signature means that the user gave up or that the pack stopped being ready. Asking the
  // current record tells them apart: after a plain cancel nothing is open, so no message appears.
  if (!signature) isHeldUp(packById(id))
}

/**
 * Looks the pack up again on each call, so the condition sees the present record and not the one
 * the step began with. A deleted pack is never open.
 */
const isOpenFor = (id: string, isOpen: (pack: TestPackRecord) => boolean): boolean => {
  const pack = packById(id)
  return pack !== undefined && isOpen(pack)
}

/**
 * Shortfalls don't forbid accepting, but whoever does so has to confirm them first. A result other
 * than Pass, or a pack already accepted, ends the step.
 */
async function accept({ id, number }: TestPackRecord): Promise<void> {
  const asked = packById(id)!
  // Nothing speaks of its gauges any more once it is accepted.
  const { checks, welds } = readiness(asked)
  // Of the readiness checks, the gauges alone are raised again here; the others were a matter for
  // the release. A waived gauge check isn't asked about.
  const gauges = checks.filter(({ key, ok, waived }) => key === 'gauges' && !ok && !waived)
  const changed = changedSinceTest(asked, welds)
  // One sentence for each shortfall. For 180 psig held 5 minutes against 225 psig and 10 minutes,
  // the list has two entries, each shown as its own line of the question.
  const short = [
    ...testShortfalls(asked, packReq(asked)),
    ...gauges.map(({ detail }) => `${detail}.`),
    ...(changed.length > 0 ? [`Welded or repaired after the test: ${inShort(changed.map(weldName))}.`] : []),
  ]
  if (short.length > 0 && !(await askConfirm(`${short.join('\n')}\nAccept anyway?`))) return
  const finish = (acceptedSig: string) => write(id, { status: 'Accepted', acceptedSig, acceptedDate: today() })
  const isOpen = () => isOpenFor(id, ({ result, status }) => result === 'Pass' && status !== 'Accepted')
  // Tested after the question, because the record may have changed while it stood open.
  if (!isOpen()) return
  if (!needSig('packAccept')) {
    finish('manual')
    return commit(packById(id)!)
  }
  // The scope packTest takes in the test results too. Changing a pressure afterwards therefore
  // affects this signature, but not those of the walkdown or the release.
  await signFlow({
    type: 'pack',
    id,
    scope: 'packTest',
    meaning: `Pressure test of ${number} accepted`,
    isOpen,
    onSigned: signature => finish(signature.id),
  })
}

/** The earlier test stays on record; the pack begins again where it is checked and released. */
function testAgain(pack: TestPackRecord): void {
  // Copied before anything is cleared, since the same fields are blanked below. The gauges are
  // added by hand because they are kept with the old test but not blanked for the next one.
  const earlier = Object.fromEntries([...TEST_RESULT, 'gauges' as const].map(field => [field, pack[field]]))
  const cleared = Object.fromEntries(TEST_RESULT.map(field => [field, '']))
  const earlierTests = [...(pack.earlierTests ?? []), earlier]
  const notAccepted = { acceptedSig: undefined, acceptedDate: undefined }
  // Later objects win, so the status ends as Planned whatever the earlier ones hold. The
  // acceptance goes too, or the new test would seem accepted from the start.
  Object.assign(pack, cleared, NOT_RELEASED, notAccepted, { earlierTests, planned: '', status: 'Planned' })
  commit(pack)
}

async function waive(pack: TestPackRecord, key: string): Promise<void> {
  const { id } = pack
  // Found before the dialog opens and used to the end, so the label, the detail and the items
  // covered all belong to one moment.
  const check = openCheck(pack, key)
  if (!check) return
  const { label, detail } = check
  const asked = await askFields<{ reason: string }>({
    title: `Waive: ${label}`,
    fields: [
      {
        k: 'reason',
        label: 'Reason / authority (client concession, RFI, engineering approval)',
        full: true,
        hint: 'e.g. Client approved test with PWHT pending on 2 vents — RFI-031',
      },
    ],
    extra: html`<p class="muted">${detail}</p>`,
    isThere: () => packById(id) !== undefined,
    check: ({ reason }) => (reason ? undefined : { reason: 'Give the reason' }),
    saveLabel: 'Waive and sign',
  })
  if (!asked) return
  // What the user read is what is waived.
  const covers = check.open.map(item => item.key)
  await signFlow({
    type: 'pack',
    id,
    meaning: `Readiness check waived: ${label}`,
    note: asked.reason,
    noteLabel: 'Reason',
    // The check must still be failing and unwaived, so nothing is signed for a check that was
    // cleared or waived in the meantime.
    isOpen: () => isOpenFor(id, now => openCheck(now, key) !== undefined),
    onSigned({ id: sigId, note, name }) {
      // The reason can be changed in the sign form, and the text signed there comes first. The one
      // typed before is used only where that note is blank.
      const waiver: PackWaiver = { reason: note || asked.reason, by: name, date: today(), sigId, covers }
      // The other waivers are read from the present record and carried over, so one that a
      // colleague gave meanwhile isn't lost.
      write(id, { waivers: { ...packById(id)?.waivers, [key]: waiver } })
    },
  })
}

const openCheck = (pack: TestPackRecord, key: string) =>
  readiness(pack).checks.find(check => check.key === key && !check.ok && !check.waived)

function undoWaiver(pack: TestPackRecord, key: string): void {
  // Builds a new object without this key and leaves the other waivers alone. The check then counts
  // as open again if it still fails.
  const { [key]: _, ...others } = pack.waivers ?? {}
  pack.waivers = others
  commit(pack)
}

/**
 * The fields that a pack signature vouches for. Changing one of them later makes the signature
 * stale, so a new field that matters to the test belongs here.
 */
const SCOPE = ['number', 'system', 'description', 'drawings', 'code', 'type', 'medium', 'design', 'ratio']

export function installPackSteps(): void {
  SIG_TYPES.pack = { lists: ['testPacks'], label: ({ number }) => `Test pack ${number}` }
  SIG_SCOPE.pack = [...SCOPE, 'classLocation', 'gauges', 'excludeWelds']
  // Extends the list set just above, so the two lines must stay in this order.
  SIG_SCOPE.packTest = [...SIG_SCOPE.pack, ...TEST_RESULT]
  // Each button names its pack by data-id, and the step does nothing when that pack isn't found.
  // The key from data-k matters to the two waiver steps; the others ignore it.
  const step = (action: string, run: (pack: TestPackRecord, key: string) => unknown) => {
    EXT.actions[action] = ({ dataset }) => {
      const pack = packById(dataset.id)
      return pack && run(pack, dataset.k ?? '')
    }
  }
  step('tp-walkdown', walkDown)
  step('tp-release', release)
  step('tp-accept', accept)
  step('tp-again', testAgain)
  step('tp-waive', waive)
  step('tp-unwaive', undoWaiver)
}
