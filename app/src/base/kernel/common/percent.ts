/** Nothing of nothing, and 100 only of all: 299 of 300 welds are on no target of 100%. */
export function percentOf(part: number, whole: number, decimals = 1): number | undefined {
  if (whole === 0) return undefined
  const steps = 10 ** decimals
  const percent = Math.round((part * 100 * steps) / whole) / steps
  return part < whole ? Math.min(100 - 1 / steps, percent) : percent
}
