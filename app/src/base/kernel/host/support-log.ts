// What went wrong on this computer, as text that a support ticket can carry. It stays small by itself.
import { appendFileSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

const LONGEST_MESSAGE = 2_000
const TRIM_ABOVE = 1_048_576
const KEPT = 524_288
const FOR_A_TICKET = 60_000

interface SupportLog {
  /** Never fails: a full disk or a locked file only loses the entry. */
  log(message: unknown): void
  /** The end of the log, for a support ticket. */
  recentLog(): string
}

export function supportLog(folder: string): SupportLog {
  const file = join(folder, 'logs', 'tolvex.log')
  return {
    log: message => addLine(file, `${new Date().toISOString()} ${String(message).slice(0, LONGEST_MESSAGE)}`),
    recentLog() {
      try {
        return readFileSync(file).subarray(-FOR_A_TICKET).toString()
      } catch {
        return ''
      }
    },
  }
}

/** The oldest lines go once a log is large. Never fails. */
export function addLine(file: string, line: string): void {
  try {
    mkdirSync(dirname(file), { recursive: true })
    appendFileSync(file, `${line}\n`)
    if (statSync(file).size > TRIM_ABOVE) writeFileSync(file, readFileSync(file).subarray(-KEPT))
  } catch {}
}
