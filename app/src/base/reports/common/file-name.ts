// How files are called that leave the app: "Unit 5 - Weld log 2026-05-01.xlsx".
import type { Day } from '../../kernel/common/records.ts'

/** Without the signs that some system does not take. */
export const inFileName = (text: string): string => text.replace(/[^\p{L}\p{M}\p{N}_\- ]/gu, '').trim()

export function exportName(project: string, what: string, day: Day, ending: string): string {
  return `${[inFileName(project), `${what} ${day}`].filter(Boolean).join(' - ')}.${ending}`
}
