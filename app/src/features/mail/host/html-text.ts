// The words of an e-mail that has no plain text. Nothing of its markup is kept or loaded, and quoted messages
// get the ">" that plain e-mails have. One way through the text, however its markup is broken.
import { decode } from 'html-entities'

const UNSEEN = ['style', 'script', 'head', 'title', 'template']
const LINE = /^(?:br|p|div|tr|li|h\d|table|ul|ol|blockquote|hr|pre|section|article|header|footer|center|dt|dd)$/
const PARAGRAPH = /^(?:p|h\d|table|ul|ol|blockquote|pre)$/

const MOST_QUOTED = 9

export function htmlText(html: string): string {
  const lines = ['']
  let depth = 0
  /** A cell has ended: the next one goes on in the same line, whatever stands in it. */
  let inRow = false
  const isNew = () => /^[> ]*$/.test(lines.at(-1)!)
  const start = () => void lines.push('> '.repeat(depth))
  for (const { words, tag, closes } of piecesOf(html)) {
    if (words) {
      const text = decode(words).replace(/\s+/g, ' ')
      lines[lines.length - 1] += isNew() || lines.at(-1)!.endsWith(' ') ? text.trimStart() : text
      if (text.trim()) inRow = false
    } else if (/^t[dh]$/.test(tag)) {
      if (!closes) continue
      while (lines.length > 1 && isNew()) lines.pop()
      lines[lines.length - 1] += ' '
      inRow = true
    } else if (LINE.test(tag) && !(inRow && tag !== 'tr')) {
      inRow = false
      if (tag === 'blockquote') depth = Math.min(MOST_QUOTED, Math.max(0, depth + (closes ? -1 : 1)))
      if (tag === 'br' || !isNew()) start()
      else lines[lines.length - 1] = '> '.repeat(depth)
      if (closes && PARAGRAPH.test(tag) && lines.length > 1) start()
    }
  }
  return lines
    .map(line => line.trimEnd())
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}

interface Piece {
  words: string
  tag: string
  closes: boolean
}

function* piecesOf(html: string): Generator<Piece> {
  const small = html.toLowerCase()
  for (let at = 0; at < html.length; ) {
    const opens = html.indexOf('<', at)
    if (opens !== at || !/[a-z/!?]/.test(small.charAt(at + 1))) {
      const next = opens === at ? html.indexOf('<', at + 1) : opens
      const end = next < 0 ? html.length : next
      yield { words: html.slice(at, end), tag: '', closes: false }
      at = end
      continue
    }
    const isComment = html.startsWith('<!--', at)
    const end = html.indexOf(isComment ? '-->' : '>', at)
    if (end < 0) return
    const [, slash, tag = ''] = isComment ? [] : (/^<(\/?)([a-z]+\d?)/.exec(small.slice(at, at + 20)) ?? [])
    at = end + (isComment ? 3 : 1)
    if (UNSEEN.includes(tag) && !slash) {
      const close = small.indexOf(`</${tag}`, at)
      if (close < 0) return
      at = close
    } else if (tag) yield { words: '', tag, closes: slash === '/' }
  }
}
