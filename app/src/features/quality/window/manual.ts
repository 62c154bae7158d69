// The company's QC manuals: started from a template, written section by section, approved with a signature.
import { today } from '../../../base/kernel/common/days.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { editRecord } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, redrawWhenLeft, render } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { $, part } from '../../../base/page/dom.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { savePdf } from '../../../base/reports/window/report-page.ts'
import { dropRevision, followingRevision, newManual, newSection, startRevision, USUAL_TITLE } from '../common/manual.ts'
import { MANUAL_TEMPLATES } from '../common/manual-templates.ts'
import type { ManualRecord } from '../common/records.ts'
import { manualReport } from './manual-report.ts'
import { manualView } from './manual-screen.ts'
import { SIG_SCOPE, SIG_TYPES } from './signatures.ts'
import { signFlow } from './signing.ts'
import { staffNames } from './staff-names.ts'
import { myName } from './user.ts'

/** The manual that the screen shows; the list of them without one. */
let openId = ''

/**
 * Searches by id at each call instead of keeping the object, so an array or record replaced in the
 * meantime is picked up. No match gives undefined, which the view draws as the list.
 */
const manualOf = (): ManualRecord | undefined => db.qcManuals.find(({ id }) => id === openId)

/**
 * The gate for changes to a manual: deleting, signing, section edits and typing all start here and
 * stop on undefined. An approved manual is thus left alone even if a control on the page still
 * fires.
 */
const draft = (): ManualRecord | undefined => {
  const manual = manualOf()
  return manual?.status === 'Draft' ? manual : undefined
}

/** Adds a draft that begins with a template's sections; the caller's commit draws it. */
export function addManual(template: string): ManualRecord {
  const manual = { id: uid(), ...newManual(uid, { template, by: myName(), day: today() }) }
  db.qcManuals.push(manual)
  // Set before the caller draws, so that the new manual opens instead of the list.
  openId = manual.id
  return manual
}

/**
 * The dialog's result is opened by id, which works only because the record is in db.qcManuals by
 * then. When nothing comes back, openId keeps its value and the screen stays as it was.
 */
async function createManual(): Promise<void> {
  const manual = await editRecord({
    list: 'qcManuals',
    title: 'New QC manual',
    fields: [
      {
        k: 'template',
        label: 'Start from',
        type: 'select',
        full: true,
        options: [
          ...Object.entries(MANUAL_TEMPLATES).map(([key, { label }]) => [key, label] as const),
          ['', 'Blank manual'],
        ],
      },
      { k: 'title', label: 'Title', full: true },
      { k: 'company', label: 'Company' },
      { k: 'manager', label: 'QC manager', list: 'staffNames' },
    ],
    preset: {
      ...newManual(uid, { template: 'asme', by: myName(), day: today() }),
      company: proj().contractor ?? '',
    },
    extra: staffNames,
    // The preset holds the sections of the asme template, whichever one is picked in the dialog.
    // This step swaps in those of the chosen template just before saving: picking iso replaces the
    // asme sections with the iso ones. Only the sections are taken from this second manual, so its
    // author and day can be blank. An empty title becomes the usual one, and returning undefined
    // reports no error.
    check(values) {
      const { template = '' } = values
      const { sections } = newManual(uid, { template, by: '', day: '' })
      Object.assign(values, { sections, title: values.title || USUAL_TITLE })
      return undefined
    },
  })
  if (!manual) return
  openId = manual.id
  render()
}

/** The draft of a new revision goes alone: the approved one is in force again. */
function deleteDraft(): void {
  const manual = draft()
  if (!manual) return
  const said = 'QC manual draft deleted'
  // The undo is taken ahead of the change, while the draft is still there to be kept.
  takeUndo(said)
  // dropRevision puts the earlier approved revision back into the same record. When it reports
  // that it could not, there is none to return to, and the whole manual leaves the list.
  if (!dropRevision(manual)) db.qcManuals = db.qcManuals.filter(one => one !== manual)
  commit()
  showUndo(said)
}

/**
 * Signing waits for the user, and the record may be replaced or changed by then. Only the id,
 * title and revision are therefore carried over, and both callbacks look the manual up again by
 * id.
 */
async function approve(): Promise<void> {
  const manual = draft()
  if (!manual) return
  const { id, title, rev } = manual
  await signFlow({
    type: 'manual',
    id,
    meaning: `QC manual ${title} revision ${rev} approved for use`,
    // Turns false once the manual is gone or has been approved by someone else, so the same
    // revision is not signed a second time.
    isOpen: () => db.qcManuals.some(one => one.id === id && one.status !== 'Approved'),
    onSigned({ name }) {
      const now = db.qcManuals.find(one => one.id === id)
      if (now) Object.assign(now, { status: 'Approved', approved: today(), approvedBy: name })
    },
  })
}

/**
 * Only an approved manual can be revised; a draft is simply edited further. The suggested revision
 * follows from the current one and can be overwritten in the dialog.
 */
async function revise(): Promise<void> {
  const manual = manualOf()
  if (manual?.status !== 'Approved') return
  const asked = await askFields<{ rev: string; note: string }>({
    title: `New revision of ${manual.title}`,
    fields: [
      { k: 'rev', label: 'New revision' },
      { k: 'note', label: 'What changes and why', type: 'textarea', full: true },
    ],
    values: { rev: followingRevision(manual.rev) },
    check: ({ note }) => (note ? undefined : { note: 'Describe the revision' }),
  })
  // Fetched again because the dialog may have been open for some time. A cancelled dialog is dealt
  // with first, so the message about a colleague appears only to someone who meant to go on. The
  // new revision starts from the record as it is now, not as it was at the click.
  const now = db.qcManuals.find(({ id }) => id === manual.id)
  if (!asked) return
  if (now?.status !== 'Approved') return toast('A colleague has started the next revision already')
  startRevision(now, asked.rev, asked.note, myName(), today())
  commit(now)
}

