// What a tool for AI assistants is, and what it answers.
import type { Project } from '../../../base/kernel/common/records.ts'
import type { Connection, ListedTool, ToolResult } from '../common/channels.ts'

/** The arguments that the assistant gave, as text. Those that it left blank are absent. */
export type Given = Partial<Record<string, string>>

interface Argument {
  type: 'string' | 'number'
  description?: string
  enum?: readonly string[]
}

export interface Tool extends Pick<ListedTool, 'name' | 'kind' | 'title' | 'description'> {
  takes?: Record<string, Argument>
  needs?: readonly string[]
  run(given: Given, project: Project, caller: Connection): ToolResult
}

export const text = (description?: string): Argument => ({ type: 'string', ...(description && { description }) })

export const oneOf = (...choices: string[]): Argument => ({ type: 'string', enum: choices })

export const PROJECT = text('Project name or id. Leave out for the project open in Tolvex.')

/** Longer ones fill an assistant's memory, and it forgets what it was asked. */
const LONGEST_TEXT = 60_000

/** The text may be cut; the data are whole. */
export function answered(data: object, note?: string): ToolResult {
  const whole = JSON.stringify(data)
  const isLong = whole.length > LONGEST_TEXT
  return {
    text: isLong ? `${whole.slice(0, LONGEST_TEXT)}…(truncated — narrow the request)` : whole,
    data: Array.isArray(data) ? { items: data } : data,
    ...(note && { note }),
  }
}

export const refused = (reason: string): ToolResult => ({ isError: true, text: reason })
