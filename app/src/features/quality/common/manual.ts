// The company's quality control manual: its sections, what the texts stand for, and its revisions.
import { clone } from '../../../base/kernel/common/changes.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { MANUAL_TEMPLATES } from './manual-templates.ts'
import type { ManualRecord, ManualSection } from './records.ts'

type NewId = () => string

export const newSection = (newId: NewId, title = 'New section', text = '', evidence = ''): ManualSection => ({
  id: newId(),
  title,
  text,
  evidence: evidence.split(' ').filter(Boolean),
})

/** Of a manual that nobody gave a title. */
export const USUAL_TITLE = 'Quality Control Manual'

/** A first draft; without a template it has one empty section. */
export function newManual(
  newId: NewId,
  { template, by, day }: { template: string; by: string; day: Day },
): Omit<ManualRecord, 'id'> {
  const known = MANUAL_TEMPLATES[template]
  return {
    title: USUAL_TITLE,
    company: '',
    manager: by,
    template: known ? template : '',
    rev: '0',
    status: 'Draft',
    created: day,
    revs: [{ rev: '0', date: day, by, note: 'First issue' }],
    sections: known?.sections.map(section => newSection(newId, ...section)) ?? [newSection(newId, 'Scope')],
    approved: '',
    approvedBy: '',
    history: [],
  }
}

/** "0" gives "1", "A" gives "A.1". */
export const followingRevision = (rev: string): string => (/^\d+$/.test(rev) ? String(Number(rev) + 1) : `${rev}.1`)

/** A section's text as it is printed. */
export const filledText = (text: string, { company, manager }: ManualRecord): string =>
  text.replaceAll('{company}', () => company || '[Company]').replaceAll('{manager}', () => manager || '[QC Manager]')

/** Keeps the approved revision, and begins the next one with its sections. */
export function startRevision(manual: ManualRecord, rev: string, note: string, by: string, day: Day): void {
  const { title, company, manager, approved, approvedBy, sections } = manual
  manual.history.push({
    rev: manual.rev,
    title,
    company,
    manager,
    approved,
    approvedBy,
    sections: clone(sections),
  })
  manual.revs.push({ rev, date: day, by, note })
  Object.assign(manual, { rev, status: 'Draft', approved: '', approvedBy: '' })
}

/** Drops the draft of a new revision: the last approved one is in force again. False when there is none. */
export function dropRevision(manual: ManualRecord): boolean {
  const last = manual.history.pop()
  if (!last) return false
  manual.revs.pop()
  Object.assign(manual, { ...last, status: 'Approved' })
  return true
}
