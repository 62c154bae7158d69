/** Marks a new record. Unique by chance: seven random characters, then the time's last five. */
export const uid = (): string => Math.random().toString(36).slice(2, 9) + Date.now().toString(36).slice(-5)
