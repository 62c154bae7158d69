// What every feature's host part is given: where the data lives, and the way to the user's computer.

import type { Hearer } from '../../desktop/common/bridge.ts'
import type { Desktop } from '../../desktop/desktop.ts'
import type { AppNotices, AppQuestions } from '../common/channels.ts'

export interface Host {
  /** The user-data folder: all that the app keeps is in it. */
  folder: string
  version: string
  desktop: Desktop
  /** The main window: what it is told, and what it is asked. A window that is closed hears nothing. */
  window: Hearer<AppNotices, AppQuestions>
  /** The folder of the stored documents, as it is now: it moves when the user joins a team. Fails while it is away. */
  documents(): Promise<string>
  /** Writes a line to the support log; never fails. */
  log(message: unknown): void
  /** Shows in the window what takes a while, until the work ends. */
  working<Result>(what: string, work: Promise<Result>): Promise<Result>
  /** The same for work of minutes, which says how far it is, and which the user can cancel: it fails then. */
  longWork<Result>(
    what: string,
    work: (say: (what: string) => void, signal: AbortSignal) => Promise<Result>,
  ): Promise<Result>
}
