// Secrets of the user, such as the key of an account, kept by the system: whoever copies the app's files gets none.
import { execFile } from 'node:child_process'
import { PRODUCT } from '../product.ts'

export interface KeyStore {
  /** Answers what the app writes down to find the secret again; nothing where the system keeps none. */
  keep(name: string, secret: string): Promise<string | undefined>
  find(name: string, written: string): Promise<string | undefined>
}

export const systemKeys: KeyStore = {
  async keep(name, secret) {
    const written = await store(name, secret)
    // A key store may take a secret and never give it back, as on computers that a company manages.
    return written && (await find(name, written)) === secret ? written : undefined
  },
  find,
}

/** What is written down where the system finds the secret by its name. */
const BY_NAME = 'in the key store of the system'

async function store(name: string, secret: string): Promise<string | undefined> {
  if (process.platform === 'win32') {
    const hex = await run('powershell.exe', [...POWERSHELL, PROTECT], { values: { SECRET: secret } })
    return hex && Buffer.from(hex, 'hex').toString('base64')
  }
  // As input, since every user can read the arguments of a command.
  const isKept =
    process.platform === 'darwin'
      ? await run('security', ['-i'], {
          input: `add-generic-password -U -s "${PRODUCT}" -a "${name}" -X ${Buffer.from(secret).toString('hex')}\n`,
        })
      : await run('secret-tool', ['store', `--label=${PRODUCT}: ${name}`, ...attributes(name)], { input: secret })
  return isKept === undefined ? undefined : BY_NAME
}

async function find(name: string, written: string): Promise<string | undefined> {
  if (process.platform === 'win32') {
    const hex = Buffer.from(written, 'base64').toString('hex')
    return run('powershell.exe', [...POWERSHELL, REVEAL], { values: { SECRET: hex } })
  }
  if (written !== BY_NAME) return undefined
  if (process.platform === 'darwin') return run('security', ['find-generic-password', '-s', PRODUCT, '-a', name, '-w'])
  return run('secret-tool', ['lookup', ...attributes(name)])
}

const attributes = (name: string): string[] => ['application', PRODUCT, 'name', name]

const POWERSHELL = ['-NoProfile', '-NonInteractive', '-Command']
const PROTECT = 'ConvertTo-SecureString $env:SECRET -AsPlainText -Force | ConvertFrom-SecureString'
const REVEAL = `[pscredential]::new('x', (ConvertTo-SecureString $env:SECRET)).GetNetworkCredential().Password`

/** Nothing when the program is missing or fails. */
function run(
  program: string,
  options: string[],
  { values = {}, input = '' }: { values?: Record<string, string>; input?: string } = {},
): Promise<string | undefined> {
  return new Promise(resolve => {
    const settings = { env: { ...process.env, ...values }, windowsHide: true, timeout: 60_000 }
    const child = execFile(program, options, settings, (failure, output) =>
      resolve(failure ? undefined : output.replace(/\r?\n$/, '')),
    )
    // A program that is missing takes no input.
    child.stdin?.on('error', () => {}).end(input)
  })
}
