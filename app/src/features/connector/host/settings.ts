// Whether assistants may connect, how they reach the app, and their access keys. Of a key only its hash is kept.
import { createHash, randomBytes } from 'node:crypto'
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { asJson, readJson, writeWhole } from '../../../base/kernel/host/files.ts'
import { type Connection, type ConnectorChoices, KEY_ROLES } from '../common/channels.ts'

export interface AccessKey extends Connection {
  id: string
  hash: string
  created: string
  lastUsed?: string
  revoked?: true
}

export interface ConnectorSettings extends ConnectorChoices {
  keys: AccessKey[]
}

const UNSET: ConnectorSettings = { enabled: false, port: 47_860, network: false, keys: [] }

const fileIn = (folder: string): string => join(folder, 'ai-connector.json')

export function readSettings(folder: string): ConnectorSettings {
  try {
    const found = readJson(fileIn(folder)) as Partial<ConnectorSettings>
    const { port = UNSET.port, keys = UNSET.keys } = found
    return { ...UNSET, ...found, port: isPort(port) ? port : UNSET.port, keys: Array.isArray(keys) ? keys : [] }
  } catch {
    return { ...UNSET }
  }
}

export function writeSettings(folder: string, settings: ConnectorSettings): void {
  mkdirSync(folder, { recursive: true })
  writeWhole(fileIn(folder), asJson(settings))
}

/** Those below belong to the system. */
export const isPort = (port: unknown): port is number =>
  Number.isInteger(port) && (port as number) >= 1024 && (port as number) <= 65_535

export const hash = (text: string): string => createHash('sha256').update(text).digest('hex')

export function newKey({ name, role, canDraft }: Connection): { key: string; record: AccessKey } {
  const key = `tolvex_${randomBytes(24).toString('base64url')}`
  const known = KEY_ROLES.includes(role) ? role : 'viewer'
  const record = {
    id: randomBytes(6).toString('hex'),
    name: name.trim().slice(0, 60) || 'AI connection',
    role: known,
    canDraft: canDraft && known !== 'viewer',
    hash: hash(key),
    created: new Date().toISOString().slice(0, 10),
  }
  return { key, record }
}
