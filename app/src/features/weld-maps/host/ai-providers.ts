// The AI providers that can read a picture of an isometric, with an account of the user's own.
import { request as requestPlain } from 'node:http'
import { request } from 'node:https'
import { text } from 'node:stream/consumers'

/**
 * What sets one provider apart. `askProvider` joins the address and the path, sends what `headers`
 * and `body` give, and hands the parsed reply to `answer`.
 */
interface Provider {
  name: string
  /** The model, unless the user names another. */
  model: string
  address: string
  path: string
  headers(key: string): Record<string, string>
  /**
   * `png` is bare base64 without a `data:` prefix; each provider wraps it in the form its service
   * wants.
   */
  body(model: string, prompt: string, png: string): object
  /** The text of its answer. */
  answer(given: never): string
}

/**
 * Checked with `satisfies` instead of being typed as a Record, so the keys stay literal and
 * `ProviderKey` is exactly these names.
 */
export const PROVIDERS = {
  anthropic: {
    name: 'Anthropic (Claude)',
    model: 'claude-sonnet-5-5',
    address: 'https://api.anthropic.com',
    path: '/v1/messages',
    headers: key => ({ 'x-api-key': key, 'anthropic-version': '2023-06-01' }),
    body: (model, prompt, data) => ({
      model,
      max_tokens: 8000,
      messages: [
        {
          role: 'user',
          content: [
            { type: 'image', source: { type: 'base64', media_type: 'image/png', data } },
            { type: 'text', text: prompt },
          ],
        },
      ],
    }),
    // The reply is a list of blocks. Texts are joined in their order and other kinds add nothing,
    // so the texts 'ab' and 'c' give 'abc'; a reply without content gives an empty string.
    answer: ({ content }: { content?: { type: string; text?: string }[] }) =>
      (content ?? []).map(({ type, text = '' }) => (type === 'text' ? text : '')).join(''),
  },
  openai: {
    name: 'OpenAI',
    model: 'gpt-4o',
    address: 'https://api.openai.com',
    path: '/v1/chat/completions',
    headers: key => ({ Authorization: `Bearer ${key}` }),
    body: (model, prompt, data) => ({
      model,
      response_format: { type: 'json_object' },
      messages: [
        {
          role: 'user',
          content: [
            { type: 'text', text: prompt },
            { type: 'image_url', image_url: { url: `data:image/png;base64,${data}`, detail: 'high' } },
          ],
        },
      ],
    }),
    // Only the first choice counts. Whatever is missing on the way to its text gives an empty
    // string instead of an exception.
    answer: ({ choices }: { choices?: { message?: { content?: string } }[] }) => choices?.[0]?.message?.content ?? '',
  },
} satisfies Record<string, Provider>

export type ProviderKey = keyof typeof PROVIDERS

interface Question {
  model: string
  key: string
  prompt: string
  png: string
  /** In place of the provider's own. */
  address?: string
}

export async function askProvider(which: ProviderKey, { model, key, prompt, png, address }: Question): Promise<string> {
  const provider: Provider = PROVIDERS[which]
  const url = new URL(provider.path, address ?? provider.address)
  const { status, json } = await post(url, provider.headers(key), JSON.stringify(provider.body(model, prompt, png)))
  if (status < 400) return provider.answer(json as never)
  // A failure without an `error` object leaves both undefined, and the message falls back to the
  // status.
  const { message, type } = (json as { error?: { message?: string; type?: string } }).error ?? {}
  // Some repeat the key that they refuse.
  throw new Error((message || type || `The AI service answered ${status}`).replaceAll(key, '…'))
}

/** Without a sign of life. */
const IDLE_MS = 120_000

function post(url: URL, headers: Record<string, string>, body: string): Promise<{ status: number; json: object }> {
  return new Promise((resolve, reject) => {
    // Both providers' own addresses are https; plain http comes into play only for an address that
    // asks for it.
    const send = url.protocol === 'https:' ? request : requestPlain
    const options = {
      method: 'POST',
      timeout: IDLE_MS,
      headers: { ...headers, 'Content-Type': 'application/json', 'Content-Length': Buffer.byteLength(body) },
    }
    // Resolves once the whole body has been read, so a connection that breaks halfway rejects.
    const sent = send(url, options, response => {
      text(response).then(answer => resolve({ status: response.statusCode ?? 0, json: jsonOf(answer) }), reject)
    })
    // The event alone ends nothing. Destroying the request with an error is what rejects the
    // promise.
    sent.on('timeout', () => sent.destroy(new Error('The AI service took too long to answer')))
    sent.on('error', reject)
    sent.end(body)
  })
}

/** Whatever else comes is as good as no answer. */
function jsonOf(answer: string): object {
  try {
    // `Object` turns a bare `null` into an empty object, so callers can read properties without a
    // check.
    return Object(JSON.parse(answer))
  } catch {
    return {}
  }
}
