// `npm run package -- --release`: the folder for Windows as an installer, in the zip that the app's updates expect, and
// beside it what the update service offers, signed. TOLVEX_RELEASE_KEY names the file of the private key, which
// `openssl genpkey -algorithm ed25519` makes, and which belongs on no server. It needs makensis (on Debian: nsis).
import { execFileSync } from 'node:child_process'
import { createHash, createPrivateKey, createPublicKey, type KeyObject, sign } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { zipSync } from 'fflate'
import { PRODUCT } from '../app/src/base/product.ts'
import { releaseMessage } from '../app/src/features/support/common/release.ts'
import { RELEASE_KEY } from '../app/src/features/support/host/release-key.ts'

/** Before the minutes of packing: nobody could install what another key has signed. */
export function readReleaseKey(): KeyObject {
  const file = process.env.TOLVEX_RELEASE_KEY
  if (!file) return stop('Name the file of the private release key in TOLVEX_RELEASE_KEY.')
  const key = createPrivateKey(readFileSync(file))
  const publicKey = createPublicKey(key).export({ type: 'spki', format: 'pem' }) as string
  if (publicKey.trim() !== RELEASE_KEY.trim())
    return stop(`The app takes updates of another key. Put this one into ${KEY_FILE} first:\n${publicKey}`)
  return key
}

const KEY_FILE = 'app/src/features/support/host/release-key.ts'

function stop(reason: string): never {
  console.error(reason)
  process.exit(1)
}

/** Answers the zip, and the offer beside it. */
export function writeRelease(folder: string, version: string, key: KeyObject): string[] {
  const setup = join(folder, '..', `${PRODUCT} Setup ${version}.exe`)
  const settings = [`-DVERSION=${version}`, `-DFROM=${folder}`, `-DTO=${setup}`]
  execFileSync('makensis', ['-V2', ...settings, join(import.meta.dirname, 'installer.nsi')], { stdio: 'inherit' })
  const zip = join(folder, '..', `Tolvex-ZOD-${version}.zip`)
  // The installer is packed already.
  const content = zipSync({ [basename(setup)]: readFileSync(setup) }, { level: 0 })
  writeFileSync(zip, content)
  const release = { version, sha512: createHash('sha512').update(content).digest('base64'), size: content.length }
  const signature2 = sign(null, Buffer.from(releaseMessage(release)), key).toString('base64url')
  const offer = zip.replace(/zip$/, 'json')
  writeFileSync(offer, JSON.stringify({ ...release, signature2, url: basename(zip), notes: '' }, null, 2))
  return [zip, offer]
}
