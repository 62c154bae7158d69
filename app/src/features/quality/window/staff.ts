// The company's QA/QC people with their certificates, shared by all projects.
import { db, proj } from '../../../base/kernel/window/database.ts'
import { docLink } from '../../../base/kernel/window/documents.ts'
import { deleteRecords, editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { datalist } from '../../../base/page/fields.ts'
import type { Grid } from '../../../base/page/grid.ts'
import { html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { withEarlierTerms } from '../common/certificates.ts'
import type { Certificate, StaffRecord } from '../common/records.ts'

const ROLES = [
  'QC Manager',
  'QC Inspector',
  'NDE Technician',
  'Welding Inspector',
  'Coatings Inspector',
  'Document Controller',
]

const CERTIFICATIONS = [
  'CWI',
  'SCWI',
  'NDE Level II',
  'NDE Level III',
  'API 510',
  'API 570',
  'API 653',
  'NACE/AMPP CIP',
  'CSWIP 3.1',
]

/** What a certificate holds besides, such as its paper, is carried through a save unseen. */
const CERTIFICATES: Grid = {
  columns: [
    { k: 'type', label: 'Certification', hint: 'e.g. CWI', list: 'certifications' },
    { k: 'number', label: 'Number' },
    { k: 'level', label: 'Level' },
    { k: 'issued', label: 'Issued', type: 'date' },
    { k: 'expires', label: 'Expires', type: 'date' },
  ],
  add: 'Add certification',
  more: row => {
    const { doc, earlier = [] } = row as unknown as Certificate
    return html`${[{ doc }, ...earlier].map(term => docLink(term.doc))}`
  },
}

const FIELDS: FieldDef<StaffRecord>[] = [
  { k: 'name', label: 'Name' },
  { k: 'role', label: 'Usual role', list: 'staffRoles' },
  { k: 'company', label: 'Company' },
  { k: 'email', label: 'Email' },
  { k: 'phone', label: 'Phone' },
  { k: 'certs', label: 'Certifications', type: 'grid', grid: CERTIFICATES },
]

const required = (key: 'role' | 'cert'): string[] => (proj().plan?.roleReqs ?? []).map(row => row[key]).filter(Boolean)

/** Roles and certifications that the fields suggest: the usual ones, and those of the project's plan. */
export const roleChoices = (usual: readonly string[] = ROLES): string[] => [...new Set([...usual, ...required('role')])]
const certChoices = (): string[] => [...new Set([...CERTIFICATIONS, ...required('cert')])]

/** Edits a person, or a new one without an id. */
export async function editStaff(id?: string): Promise<StaffRecord | undefined> {
  const person = db.staff.find(one => one.id === id)
  const saved = await editRecord({
    list: 'staff',
    id,
    title: person ? person.name : 'New person',
    fields: FIELDS,
    preset: { certs: [{ type: '' }] },
    extra: () => html`${datalist('staffRoles', roleChoices())}${datalist('certifications', certChoices())}`,
    check(values, before) {
      if (values.name === '') return { name: 'Name is required' }
      const certs = values.certs?.filter(({ type }) => type)
      if (certs) values.certs = withEarlierTerms(certs, before?.certs ?? [])
      return undefined
    },
    deleted: 'Person deleted',
    // Not only from this project: "Remove" does that.
    deleteLabel: 'Delete person',
    wide: true,
  })
  if (saved) toast('Saved')
  return saved
}

export function installStaff(): void {
  EXT.lists.staff = { labels: () => FIELDS, always: { name: '', certs: [] } }
  EXT.actions['staff-edit'] = row => editStaff(row.dataset.id)
  // Who is deleted is on no project any more, and Undo brings both back.
  deleteRecords.extend(next => (list, ids, said) => {
    if (list === 'staff') {
      for (const project of db.projects) project.team = project.team?.filter(({ staffId }) => !ids.includes(staffId))
    }
    next(list, ids, said)
  })
}
