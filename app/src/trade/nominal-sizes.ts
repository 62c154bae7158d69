// The sizes in which pipe is made: NPS, DN and the outside diameter in inches. NPS is a number, 1.5 for NPS 1-1/2.

/** NPS and outside diameter in inches, ASME B36.10M and B36.19M. From NPS 14 up the two are equal. */
export const OD: ReadonlyMap<number, number> = new Map([
  [0.125, 0.405],
  [0.25, 0.54],
  [0.375, 0.675],
  [0.5, 0.84],
  [0.75, 1.05],
  [1, 1.315],
  [1.25, 1.66],
  [1.5, 1.9],
  [2, 2.375],
  [2.5, 2.875],
  [3, 3.5],
  [3.5, 4],
  [4, 4.5],
  [5, 5.563],
  [6, 6.625],
  [8, 8.625],
  [10, 10.75],
  [12, 12.75],
])

/** Metric nominal size and NPS. */
// biome-ignore format: pairs, many to a line
const DN = new Map([
  [6, 0.125], [8, 0.25], [10, 0.375], [15, 0.5], [20, 0.75], [25, 1], [32, 1.25], [40, 1.5], [50, 2], [65, 2.5],
  [80, 3], [90, 3.5], [100, 4], [125, 5], [150, 6], [200, 8], [250, 10], [300, 12], [350, 14], [400, 16], [450, 18],
  [500, 20], [550, 22], [600, 24], [650, 26], [700, 28], [750, 30], [800, 32], [850, 34], [900, 36], [1000, 40],
  [1050, 42], [1200, 48],
])

export const npsOfDn = (dn: number): number | undefined => DN.get(dn)

/** No pipe of 25, 80 or 150 inches is in use; 20 and 40 may be either. */
export const isOnlyDn = (size: number): boolean => [15, 25, 50, 65, 80, 90].includes(size) || size >= 100

export function odOf(nps: number | undefined): number | undefined {
  if (nps === undefined) return undefined
  return OD.get(nps) ?? (nps >= 14 ? nps : undefined)
}

/** The NPS with this outside diameter; none for tubing and odd sizes. */
export function npsOf(od: number | undefined): number | undefined {
  if (od === undefined) return undefined
  for (const [nps, standard] of OD) {
    if (Math.abs(standard - od) <= Math.max(0.02, standard * 0.006)) return nps
  }
  const nearest = Math.round(od)
  return od >= 14 && nearest % 2 === 0 && Math.abs(od - nearest) < 0.02 ? nearest : undefined
}
