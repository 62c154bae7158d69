// Certificates of inspectors and NDE technicians, filed with the person whom they certify.
import { today } from '../../kernel/common/days.ts'
import { nameKey, plural } from '../../kernel/common/text.ts'
import { db, proj } from '../../kernel/window/database.ts'
import { uid } from '../../kernel/window/ids.ts'
import { commit, go } from '../../kernel/window/screen.ts'
import { takeUndo } from '../../kernel/window/undo.ts'
import { datalist } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { showUndo } from '../../page/toast.ts'
import type { Certificate, StaffRecord } from '../../quality/common/records.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { type PersonCertificate, parseCert } from '../../readers/certificate/person-certificate.ts'
import type { SortedDocument } from '../common/channels.ts'
import { fileCertificate } from '../common/file-certificate.ts'
import { takeDocuments } from './kinds.ts'
import { closeReview, counted, type Problem, review } from './review.ts'
import { type ReviewItem, reviewCard, reviewField } from './review-card.ts'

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

interface Card extends Omit<PersonCertificate, 'found' | 'empty' | 'type'> {
  type: string
  toTeam: boolean
}
type Item = ReviewItem<Card>

async function reviewCertificates(documents: readonly SortedDocument[]): Promise<void> {
  const items = documents.map((document): Item => {
    const { found, empty: _, ...read } = parseCert(document.text, document.file)
    const missing = new Set(Object.entries(found).flatMap(([key, isFound]) => (isFound ? [] : key)))
    return { document, include: true, data: { ...read, toTeam: true }, missing }
  })
  await review<Item>({
    title: () => `Review certificates (${items.length})`,
    intro:
      'Name, certification, number and dates were read from each certificate. Once saved, the competence matrix and the expiry warnings update straight away.',
    items,
    card,
    saveLabel: () => `Save ${plural(counted(items), 'certificate')}`,
    save,
    extra: () => html`${staffNames()}${datalist('certificateTypes', Object.keys(ROLES))}`,
  })
}

const personNamed = (name: string): StaffRecord | undefined =>
  db.staff.find(person => nameKey(person.name) === nameKey(name))

function card(item: Item, at: number): Html {
  const { data } = item
  const known = personNamed(data.name)
  return reviewCard(
    item,
    at,
    [data.name, data.type].filter(Boolean).join(' · '),
    data.name.trim() &&
      (known ? html`<span class="tag">adds to ${known.name}</span>` : html`<span class="tag good">new person</span>`),
    html`<div class="fields">
        ${reviewField(item, at, 'name', 'Name', { list: 'staffNames' })}
        ${reviewField(item, at, 'type', 'Certification', { list: 'certificateTypes' })}
        ${reviewField(item, at, 'level', 'Level / method')}${reviewField(item, at, 'number', 'Certificate no.')}
        ${reviewField(item, at, 'issued', 'Issued', { type: 'date' })}${reviewField(item, at, 'expires', 'Expires', { type: 'date' })}
      </div>
      <label class="tick"><input type="checkbox" data-input="review" data-i="${at}" data-k="toTeam" ${data.toTeam && html`checked`}>
        Add this person to ${proj().name}'s QA/QC team</label>`,
  )
}

function save(items: Item[]): Problem<Item> | undefined {
  const incomplete = items.find(({ data }) => !data.name.trim() || !data.type.trim())
  if (incomplete) {
    const key = incomplete.data.name.trim() ? 'type' : 'name'
    return { item: incomplete, key, text: `${incomplete.document.file}: needs a name and a certification` }
  }
  takeUndo('Certificates')
  const project = proj()
  const changed = new Set<object>([project])
  let added = 0
  for (const { data, document } of items) {
    const { name, type, number, level, issued, expires, toTeam } = data
    const role = ROLES[type.trim()] ?? ''
    let person = personNamed(name)
    if (!person) {
      person = { id: uid(), name: name.trim(), role, company: '', email: '', phone: '', certs: [] }
      db.staff.push(person)
      added++
    }
    changed.add(person)
    const { id: staffId } = person
    const certificate: Certificate = { type: type.trim(), number, level, issued, expires }
    person.certs = fileCertificate(person.certs, { ...certificate, doc: document.stored, docName: document.file })
    if (toTeam && !project.team?.some(member => member.staffId === staffId))
      project.team = [...(project.team ?? []), { staffId, role: person.role || role, from: today(), to: '' }]
  }
  closeReview()
  commit(...changed)
  go('team')
  showUndo(
    `Certificates: ${plural(items.length, 'certificate')} saved${added > 0 ? `, ${plural(added, 'new person', 'new people')}` : ''}`,
  )
  return undefined
}

export function installCertificateReview(): void {
  takeDocuments('cert', { name: 'certificate', title: 'Upload certificates', take: reviewCertificates })
}
