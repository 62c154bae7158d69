// Has the user's own AI account read a scanned isometric. Its key goes to the key store of the system; where there is
// none, it is forgotten when the app closes.
import { existsSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Payload } from '../../../base/desktop/common/bridge.ts'
import type { KeyStore } from '../../../base/desktop/key-store.ts'
import { asJson, readJson, writeWhole } from '../../../base/kernel/host/files.ts'
import { parseAnswer, promptFor } from '../common/ai-answer.ts'
import type { AiReading, AssistChange, AssistStatus, BuilderChannels } from '../common/channels.ts'
import { askProvider, PROVIDERS, type ProviderKey } from './ai-providers.ts'

interface Stored {
  provider: ProviderKey
  /** Empty: the provider's usual one. */
  model: string
  /** What finds the key in the system's key store; empty when there is none. */
  keyEnc: string
}

interface AiAssist {
  status(): AssistStatus
  configure(change: AssistChange): Promise<AssistStatus>
  read: (...picture: Payload<BuilderChannels['wm:assist:read']>) => Promise<AiReading>
}

/** `address` takes the place of the provider's own. */
export function aiAssist(folder: string, keys: KeyStore, address?: string): AiAssist {
  const file = join(folder, 'ai-assist.json')
  const stored: Stored = { provider: 'anthropic', model: '', keyEnc: '', ...readStored(file) }
  if (!isProvider(stored.provider)) stored.provider = 'anthropic'
  /** Where the system keeps none. */
  let held = ''

  const model = () => stored.model || PROVIDERS[stored.provider].model

  const status = (): AssistStatus => ({
    provider: stored.provider,
    model: model(),
    hasKey: held !== '' || stored.keyEnc !== '',
    providers: Object.entries(PROVIDERS).map(([key, { name, model }]) => ({ key, name, model })),
  })

  const nameOf = (provider: string): string => `weld map AI ${provider}`

  return {
    status,
    async configure({ provider = '', model, key = '', clearKey }) {
      const isOther = isProvider(provider) && provider !== stored.provider
      if (isProvider(provider)) stored.provider = provider
      if (model !== undefined) stored.model = model.trim()
      // One provider's key is nothing for the other.
      if (clearKey || isOther || key.trim()) {
        held = key.trim()
        stored.keyEnc = (held && (await keys.keep(nameOf(stored.provider), held))) || ''
        if (stored.keyEnc) held = ''
      }
      mkdirSync(folder, { recursive: true })
      writeWhole(file, asJson(stored))
      return status()
    },
    async read({ pngBase64, width, height }) {
      const { provider, keyEnc } = stored
      const key = held || ((await keys.find(nameOf(provider), keyEnc)) ?? plainKey(keyEnc))
      if (!key) throw new Error('No AI key is saved. Add your own Claude or OpenAI key on the AI page first.')
      const question = { model: model(), key, prompt: promptFor(width, height), png: pngBase64, address }
      return parseAnswer(await askProvider(provider, question), width, height)
    },
  }
}

/** Earlier versions wrote it so where the system kept none. */
function plainKey(written: string): string {
  const text = Buffer.from(written, 'base64').toString()
  return /^[!-~]{8,}$/.test(text) ? text : ''
}

const isProvider = (name: string): name is ProviderKey => Object.hasOwn(PROVIDERS, name)

function readStored(file: string): Partial<Stored> {
  try {
    return existsSync(file) ? (readJson(file) as Partial<Stored>) : {}
  } catch {
    return {}
  }
}
