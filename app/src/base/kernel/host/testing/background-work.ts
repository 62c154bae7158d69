// What background.test.ts has done on a thread.

let calls = 0

export const add = (a: number, b: number) => ({ sum: a + b, calls: ++calls })

export function fail(): never {
  throw new RangeError('No such page')
}

/** As a library that works on by itself after its answer. */
export function failAfterwards(): void {
  setTimeout(() => {
    throw new Error('afterwards')
  }, 50)
}

export const die = (): never => process.exit(3)

export function hang(): never {
  for (;;) Date.now()
}

export async function swell(): Promise<never> {
  const pages: Uint8Array[] = []
  for (;;) {
    pages.push(new Uint8Array(20e6).fill(1))
    await new Promise(resolve => setTimeout(resolve, 10))
  }
}
