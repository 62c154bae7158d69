// Tells a tick from a word, whatever people put into a box.

const TICK = /^[x✓✔√☒☑■●○◯•*]$/i

/** What a cross says, its column tells. */
export const isTick = (cell = ''): boolean => TICK.test(cell.trim())

/** Whoever ticks under "Accept" may also write a plus, a one, a V or "Yes" there. Elsewhere these may mean something else. */
export const isYes = (cell: string): boolean =>
  isTick(cell) || /^(?:[+1v]|y|yes|oui|s[ií]m?|ja|\[ ?x ?\]|\( ?x ?\))$/i.test(cell.trim())

/** What a tick or a cross says where one or the other stands. */
export const tickOrCross = (cell = ''): 'Accept' | 'Reject' | '' =>
  /^[✓✔√]$/.test(cell.trim()) ? 'Accept' : /^[✗✘]$/.test(cell.trim()) ? 'Reject' : ''
