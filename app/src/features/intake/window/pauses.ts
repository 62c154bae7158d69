// Reads one document after the other, and lets the window answer in between.
import { pause } from '../../../base/kernel/window/steps.ts'

export async function eachInTurn<Item, Read>(
  items: readonly Item[],
  read: (item: Item) => Read | Promise<Read>,
): Promise<Read[]> {
  const all: Read[] = []
  for (const item of items) {
    all.push(await read(item))
    await pause()
  }
  return all
}
