// How files are called that leave the app: "Unit 5 - Weld log 2026-05-01.xlsx".
import type { Day } from '../../kernel/common/records.ts'

export function exportName(project: string, what: string, day: Day, ending: string): string {
  const name = project.replace(/[^\p{L}\p{M}\p{N}_\- ]/gu, '').trim()
  return `${[name, `${what} ${day}`].filter(Boolean).join(' - ')}.${ending}`
}
