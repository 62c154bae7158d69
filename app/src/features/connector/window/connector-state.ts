// How the connector stands, as the host told last.
import { askHost, onNotice } from '../../../base/kernel/window/host.ts'
import { render, view } from '../../../base/kernel/window/screen.ts'
import type { ConnectorStatus } from '../common/channels.ts'

export const SCREEN = 'ai'

/** Nothing before the host's first answer. */
export let connector: ConnectorStatus | undefined

export function takeStatus(status: ConnectorStatus): void {
  connector = status
  if (view === SCREEN) render()
}

let isAsked = false

export function askStatus(): void {
  if (isAsked) return
  isAsked = true
  void askHost('ai:status').then(takeStatus)
}

export const installState = (): void => onNotice('ai:status', takeStatus)
