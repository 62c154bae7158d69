// Construction schedules as planning programs write them: Primavera's own text format, XML, and lists.
import { readFileSync } from 'node:fs'
import { basename } from 'node:path'
import { plainText } from '../../../papers/documents/host/plain-text.ts'
import type { ReadSchedule } from '../common/channels.ts'
import { readList } from './schedule-list.ts'
import { readXml } from './schedule-xml.ts'
import { readXer } from './xer.ts'

export const readSchedule = (path: string): ReadSchedule => parseSchedule(basename(path), plainText(readFileSync(path)))

/** Without an activity when the text is no schedule. */
export function parseSchedule(name: string, text: string): ReadSchedule {
  if (/\.xer$/i.test(name) || /^ERMHDR/m.test(text)) return readXer(text)
  return /<Project[\s>]|<APIBusinessObjects/.test(text) ? readXml(text) : readList(text)
}
