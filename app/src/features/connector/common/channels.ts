// What passes between the host, which answers AI assistants, and the window, which runs their tools on the data.

/** What an access key may do, from little to much. */
export const KEY_ROLES = ['viewer', 'inspector', 'manager'] as const
export type KeyRole = (typeof KEY_ROLES)[number]

export interface ConnectorChannels {
  'ai:status': () => ConnectorStatus
  'ai:configure': (change: Partial<ConnectorChoices>) => ConnectorStatus
  /** Answers the key itself, which nobody can show a second time. */
  'ai:create-key': (connection: Connection) => { key: string; status: ConnectorStatus }
  'ai:revoke-key': (id: string) => ConnectorStatus
  'ai:exe': () => StartCommand
}

export interface ConnectorNotices {
  'ai:status': (status: ConnectorStatus) => void
}

export interface ConnectorQuestions {
  'ai:list': () => ListedTool[]
  'ai:call': (tool: string, given: Record<string, unknown>, caller: Connection) => ToolResult
}

export interface ConnectorChoices {
  enabled: boolean
  port: number
  /** Other computers reach it as well. */
  network: boolean
}

/** An assistant or agent, as its access key names it. */
export interface Connection {
  name: string
  role: KeyRole
  canDraft: boolean
}

export interface ConnectorStatus extends ConnectorChoices {
  running: boolean
  /** Why it does not listen. */
  error: string
  url: string
  keys: ListedKey[]
  /** Newest first. */
  recent: ActivityEntry[]
}

interface ListedKey extends Connection {
  id: string
  created: string
  /** ISO time; empty before it was used. */
  lastUsed: string
  revoked: boolean
}

export interface ActivityEntry {
  at: string
  /** The connection's name. */
  key: string
  role?: string
  tool: string
  /** What the assistant gave the tool, as JSON. */
  args?: string
  ok: boolean
  note: string
}

/** How programs on this computer start the bridge to the running app. */
export interface StartCommand {
  command: string
  args: string[]
}

export interface ListedTool {
  name: string
  /** Drafts are only offered to keys that may make them. */
  kind: 'read' | 'draft'
  title: string
  description: string
  inputSchema: object
  annotations: { readOnlyHint: boolean }
}

export interface ToolResult {
  text: string
  data?: object
  /** For the activity log. */
  note?: string
  isError?: true
}
