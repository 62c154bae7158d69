// Sends a turnover book to the host, which joins it.
import type { WrittenJson } from '../../desktop/common/bridge.ts'
import { askHostToWrite } from '../../kernel/window/host.ts'
import { pause } from '../../kernel/window/steps.ts'
import type { BuiltBook, TurnoverBook } from '../common/channels.ts'

/** Nothing when the user cancels. */
export async function buildBook(book: TurnoverBook): Promise<BuiltBook | null> {
  const texts: string[] = []
  const plan = JSON.stringify(book, (key, value) => (key === 'html' && value ? texts.push(value) - 1 : value))
  const pages: WrittenJson = []
  const lengths: number[] = []
  for (const text of texts) {
    const before = pages.length
    for await (const piece of encoded(text)) pages.push(piece)
    lengths.push(pages.slice(before).reduce((sum, { length }) => sum + length, 0))
  }
  const first = new TextEncoder().encode(JSON.stringify({ plan, lengths }))
  return askHostToWrite('turnover:build', [first, ...pages], first.length)
}

const AT_ONCE = 500_000

/** Between two pieces keys and clicks get through. */
async function* encoded(text: string): AsyncGenerator<WrittenJson[number]> {
  for (let at = 0; at < text.length; ) {
    // No sign is cut in two.
    const isCut = /[\ud800-\udbff]/.test(text.charAt(at + AT_ONCE - 1))
    const end = at + AT_ONCE - Number(isCut)
    yield new TextEncoder().encode(text.slice(at, end))
    at = end
    await pause()
  }
}
