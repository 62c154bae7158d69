// Addresses of our own side, as the user told them on this computer: their e-mails count as sent.
import { remembered } from '../../../base/page/remembered.ts'

const MOST = 20

const stored = remembered<string[]>('tolvex.mailSelf', [])

const ownAddresses = (): string[] => (Array.isArray(stored.get()) ? stored.get() : [])

export const isOwnAddress = (address: string): boolean => ownAddresses().includes(address)

export function markAddress(address: string, isOwn: boolean): void {
  const others = ownAddresses().filter(other => other !== address)
  if (!address) return
  stored.set(isOwn && others.length < MOST ? [...others, address] : others)
}
