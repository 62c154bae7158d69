// Certificates of inspectors and NDE technicians, filed with the person whom they certify.
import { today } from '../../../base/kernel/common/days.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { datalist } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { type PersonCertificate, parseCert } from '../../../papers/readers/certificate/person-certificate.ts'
import { missingIn } from '../../../papers/readers/found.ts'
import type { Certificate, StaffRecord } from '../../quality/common/records.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import type { SortedDocument } from '../common/channels.ts'
import { fileCertificate } from '../common/file-certificate.ts'
import { takeDocuments } from './kinds.ts'
import { closeReview, counted, type Problem, review } from './review.ts'
import { type FieldShape, type ReviewItem, reviewCard, reviewField } from './review-card.ts'
import { type Change, changeBy, updatesOrAdds } from './what-stands.ts'

/** What a new person with such a certificate does. */
const ROLES: Readonly<Record<string, string>> = {
  CWI: 'QC Inspector',
  SCWI: 'QC Manager',
  CAWI: 'QC Inspector',
  'API 570': 'QC Inspector',
  'API 510': 'QC Inspector',
  'API 653': 'QC Inspector',
  'API 1169': 'QC Inspector',
  'NACE/AMPP CIP': 'Coatings Inspector',
  'NDE Level I': 'NDE Technician',
  'NDE Level II': 'NDE Technician',
  'NDE Level III': 'NDE Level III',
  ACI: 'QC Inspector',
  TWIC: '',
}

/**
 * What one card edits. The lists of found and missing fields stay out of it, and the type is
 * widened to any string because the field suggests certifications but accepts others.
 */
interface Card extends Omit<PersonCertificate, 'found' | 'empty' | 'type'> {
  type: string
  toTeam: boolean
}
type Item = ReviewItem<Card>

async function reviewCertificates(documents: readonly SortedDocument[]): Promise<void> {
  const items = documents.map((document): Item => {
    // What was found only serves to work out which fields are missing; the card's data keeps the
    // values themselves. Each person starts out ticked for the team.
    const { found, empty: _, ...read } = parseCert(document.text, document.file)
    return { document, include: true, data: { ...read, toTeam: true }, missing: missingIn(found) }
  })
  await review<Item>({
    title: () => `Review certificates (${items.length})`,
    intro:
      'Name, certification, number and dates were read from each certificate. Once saved, the competence matrix and the expiry warnings update straight away.',
    items,
    // The same store that saves the certificates also works out the change shown on a card, so
    // that what the card announces and what is saved follow one rule.
    card: (item, at) => card(item, at, changeBy(items, at, 'name', db.staff, store)),
    saveLabel: () => `Save ${plural(counted(items), 'certificate')}`,
    save,
    extra: () => html`${staffNames()}${datalist('certificateTypes', Object.keys(ROLES))}`,
  })
}

function card(item: Item, at: number, person: Change<StaffRecord> | undefined): Html {
  const { data, document } = item
  // The filed certificate is recognised by its stored document, and its index is then looked up in
  // the person's earlier list. With certificates at 0 and 1, a new one at 2 has no earlier
  // counterpart, so no change is shown; one that took over index 1 is compared field by field with
  // the old one. This needs both lists to keep the same order.
  const place = person?.after.certs.findIndex(({ doc }) => doc === document.stored) ?? -1
  const renewed = person?.before.certs[place]
  const change = renewed && { before: renewed, after: person.after.certs[place]! }
  const field = (key: keyof Card, label: string, shape: FieldShape = {}) =>
    reviewField(item, at, key, label, { ...shape, change })
  // Without a name the card has no note, so nobody is announced as a new person before there is a
  // name to go by.
  return reviewCard(
    item,
    at,
    [data.name, data.type].filter(Boolean).join(' · '),
    data.name.trim() && updatesOrAdds(person, `adds to ${person?.before.name}`, 'new person'),
    html`<div class="fields">
        ${field('name', 'Name', { list: 'staffNames' })}
        ${field('type', 'Certification', { list: 'certificateTypes' })}
        ${field('level', 'Level / method')}${field('number', 'Certificate no.')}
        ${field('issued', 'Issued', { type: 'date' })}${field('expires', 'Expires', { type: 'date' })}
      </div>
      <label class="tick"><input type="checkbox" data-input="review" data-i="${at}" data-k="toTeam" ${data.toTeam && html`checked`}>
        Add this person to ${proj().name}'s QA/QC team</label>`,
  )
}

/**
 * The match is exact apart from spaces at the ends: "CWI " gives QC Inspector, "cwi" gives no
 * role.
 */
const roleOf = ({ type }: Card): string => ROLES[type.trim()] ?? ''

/** `staff` are those of the certificate's name, or all. Answers whom it certifies. */
function store({ data, document }: Item, staff: StaffRecord[]): StaffRecord {
  const { name, type, number, level, issued, expires } = data
  let person = staff.find(one => nameKey(one.name) === nameKey(name))
  if (!person) {
    person = { id: uid(), name: name.trim(), role: roleOf(data), company: '', email: '', phone: '', certs: [] }
    // Added at once, so that a second certificate in the same name finds this person instead of
    // making another.
    staff.push(person)
  }
  const certificate: Certificate = { type: type.trim(), number, level, issued, expires }
  person.certs = fileCertificate(person.certs, { ...certificate, doc: document.stored, docName: document.file })
  return person
}

function save(items: Item[]): Problem<Item> | undefined {
  // One incomplete certificate stops the whole save, before anything is changed.
  const incomplete = items.find(({ data }) => !data.name.trim() || !data.type.trim())
  if (incomplete) {
    const key = incomplete.data.name.trim() ? 'type' : 'name'
    return { item: incomplete, key, text: `${incomplete.document.file}: needs a name and a certification` }
  }
  // Has to come before the loop, which changes the staff and the project in place.
  takeUndo('Certificates')
  const project = proj()
  const before = db.staff.length
  // A set, because several certificates may belong to one person.
  const changed = new Set<object>([project])
  for (const item of items) {
    const person = store(item, db.staff)
    changed.add(person)
    // A person on record without a role joins the team with the one that the certificate suggests;
    // the staff record itself stays as it is.
    const { id: staffId, role } = person
    // Whoever is on the team already keeps the role and dates there, and two certificates of one
    // person make one member.
    if (item.data.toTeam && !project.team?.some(member => member.staffId === staffId))
      project.team = [
        ...(project.team ?? []),
        { id: staffId, staffId, role: role || roleOf(item.data), from: today(), to: '' },
      ]
  }
  // Counts people, not certificates: three certificates for one new person give 1.
  const added = db.staff.length - before
  closeReview()
  commit(changed)
  go('team')
  showUndo(
    `Certificates: ${plural(items.length, 'certificate')} saved${added > 0 ? `, ${plural(added, 'new person', 'new people')}` : ''}`,
  )
  return undefined
}

export function installCertificateReview(): void {
  takeDocuments('cert', { name: 'certificate', title: 'Upload certificates', take: reviewCertificates })
}
