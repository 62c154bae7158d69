// Two who work offline at the same time are both given the next number. Papers may bear it by then: the user chooses
// which record gets another one.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { TEAM } from './team.ts'

/** What each is called, and the action that opens it. */
const NUMBERED = {
  ncrs: ['NCR', 'ncr-edit'],
  actions: ['corrective action', 'actions-edit'],
  client: ['client item', 'client-edit'],
  audits: ['audit', 'audits-edit'],
  requests: ['inspection request', 'req-edit'],
  receiving: ['receiving inspection', 'rcv-edit'],
  coatings: ['coating report', 'coat-edit'],
  testPacks: ['test pack', 'tp-open'],
  punch: ['punch item', 'punch-edit'],
} as const

type Numbered = keyof typeof NUMBERED

/** Series that go on by themselves. Numbers that others give may repeat, such as "NC-001" of findings in two audits. */
const GIVEN_HERE = /^(AF|AUD|CA|CI|CR|IR|NCR|PL|RFI|RI|TP)-\d{3,}$/

interface Entry {
  id: string
  ref?: string
  number?: string
  title?: string
  type?: string
  origin?: string
}

const numberOf = ({ ref, number }: Entry): string => ref ?? number ?? ''

/** The client counts his own RFIs. */
const inSeries = (entry: Entry): string => [numberOf(entry), entry.type === 'RFI' && entry.origin].join()

function sameNumbers(list: Numbered): QcFlag[] {
  const [noun, open] = NUMBERED[list]
  const records: Entry[] = mine(list)
  return [...Map.groupBy(records, inSeries).values()].flatMap(same => {
    const number = numberOf(same[0]!)
    if (!GIVEN_HERE.test(number) || same.length === 1) return []
    const titles = inShort(same.flatMap(({ title }) => (title ? `“${title}”` : [])))
    const message = `${plural(same.length, noun)} have the number ${number}${titles && `: ${titles}`}. Give each its own`
    return { severity: 'medium', category: 'Numbers', message, opens: [open, same.at(-1)!.id] }
  })
}

export function installSameNumbers(): void {
  EXT.flags.push(() => (TEAM ? (Object.keys(NUMBERED) as Numbered[]).flatMap(sameNumbers) : []))
}
