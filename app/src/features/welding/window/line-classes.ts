// Line classes found in the weld log join the project's rules, where somebody then sets their NDE.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { commit } from '../../../base/kernel/window/screen.ts'

/** Answers how many it added. */
export function syncLineClasses(): number {
  const project = db.projects.find(({ id }) => id === db.currentProjectId)
  // The rules belong to the QC manager.
  if (!project || !mayWrite('projects')) return 0
  project.settings.lineClasses ??= []
  const rows = project.settings.lineClasses
  const known = new Set(rows.map(row => nameKey(row.lineClass)))
  const before = rows.length
  for (const weld of db.welds) {
    if (weld.projectId !== project.id || known.has(nameKey(weld.lineClass)) || !weld.lineClass?.trim()) continue
    known.add(nameKey(weld.lineClass))
    rows.push({
      lineClass: weld.lineClass.trim(),
      service: 'Normal',
      method: project.settings.defaultMethod || 'RT',
      pct: '',
      description: 'Found in weld log — set NDE % from the client spec',
      auto: true,
    })
  }
  return rows.length - before
}

export function installLineClasses(): void {
  commit.extend(next => (...changed) => {
    const added = syncLineClasses()
    // Who names nothing says that anything may have changed.
    next(...changed, ...(added > 0 && changed.flat().length > 0 ? [proj()] : []))
  })
}
