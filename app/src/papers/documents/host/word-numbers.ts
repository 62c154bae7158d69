// Numbers that Word gives to headings, clauses and list items by itself. They stand nowhere in the document's text.
import { attribute, tokens } from './word-xml.ts'

interface Level {
  start: number
  format: string
  /** "%1.%2" */
  text: string
}

export interface WordNumbers {
  /** What the paragraph says of itself, in the order of its properties. */
  style(id: string): void
  level(level: number): void
  list(id: string): void
  /** The paragraph's number, once its properties were read; empty without one. */
  next(): string
}

interface Listed {
  list?: string
  level?: number
}

export function wordNumbers(numbering: string, styles: string): WordNumbers {
  const { lists, levels } = readLists(numbering)
  const ofStyle = readStyles(styles)
  const counters = new Map<string, number[]>()
  let own: Listed = {}
  let style = ''

  return {
    style(id) {
      style = id
    },
    level(level) {
      own.level = level
    },
    list(id) {
      own.list = id
    },
    next() {
      const { list = '0', level = 0 } = { ...ofStyle(style), ...own }
      own = {}
      style = ''
      // The list 0 takes a paragraph out of its style's list.
      const shapeId = lists.get(list) ?? ''
      const shape = levels.get(shapeId)
      if (!shape?.[level]) return ''
      const count = counters.get(shapeId) ?? []
      counters.set(shapeId, count)
      count[level] = (count[level] ?? shape[level].start - 1) + 1
      count.length = level + 1
      return labelOf(shape, level, count)
    },
  }
}

function labelOf(shape: readonly (Level | undefined)[], level: number, count: readonly (number | undefined)[]): string {
  const { format, text } = shape[level]!
  if (format === 'bullet') return '-'
  if (format === 'none') return ''
  return text.replace(/%(\d)/g, (_, place) => {
    const at = Number(place) - 1
    return written(count[at] ?? shape[at]?.start ?? 1, shape[at]?.format ?? 'decimal')
  })
}

const ROMAN: readonly [number, string][] = [
  [100, 'c'],
  [90, 'xc'],
  [50, 'l'],
  [40, 'xl'],
  [10, 'x'],
  [9, 'ix'],
  [5, 'v'],
  [4, 'iv'],
  [1, 'i'],
]

function written(number: number, format: string): string {
  if (format.startsWith('upper')) return written(number, format.replace('upper', 'lower')).toUpperCase()
  if (format === 'decimalZero') return String(number).padStart(2, '0')
  if (format === 'lowerLetter') return String.fromCharCode(97 + ((number - 1) % 26)).repeat(Math.ceil(number / 26))
  if (format !== 'lowerRoman') return String(number)
  let text = ''
  let rest = number
  for (const [value, sign] of ROMAN) {
    text += sign.repeat(Math.floor(rest / value))
    rest %= value
  }
  return text
}

/** Lists by their id, and the levels of the shapes that they share. */
function readLists(numbering: string): { lists: Map<string, string>; levels: Map<string, Level[]> } {
  const lists = new Map<string, string>()
  const levels = new Map<string, Level[]>()
  let [list, shape] = ['', '']
  let level: Level | undefined
  for (const { name, attributes, isEnd } of tokens(numbering)) {
    if (isEnd) continue
    const value = attribute(attributes, 'w:val')
    if (name === 'w:abstractNum') {
      shape = attribute(attributes, 'w:abstractNumId')
      levels.set(shape, [])
    } else if (name === 'w:num') list = attribute(attributes, 'w:numId')
    else if (name === 'w:abstractNumId') lists.set(list, value)
    else if (name === 'w:lvl' && shape && !list) {
      level = { start: 1, format: 'decimal', text: '' }
      levels.get(shape)![Number(attribute(attributes, 'w:ilvl'))] = level
    } else if (level && !list) {
      if (name === 'w:start') level.start = Number(value)
      if (name === 'w:numFmt') level.format = value
      if (name === 'w:lvlText') level.text = value
    }
  }
  return { lists, levels }
}

/** The list that a style puts its paragraphs in, or the one of the style that it is based on. */
function readStyles(styles: string): (id: string) => Listed {
  const listed = new Map<string, Listed & { basedOn?: string }>()
  let style: Listed & { basedOn?: string } = {}
  for (const { name, attributes, isEnd } of tokens(styles)) {
    if (isEnd) continue
    const value = attribute(attributes, 'w:val')
    if (name === 'w:style') {
      style = {}
      listed.set(attribute(attributes, 'w:styleId'), style)
    } else if (name === 'w:basedOn') style.basedOn = value
    else if (name === 'w:ilvl') style.level = Number(value)
    else if (name === 'w:numId') style.list = value
  }
  const find = (id: string, depth = 0): Listed => {
    const { basedOn, ...own } = listed.get(id) ?? {}
    return depth < 10 && basedOn ? { ...find(basedOn, depth + 1), ...own } : own
  }
  return id => find(id)
}
