// The line class of a weld whose log has no column for it: from the number of its line, else from that of its drawing.

import type { Project } from '../../../base/kernel/common/records.ts'
import { lineNumberIn } from '../../../papers/readers/isometric/line-number.ts'
import { lineClassFromRef } from '../../welding/common/weld-entry.ts'

export type ClassOfLine = (line?: string, drawing?: string) => { lineClass?: string; isInferred: boolean }

export function classOfLine(project: Project, rows: readonly Readonly<Record<string, string>>[]): ClassOfLine {
  const { lineClasses = [] } = project.settings
  // The first log comes before the project's rules. What 3"-PW-7869-A1A ends in is the class of 1P-6-HC-A1A-9010, too.
  const ends = [...new Set(rows.map(row => classAtEnd(row.x_line)))].map(lineClass => ({ lineClass }))
  const withEnds = { ...project, settings: { ...project.settings, lineClasses: [...lineClasses, ...ends] } }
  return (line, drawing) => {
    const ofLine = lineClassFromRef(withEnds, line)
    const lineClass = ofLine || lineClassFromRef(project, drawing)
    return lineClass ? { lineClass, isInferred: !ofLine } : { isInferred: false }
  }
}

/** One without a digit may be the insulation. */
function classAtEnd(line = ''): string {
  const last = lineNumberIn(line).parts.at(-1) ?? ''
  return /\d/.test(last) && /[A-Z]/.test(last) ? last : ''
}
