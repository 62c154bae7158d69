// What the app remembers about updates and tickets from one start to the next.
import { existsSync, readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { readJson } from '../../../base/kernel/host/files.ts'
import type { SupportTicket, TicketMessage } from '../common/channels.ts'
import { isNewer, type Release } from '../common/release.ts'

/** A release with what proves that it is the maker's. */
export interface SignedRelease extends Release {
  notes: string
  signature2: string
}

export interface Kept {
  installId: string
  auto: boolean
  lastCheck?: string
  tickets?: SupportTicket[]
  /** Downloaded and unpacked. */
  ready?: SignedRelease & { exe: string }
}

export function readKept(file: string): Kept {
  try {
    const kept: Kept = Object(readJson(file))
    return { ...kept, tickets: completeTickets(kept.tickets) }
  } catch {
    return { installId: '', auto: true }
  }
}

/** Every screen looks whether support has answered: what the service leaves out must not stop any. */
export function completeTickets(tickets: unknown): SupportTicket[] {
  const records = <Item>(list: unknown): Partial<Item>[] =>
    Array.isArray(list) ? list.filter(one => one instanceof Object) : []
  return records<SupportTicket>(tickets).map(ticket => ({
    ...{ ref: '', status: 'open', createdAt: '', description: '' },
    ...ticket,
    messages: records<TicketMessage>(ticket.messages).map(message => ({
      ...{ id: '', author: '', createdAt: '', body: '' },
      ...message,
    })),
  }))
}

/** Releases that were installed since. */
export function cleanUp(place: string, version: string): void {
  if (!existsSync(place)) return
  for (const name of readdirSync(place)) {
    const found = /\d+\.\d+\.\d+/.exec(name)?.[0]
    if (found && !isNewer(found, version)) rmSync(join(place, name), { force: true })
  }
}