/**
 * The target is the index plus data-d, which is -1 or 1. At either end there is no neighbour:
 * index 0 moved up gives -1, no section is found there, and nothing happens.
 */
function moveSection({ dataset }: HTMLElement): void {
  const manual = draft()
  const at = Number(dataset.i)
  const to = at + Number(dataset.d)
  if (!manual?.sections[at] || !manual.sections[to]) return
  const card = `#section-${manual.sections[at].id}`
  // A function rather than a stored element, because commit redraws the cards and the old element
  // would no longer be on the page. The position is measured before and after, and the page is
  // scrolled by the difference. A card that goes from 300 to 180 changes scrollTop by -120, which
  // brings it back to 300.
  const top = () => $(card)?.getBoundingClientRect().top ?? 0
  const before = top()
  ;[manual.sections[at], manual.sections[to]] = [manual.sections[to], manual.sections[at]]
  commit(manual)
  // The section stays under the mouse: the next click moves it on.
  part('main').scrollTop += top() - before
}

function insertSection({ dataset }: HTMLElement): void {
  const manual = draft()
  if (!manual) return
  const after = Number(dataset.i)
  const section = newSection(uid)
  // A negative index, sent by the button under the last card, means the end. Otherwise the new
  // section goes right below the one clicked: index 0 inserts at 1.
  manual.sections.splice(after < 0 ? manual.sections.length : after + 1, 0, section)
  commit(manual)
  // The card is found by the new section's id once commit has drawn it. Its first input is the
  // title, which is selected so that typing replaces it.
  $<HTMLInputElement>(`#section-${section.id} input`)?.select()
}

function deleteSection({ dataset }: HTMLElement): void {
  const manual = draft()
  if (!manual) return
  takeUndo('Section deleted')
  manual.sections.splice(Number(dataset.i), 1)
  commit(manual)
  showUndo('Section deleted')
}

/** What is typed is saved as it is typed; the heading follows when the field is left. */
const typing = (write: (manual: ManualRecord, field: HTMLInputElement) => void) => (field: HTMLInputElement) => {
  // Shared by the three kinds of input. It uses persist and not commit, since a redraw at every
  // keystroke would replace the input being typed in.
  const manual = draft()
  if (!manual) return
  write(manual, field)
  persist(manual)
  redrawWhenLeft(field)
}

/**
 * The key is taken out first and put back only if the box is checked. Ticking staff when staff is
 * already listed therefore leaves it there once.
 */
function tickEvidence({ sections }: ManualRecord, { dataset, value, checked }: HTMLInputElement): void {
  const section = sections[Number(dataset.i)]
  if (!section) return
  section.evidence = section.evidence.filter(key => key !== value)
  if (checked) section.evidence.push(value)
}

/**
 * Connects the manuals to the kernel's registries. The names of actions and inputs must match the
 * data-act and data-input values drawn by manual-screen.ts; a name changed on one side only leaves
 * a control that does nothing.
 */
export function installManual(): void {
  // One section shape serves both the live sections and those in the history, so a new field of a
  // section is added in one place.
  const sections = [{ id: '', title: '', text: '', evidence: [] }]
  EXT.lists.qcManuals = { always: { sections, revs: [], approved: '', approvedBy: '', history: [{ sections }] } }
  SIG_TYPES.manual = {
    lists: ['qcManuals'],
    byRevision: true,
    label: ({ title, rev }) => `QC manual ${title} rev ${rev}`,
  }
  // Company and manager are not among the fields listed for the signature. They are still fixed
  // after approval, because typing writes to drafts only.
  SIG_SCOPE.manual = ['title', 'rev', 'sections']
  EXT.views.manual = {
    draw: () => manualView(manualOf()),
    label: 'QC manual',
    icon: 'manual',
    section: 'Quality management',
    place: 60,
  }
  Object.assign(EXT.actions, {
    'man-new': createManual,
    'man-open': (row: HTMLElement) => {
      openId = row.dataset.id ?? ''
      render()
    },
    'man-close': () => {
      openId = ''
      render()
    },
    'man-del': deleteDraft,
    'man-mv': moveSection,
    'man-ins': insertSection,
    'man-sdel': deleteSection,
    'man-sign': approve,
    'man-rev': revise,
    'man-pdf': async () => {
      // Uses manualOf and not draft, so that approved manuals and drafts can both be printed.
      const manual = manualOf()
      if (manual) await savePdf(`${manual.title} rev ${manual.rev}`, manualReport(manual))
    },
  })
  // The field name comes from data-k. An emptied title turns into the usual one in the record at
  // once, and the input shows it after the redraw that follows when it is left.
  EXT.inputs.manual = typing((manual, { dataset, value }) => {
    Object.assign(manual, { [dataset.k ?? '']: value })
    manual.title ||= USUAL_TITLE
  })
  // If the section at that index has gone, the text is written to a throwaway object instead of
  // raising an error.
  EXT.inputs['manual-section'] = typing(({ sections }, { dataset, value }) =>
    Object.assign(sections[Number(dataset.i)] ?? {}, { [dataset.k ?? '']: value }),
  )
  EXT.inputs['manual-evidence'] = typing(tickEvidence)
}
