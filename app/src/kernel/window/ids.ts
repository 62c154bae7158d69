// What a new record is marked with.
import { localDay } from '../common/days.ts'

export { localDay }

/** Unique by chance: seven random characters, then the time's last five. */
export const uid = (): string => Math.random().toString(36).slice(2, 9) + Date.now().toString(36).slice(-5)

/** The day and time on the user's own clock: "2026-05-01T08:00". */
export const localNow = (): string => `${localDay()}T${new Date().toTimeString().slice(0, 5)}`
