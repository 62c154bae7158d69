// Tells a tick from a word, whatever people put into a box.

const TICK = /^[x✓✔√☒☑■●○◯•*]$/i

/** What a cross says, its column tells. */
export const isTick = (cell = ''): boolean => TICK.test(cell.trim())

/** What a tick or a cross says where one or the other stands. */
export const tickOrCross = (cell = ''): 'Accept' | 'Reject' | '' =>
  /^[✓✔√]$/.test(cell.trim()) ? 'Accept' : /^[✗✘]$/.test(cell.trim()) ? 'Reject' : ''
