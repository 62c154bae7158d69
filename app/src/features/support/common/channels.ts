// What passes between the window and the host, which talks to the maker's update and support service.
import type { WrittenJson } from '../../../base/desktop/common/bridge.ts'

export interface SupportChannels {
  'update:status': () => UpdateStatus
  /** Also when automatic checks are off. */
  'update:check': () => UpdateStatus
  /** Starts the installer, and ends the app. */
  'update:install': () => void
  'update:auto': (on: boolean) => void
  /** Answers the ticket's reference. The data are the user's own, or none. */
  'support:send': (data: WrittenJson, ticket: NewTicket) => string
  'support:reply': (ref: string, body: string) => UpdateStatus
  /** Corrected data, and those that the ticket was sent with. */
  'support:fix': (ref: string, url: string) => { fixed: unknown; sent: unknown }
  'support:fix-applied': (ref: string, messageId: string) => UpdateStatus
  /** Keeps the data file as it is. Answers the copy's path; null where there is no data file yet. */
  'support:backup-before-fix': (ref: string) => string | null
}

export interface SupportNotices {
  'update:status': (status: UpdateStatus) => void
}

export interface UpdateStatus {
  phase: 'idle' | 'checking' | 'current' | 'downloading' | 'ready' | 'error'
  /** The running one. */
  version: string
  /** The newer release that the last check found. */
  available: { version: string; notes: string; size: number; targeted?: unknown } | null
  /** Per cent. */
  progress: number
  error: string
  lastCheck: string | null
  /** Checks by itself. */
  auto: boolean
  tickets: SupportTicket[]
  ready: { version: string; notes: string } | null
}

export interface NewTicket {
  name: string
  email: string
  description: string
}

export interface SupportTicket {
  ref: string
  status: string
  createdAt: string
  description: string
  messages: TicketMessage[]
}

export interface TicketMessage {
  id: string
  /** "support", or else the user. */
  author: string
  createdAt: string
  body: string
  /** Where corrected data are, while they are offered. */
  fixUrl?: string
  fixApplied?: boolean
}
