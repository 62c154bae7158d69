// The elements of a part of a Word file, one after the other.

export interface Token {
  name: string
  attributes: string
  isEnd: boolean
  /** The text of a `w:t`. */
  content: string
}

const TOKEN = /<(\/?)([\w:]+)([^<>]*?)(\/?)>(?:(?<=<w:t(?:\s[^<>]*)?>)([^<]*))?/g

export function* tokens(xml: string): Generator<Token> {
  for (const [, end, name = '', attributes = '', isWhole, content = ''] of xml.matchAll(TOKEN)) {
    yield { name, attributes, isEnd: end === '/', content: unescaped(content) }
    if (isWhole) yield { name, attributes: '', isEnd: true, content: '' }
  }
}

export const attribute = (attributes: string, name: string): string =>
  unescaped(new RegExp(`(?<![\\w:])${name}="([^"]*)"`).exec(attributes)?.[1] ?? '')

const NAMED: Readonly<Record<string, string>> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }

export const unescaped = (text: string): string =>
  text.replace(/&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi, (whole, decimal, hex, name) => {
    const code = decimal ? Number(decimal) : hex ? Number.parseInt(hex, 16) : undefined
    return code === undefined ? (NAMED[name] ?? whole) : code <= 0x10ffff ? String.fromCodePoint(code) : ''
  })
