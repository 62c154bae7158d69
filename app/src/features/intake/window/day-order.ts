/** In London people write 31/03/2026 themselves. */
export const daysComeFirstHere = (): boolean =>
  new Date(2026, 2, 31).toLocaleDateString(navigator.language).startsWith('31/')
