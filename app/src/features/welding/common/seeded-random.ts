/** Numbers from 0 up to 1, the same ones for the same seed: for sample data that must come out alike each time. */
export function seededRandom(seed: number): () => number {
  return () => {
    seed = (seed * 16_807) % 2_147_483_647
    return seed / 2_147_483_647
  }
}
