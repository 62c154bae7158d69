// Which team this computer belongs to, and as which member.
import { renameSync, rmSync, type Stats, statSync } from 'node:fs'
import { stat } from 'node:fs/promises'
import { hostname } from 'node:os'
import { join } from 'node:path'
import type { Role } from '../../../base/kernel/common/roles.ts'
import { readJson, writeWhole } from '../../../base/kernel/host/files.ts'
import { answered } from '../../../base/kernel/host/silent-folder.ts'
import { SNAPSHOT } from './file-contents.ts'

export interface TeamLink {
  /** The team folder. */
  dir: string
  memberId: string
  /** Under which this computer writes its changes: no file has two writers. */
  author: string
  /** By the computer's name, of those where this folder was before. */
  authors?: Record<string, string>
  name: string
  /** A copied user-data folder must not write another computer's change file. It has neither this name… */
  computer: string
  /** …nor this mark of the folder. A name alone tells little: some computers get another one in each network. */
  place: string
  /** The member's role. On another computer, with a copy of this folder, the user goes on as that. */
  role: Role
  /** When the team began: another one may lie in the same place later. */
  team?: string
  /** The latest time of any change that this computer has met. */
  seen: number
  /** The time of the last own change that the folder has. */
  sent: number
}

export function thisComputer(folder: string): Pick<TeamLink, 'computer' | 'place'> {
  const { ino, birthtimeMs } = statSync(folder)
  return { computer: hostname(), place: `${ino}:${birthtimeMs}` }
}

const linkIn = (folder: string): string => join(folder, 'team.json')

const formerLinkIn = (folder: string): string => join(folder, 'team-left.json')

/** Nothing while this computer works on its own. */
export const readLink = (folder: string): TeamLink | undefined => linkFrom(linkIn(folder))

function linkFrom(file: string): TeamLink | undefined {
  try {
    const link = readJson(file) as Partial<TeamLink>
    if (!link.dir || !link.memberId) return undefined
    return {
      author: link.memberId,
      name: 'Unnamed',
      role: 'inspector',
      computer: hostname(),
      place: '',
      seen: 0,
      sent: 0,
      ...link,
    } as TeamLink
  } catch {
    return undefined
  }
}

export const writeLink = (folder: string, link: TeamLink): void => writeWhole(linkIn(folder), JSON.stringify(link))

/** Whoever joins the same team again goes on from there. */
export const leaveLink = (folder: string): void => renameSync(linkIn(folder), formerLinkIn(folder))

export const readFormerLink = (folder: string): TeamLink | undefined => linkFrom(formerLinkIn(folder))

export const forgetFormerLink = (folder: string): void => rmSync(formerLinkIn(folder), { force: true })

/**
 * The team's documents, or those of a computer that works on its own. Fails while the team folder is out of reach: what
 * is stored elsewhere meanwhile, or in the empty place of its drive, would be missing for all once it is back.
 */
export async function documentsIn(folder: string): Promise<string> {
  const link = readLink(folder)
  if (link && !(await statsOf(join(link.dir, SNAPSHOT))))
    throw new Error('The team folder is out of reach, and the documents are in it. Connect it and try again.')
  return join(link?.dir ?? folder, 'documents')
}

/** The largest photo that is shown. */
const MOST_BYTES = 15_000_000

/** The path of a photo from the field, by its record's "photos/<name>.jpg". */
export async function teamPhoto(folder: string, stored: string): Promise<string | undefined> {
  const link = readLink(folder)
  if (!link || !/^photos\/[\w.-]+\.jpe?g$/i.test(stored)) return undefined
  const file = join(link.dir, stored)
  return ((await statsOf(file))?.size ?? Infinity) <= MOST_BYTES ? file : undefined
}

/** Nothing when it is not there. Fails where the folder does not answer. */
export const statsOf = (place: string): Promise<Stats | undefined> => answered(() => stat(place).catch(() => undefined))

const randomText = (length: number): string =>
  Array.from({ length }, () => Math.floor(Math.random() * 36).toString(36)).join('')

/** Lower-case letters and digits, so that every computer sorts members alike. */
export function newMember(): Pick<TeamLink, 'memberId' | 'author'> {
  const memberId = randomText(8) + Date.now().toString(36).slice(-4)
  return { memberId, author: memberId }
}

/** The same member on this computer, to which the folder of another has come. */
export function movedTo(here: Pick<TeamLink, 'computer' | 'place'>, link: TeamLink): TeamLink {
  const authors = { ...link.authors, [link.computer]: link.author }
  return { ...link, ...here, authors, author: authors[here.computer] ?? `${link.memberId}-${randomText(4)}` }
}

export const memberName = (name: string): string => name.trim().slice(0, 60) || 'Unnamed'
