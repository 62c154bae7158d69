// Updates: found at the maker's service, taken only with a valid signature, and installed when the user says so.
// Whatever goes wrong on the way, the running version stays.
import { createHash, randomBytes, verify } from 'node:crypto'
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { arch, release, type } from 'node:os'
import { join } from 'node:path'
import { asJson, writePieces, writeWhole } from '../../../base/kernel/host/files.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { endBridges } from '../../connector/host/bridges.ts'
import { readLink } from '../../sharing/host/team-link.ts'
import type { UpdateStatus } from '../common/channels.ts'
import { isNewer, type Release, releaseMessage } from '../common/release.ts'
import { download } from './download.ts'
import { installerIn } from './installer-in-zip.ts'
import { cleanUp, completeTickets, type Kept, readKept, type SignedRelease } from './kept.ts'
import { ask, NoConnection } from './service.ts'

/** As the service offers it. */
interface Offer extends SignedRelease {
  url: string
  targeted?: unknown
}

export interface Updates {
  status(): UpdateStatus
  check(): Promise<UpdateStatus>
  install(): Promise<void>
  setAuto(on: boolean): void
  /** Who asks, as every question to the service says. */
  about(): { installId: string; os: string; teamMode: boolean }
}

const FIRST_CHECK_MS = 15_000
const CHECK_EVERY_MS = 6 * 3_600_000

const NOT_SIGNED = 'The update was not signed by Tolvex, so it was not downloaded.'
const DAMAGED = 'The downloaded update did not match its checksum. It will be retried.'

export function updates({ folder, version, desktop, window, log }: Host, releaseKey: string): Updates {
  const place = join(folder, 'updates')
  const file = join(folder, 'update.json')
  const zipOf = (newer: string) => join(place, `Tolvex-ZOD-${newer}.zip`)
  let kept = readKept(file)
  if (!kept.installId) remember({ installId: randomBytes(12).toString('base64url'), auto: true })
  if (kept.ready && !isNewer(kept.ready.version, version)) remember({ ready: undefined })
  cleanUp(place, version)

  let now: Pick<UpdateStatus, 'phase' | 'available' | 'progress' | 'error' | 'ready'> = {
    ...{ phase: 'idle', available: null, progress: 0, error: '', ready: null },
  }
  const status = (): UpdateStatus => ({
    ...now,
    version,
    lastCheck: kept.lastCheck ?? null,
    auto: kept.auto !== false,
    tickets: kept.tickets ?? [],
  })

  function remember(change: Partial<Kept>): void {
    kept = { ...kept, ...change }
    try {
      mkdirSync(folder, { recursive: true })
      writeWhole(file, asJson(kept))
    } catch (failure) {
      log(`update state write failed: ${(failure as Error).message}`)
    }
  }

  function show(change: Partial<typeof now> = {}): void {
    now = { ...now, ...change }
    window.notify('update:status', status())
  }

  const about = () => ({
    installId: kept.installId,
    os: [type(), release(), arch()].join(' '),
    teamMode: readLink(folder) !== undefined,
  })

  const isSigned = (offer: Release & { signature2?: string }): boolean => {
    try {
      const signature = Buffer.from(offer.signature2 ?? '', 'base64url')
      return verify(null, Buffer.from(releaseMessage(offer)), releaseKey, signature)
    } catch {
      return false
    }
  }

  /** One at a time: two would write one file. */
  let taking: Promise<void> | undefined

  async function check(): Promise<UpdateStatus> {
    if (!taking) show({ phase: 'checking', error: '' })
    try {
      const { update, tickets } = await ask<{ update?: Offer; tickets?: unknown }>('app/check', {
        ...about(),
        version,
      })
      remember({ lastCheck: new Date().toISOString(), tickets: completeTickets(tickets) })
      if (taking) show()
      else {
        taking = take(update).finally(() => {
          taking = undefined
        })
        await taking
      }
    } catch (failure) {
      const { message } = failure as Error
      log(`update check: ${message}`)
      const error =
        failure instanceof NoConnection ? 'No internet connection — updates will be checked next time.' : message
      if (!taking) show({ phase: 'error', error })
    }
    return status()
  }

  async function take(offer: Offer | undefined): Promise<void> {
    if (!offer || !isNewer(offer.version, version)) return show({ phase: 'current', available: null })
    const { version: newer, notes = '', size, sha512, signature2, targeted, url } = offer
    show({ available: { version: newer, notes, size, targeted } })
    if (!isSigned(offer)) {
      log(`update signature check failed for ${newer}`)
      throw new Error(NOT_SIGNED)
    }
    const zip = zipOf(newer)
    const { ready } = kept
    const isHere = ready?.version === newer && ready.sha512 === sha512 && existsSync(ready.exe) && existsSync(zip)
    if (!isHere) {
      show({ phase: 'downloading', progress: 0 })
      await fetchZip(url, zip, offer)
      try {
        const exe = await unpack(await readFile(zip))
        remember({ ready: { version: newer, notes, size, sha512, signature2, exe } })
      } catch (failure) {
        // Of no use, it would only fill the disk.
        rmSync(zip, { force: true })
        throw failure
      }
    }
    show({ phase: 'ready', ready: { version: newer, notes } })
  }

  async function fetchZip(url: string, zip: string, { sha512, size }: Offer): Promise<void> {
    mkdirSync(place, { recursive: true })
    const part = `${zip}.part`
    const got = await download(url, part, progress => show({ progress }))
    if (got.sha512 !== sha512 || got.size !== size) {
      rmSync(part, { force: true })
      throw new Error(DAMAGED)
    }
    renameSync(part, zip)
  }

  /** Answers the installer's path. */
  async function unpack(zip: Buffer): Promise<string> {
    const { name, content } = await installerIn(zip)
    const exe = join(place, name)
    await writePieces(exe, [content])
    return exe
  }

  async function install(): Promise<void> {
    const { ready } = kept
    const zip = ready && zipOf(ready.version)
    if (!ready || !existsSync(ready.exe) || !existsSync(zip!)) throw new Error('No update ready to install')
    // What runs is what was signed, whatever has happened to the files since.
    const content = await readFile(zip!)
    if (!isSigned(ready) || createHash('sha512').update(content).digest('base64') !== ready.sha512) {
      rmSync(zip!, { force: true })
      remember({ ready: undefined })
      show({ phase: 'error', error: DAMAGED, ready: null })
      throw new Error(DAMAGED)
    }
    const exe = await unpack(content)
    await endBridges(folder)
    try {
      await desktop.startProgram(exe, ['/S', '--updated', '--force-run'])
    } catch (failure) {
      throw new Error(`Could not start the update: ${(failure as Error).message}`)
    }
    desktop.quit()
  }

  const checkByItself = () => {
    if (!process.env.QC_NO_NET && kept.auto !== false) void check()
  }
  setTimeout(checkByItself, FIRST_CHECK_MS).unref()
  setInterval(checkByItself, CHECK_EVERY_MS).unref()

  return {
    status,
    check,
    install,
    about,
    setAuto(auto) {
      remember({ auto })
      show()
    },
  }
}
