// Hands out numbered things by what they cost, the cheapest first (a binary heap).

export class CheapestFirst {
  /**
   * One entry has the same index in both arrays. Those below entry i are at 2i + 1 and 2i + 2, and
   * none costs less than the one above it.
   */
  #costs: number[] = []
  #things: number[] = []

  get size(): number {
    return this.#things.length
  }

  push(cost: number, thing: number): void {
    let at = this.#things.length
    while (at > 0) {
      const above = (at - 1) >> 1
      if (this.#costs[above]! <= cost) break
      this.#put(at, this.#costs[above]!, this.#things[above]!)
      at = above
    }
    this.#put(at, cost, thing)
  }

  /**
   * Takes the last entry off and sinks it from the top, past cheaper ones. When empty it gives
   * undefined despite its type, so callers look at size first.
   */
  pop(): number {
    const first = this.#things[0]!
    const cost = this.#costs.pop()!
    const thing = this.#things.pop()!
    const size = this.#things.length
    if (!size) return first
    let at = 0
    for (;;) {
      let below = 2 * at + 1
      if (below + 1 < size && this.#costs[below + 1]! < this.#costs[below]!) below++
      if (below >= size || this.#costs[below]! >= cost) break
      this.#put(at, this.#costs[below]!, this.#things[below]!)
      at = below
    }
    this.#put(at, cost, thing)
    return first
  }

  #put(at: number, cost: number, thing: number): void {
    this.#costs[at] = cost
    this.#things[at] = thing
  }
}
