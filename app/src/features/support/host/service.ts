// The maker's update and support service: JSON over HTTPS.
import { setGlobalProxyFromEnv } from 'node:http'
import { getCACertificates, setDefaultCACertificates } from 'node:tls'
import { UPDATE_SERVICE } from '../../../base/product.ts'

const base = (): string => `${(process.env.TOLVEX_API || UPDATE_SERVICE).replace(/\/+$/, '')}/`

/** Nobody answered, for whatever reason. */
export class NoConnection extends Error {}

/** Companies look into encrypted traffic with a certificate of their own, and let it out through a proxy. */
function useSystemSettings(): void {
  if (isSet) return
  isSet = true
  setDefaultCACertificates([...getCACertificates(), ...getCACertificates('system')])
  const { no_proxy, NO_PROXY = no_proxy, ...others } = process.env
  // The app talks to its own windows as well.
  setGlobalProxyFromEnv({ ...others, no_proxy: ['localhost', '127.0.0.1', NO_PROXY].filter(Boolean).join() })
}

let isSet = false

/** An address of the service may be relative. */
export async function get(address: string, seconds: number, options: RequestInit = {}): Promise<Response> {
  useSystemSettings()
  try {
    return await fetch(new URL(address, base()), { ...options, signal: AbortSignal.timeout(seconds * 1000) })
  } catch (failure) {
    throw explained(failure as Error)
  }
}

const CERTIFICATE = /CERT|SIGNATURE|ERR_TLS|ERR_SSL|UNABLE_TO/

export function explained(failure: Error): Error {
  const { code = '', message = '' } = (failure.cause ?? {}) as NodeJS.ErrnoException
  // Behind the reason stands what a developer could try.
  if (CERTIFICATE.test(code)) return new Error(`The connection is not safe: ${message.split(';')[0]}`)
  return new NoConnection('No internet connection. Try again later.', { cause: failure })
}

/** Fails unless the service itself has answered. */
export async function ask<Answer>(route: string, question: object): Promise<Answer> {
  const { answer, status } = await post(route, question)
  if (!answer) throw new Error(`Server error ${status}`)
  return answer as Answer
}

/** What needs no answer may have an empty one. */
export async function tell(route: string, event: object): Promise<void> {
  const { text, answer, status } = await post(route, event)
  if (text.trim() && !answer) throw new Error(`Server error ${status}`)
}

async function post(route: string, body: object): Promise<{ text: string; answer?: object; status: number }> {
  const headers = { 'Content-Type': 'application/json' }
  const response = await get(route, 20, { method: 'POST', headers, body: JSON.stringify(body) })
  const text = await response.text().catch(failure => Promise.reject(explained(failure)))
  const answer = readObject(text)
  const { ok, status } = response
  if (ok) return { text, answer, status }
  // The page with which a proxy blocks the way is no sentence.
  const words = text.trim().startsWith('<') ? '' : text.slice(0, 200)
  throw new Error((answer ? (answer as { error?: string }).error : words) || `Server error ${status}`)
}

function readObject(text: string): object | undefined {
  try {
    const answer = JSON.parse(text)
    return answer instanceof Object ? answer : undefined
  } catch {
    return undefined
  }
}
