/** To one decimal, as figures of welded inches are read: "1,204.5". */
export const rounded = (value: number): string =>
  Number.isFinite(value) ? value.toLocaleString('en', { maximumFractionDigits: 1 }) : '—'
