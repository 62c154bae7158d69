// The sections of a plan: runs of rows that share a name. They are found from the rows, never stored, so moving a row
// or a whole section is a change of the rows' order and names.
import type { ItpRow } from './records.ts'

export interface Section {
  name: string
  /** Index of its first row, and of the row after its last. */
  start: number
  end: number
}

/** `apart`: ids of rows that stay a section of their own while their name is typed. */
export function sectionsOf(rows: readonly ItpRow[], apart: ReadonlySet<string> = new Set()): Section[] {
  const sections: Section[] = []
  rows.forEach(({ id, phase }, index) => {
    const last = sections.at(-1)
    const isSame = last?.name === phase && apart.has(id) === apart.has(rows[index - 1]!.id)
    if (last && isSame) last.end = index + 1
    else sections.push({ name: phase, start: index, end: index + 1 })
  })
  return sections
}

/** "2.3": the third activity of the second section. */
export const sectionSteps = (rows: readonly ItpRow[]): string[] =>
  sectionsOf(rows).flatMap(({ start, end }, section) =>
    Array.from({ length: end - start }, (_, at) => `${section + 1}.${at + 1}`),
  )

export const numbered = (rows: readonly ItpRow[]): ItpRow[] => rows.map((row, index) => ({ ...row, step: index + 1 }))

/** At the border of a section the row stays where it is and joins the next one. */
export function moveRow(rows: readonly ItpRow[], index: number, by: 1 | -1): ItpRow[] {
  const [row, next] = [rows[index], rows[index + by]]
  if (!row || !next) return [...rows]
  if (row.phase !== next.phase) return rows.with(index, { ...row, phase: next.phase })
  return numbered(rows.with(index, next).with(index + by, row))
}

/** Before another row: it takes the name of the section where it lands. */
export function dropRow(rows: readonly ItpRow[], from: number, before: number): ItpRow[] {
  const [row, target] = [rows[from], rows[before]]
  if (!row || !target || from === before) return [...rows]
  const others = rows.filter(other => other !== row)
  return numbered(others.toSpliced(others.indexOf(target), 0, { ...row, phase: target.phase }))
}

/** To before the section `to`; the number of sections means the end. */
export function moveSection(rows: readonly ItpRow[], from: number, to: number): ItpRow[] {
  const sections = sectionsOf(rows)
  const section = sections[from]
  if (!section || to === from || to === from + 1) return [...rows]
  const moved = rows.slice(section.start, section.end)
  const others = rows.toSpliced(section.start, moved.length)
  const target = rows[sections[to]?.start ?? rows.length]
  return numbered(others.toSpliced(target ? others.indexOf(target) : others.length, 0, ...moved))
}

/** "New section", then "New section 2": the first name that no row has. */
export function newSectionName(rows: readonly ItpRow[]): string {
  const names = new Set(rows.map(({ phase }) => phase))
  let name = 'New section'
  for (let number = 2; names.has(name); number++) name = `New section ${number}`
  return name
}
