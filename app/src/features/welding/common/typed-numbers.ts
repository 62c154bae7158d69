// Data that other programs wrote may hold a size as the number 6. The forms and rules know it as text, as it was typed.
import type { Database } from '../../../base/kernel/common/records.ts'

const LISTS = ['welds', 'welders', 'wps', 'continuity'] as const

export function numbersToText(data: Partial<Database>): void {
  for (const list of LISTS) if (Array.isArray(data[list])) data[list].forEach(toText)
}

function toText(record: unknown): void {
  if (!record || typeof record !== 'object') return
  const fields = record as Record<string, unknown>
  for (const name in fields) {
    const value = fields[name]
    // The tier is the one number that a record keeps.
    if (typeof value === 'number' && name !== 'ndeTier') fields[name] = String(value)
    else if (Array.isArray(value)) value.forEach(toText)
    else if (value === null && name !== 'progressiveOf') delete fields[name]
  }
}
