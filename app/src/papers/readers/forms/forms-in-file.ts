// One file may hold the certificates of twenty welders, or a procedure with the records behind it. Each form is read by
// itself: the stamp of one welder must not stand beside the ranges of another.
import { titleKind } from '../kinds/titles.ts'
import { parsePQR } from './pqr.ts'
import { parseWPQ } from './wpq.ts'
import { parseWPS } from './wps.ts'

export interface FormInFile {
  text: string
  /** Where it begins, from 1. */
  page: number
}

/** What tells two forms apart; a part that a page does not name may be that of the page before. */
type Names = readonly string[]

const LINES_OF_TITLE = 6

export type KindOfForm = 'wps' | 'pqr' | 'wpq'

/** That of a record behind a procedure is no kind of its own. */
const TITLES: Record<KindOfForm, string> = { wps: 'wps', pqr: '', wpq: 'wpq' }

const isAtTop = (number: string, page: string): boolean =>
  page.trim().split('\n', LINES_OF_TITLE).join('\n').includes(number)

const NAMES_ON: Record<KindOfForm, (page: string) => Names> = {
  wps(page) {
    const { number, process } = parseWPS(page)
    return [process && isAtTop(number, page) ? number : '']
  },
  pqr(page) {
    const { number, processes } = parsePQR(page)
    return [processes.length > 0 && isAtTop(number, page) ? number : '']
  },
  wpq(page) {
    const { stamp, name, wpqNo, quals } = parseWPQ(page)
    const isForm = quals.length > 0 && (stamp || name)
    return isForm ? [stamp, name, wpqNo, quals.map(({ process }) => process).join()] : []
  },
}

/** Two forms may share a page, each below its title. */
function partsOf(page: string, kind: KindOfForm): string[] {
  const lines = page.split('\n')
  const titles = [...lines.keys()].filter(at => titleKind([lines[at]!.trim().toUpperCase()]) === kind)
  const starts = titles.filter((at, index) => index > 0 && at - titles[index - 1]! > LINES_OF_TITLE)
  return [0, ...starts].map((start, index) => lines.slice(start, starts[index]).join('\n'))
}

export function formsIn(text: unknown, kind: KindOfForm): FormInFile[] {
  const whole = String(text ?? '')
  const pages = whole.split('\f').flatMap((page, at) => partsOf(page, kind).map(part => ({ text: part, page: at + 1 })))
  if (pages.length === 1) return [{ text: whole, page: 1 }]
  const forms: (FormInFile & { names: Names })[] = []
  let isOther = false
  for (const { text: page, page: place } of pages) {
    const title = titleKind(page.trim().toUpperCase().split('\n', LINES_OF_TITLE))
    const names = NAMES_ON[kind](page)
    const last = forms.at(-1)
    const isNew =
      last !== undefined && names.some((name, part) => name && last.names[part] && name !== last.names[part])
    if (title === TITLES[kind] || (title === undefined && isNew)) isOther = false
    // The record that supports a procedure names it as well.
    else if (title !== undefined && ['', 'wps', 'wpq'].includes(title)) isOther = true
    if (isOther) continue
    if (last && !isNew) {
      last.text += `\f${page}`
      last.names = Array.from({ length: 4 }, (_, part) => last.names[part] || names[part] || '')
    } else forms.push({ text: page, page: place, names })
  }
  return forms.length > 0 ? forms : [{ text: whole, page: 1 }]
}
