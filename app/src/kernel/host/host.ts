// What every feature's host part is given: where the data lives, and the way to the user's computer.
import type { Desktop } from '../../desktop/desktop.ts'

export interface Host {
  /** The user-data folder: all that the app keeps is in it. */
  folder: string
  version: string
  desktop: Desktop
  /** Writes a line to the support log; never fails. */
  log(message: unknown): void
  /** Shows in the window what takes a while, until the work ends. */
  working<Result>(what: string, work: Promise<Result>): Promise<Result>
}
