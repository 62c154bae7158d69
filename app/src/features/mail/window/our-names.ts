// Under which names our own company writes, so that what we raised ourselves counts as ours.
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { addressIn } from '../common/messages.ts'
import { isOwnAddress } from './own-addresses.ts'

/** The project's setting: several are parted by commas. */
const ourNames = (): string[] =>
  (proj().settings.ourNames ?? '')
    .split(',')
    .map(name => name.trim().toLowerCase())
    .filter(Boolean)

export function isOurs(sender: string): boolean {
  const text = sender.trim().toLowerCase()
  return text === 'us' || isOwnAddress(addressIn(text)) || ourNames().some(name => text.includes(name))
}

export const ourNamesField = (): Html =>
  html`<label>Our company writes as <input data-input="our-names" value="${proj().settings.ourNames ?? ''}" placeholder="e.g. Sample Piping" autocomplete="off"></label>`

export function installOurNames(): void {
  EXT.inputs['our-names'] = field => {
    proj().settings.ourNames = field.value
    persist(proj())
  }
}
