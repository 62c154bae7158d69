// What the files of a team folder say. Anybody can write there, also by hand: a change that would harm the others is
// left out, and the rest of its file counts.
import { isAscii } from 'node:buffer'
import { fieldOf, isNamed, partOf } from '../../../base/kernel/common/parts.ts'
import type { Reach } from '../common/reach.ts'
import type { OldChanges, SnapshotHead, TeamChangeFile, TeamPatch, TeamSnapshot } from '../common/records.ts'

export const SNAPSHOT = 'tolvex-team.json'

/** Every author writes a first file at each save… */
export const changeFile = (author: string): string => `changes/${author}.json`

/** …a second one for what came in by the thousands… */
export const secondFile = (author: string): string => `changes/${author}_old.json`

/** …and a packed one for what the snapshot holds already. Hardly anybody ever needs it again. */
export const packedFile = (author: string): string => `changes/${author}.gz`

export const isPacked = (name: string): boolean => name.endsWith('.gz')

/** It holds changes that anybody may need, as JSON. */
export const isPlain = (name: string): boolean => name !== SNAPSHOT && !isPacked(name)

export type Content = SnapshotHead | TeamChangeFile | OldChanges

/** Fails on what is no snapshot, as when another program has left a file there. */
export function snapshotIn(bytes: Buffer): TeamSnapshot {
  const content = JSON.parse(bytes.toString(isAscii(bytes) ? 'latin1' : 'utf8'))
  if ([content?.data, content?.tombs, content?.folded].every(isNamed)) return content
  throw new SyntaxError('It is no snapshot of a team.')
}

export function headOf({ data: _data, tombs: _tombs, ...head }: TeamSnapshot): SnapshotHead {
  return head
}

export function changesIn(text: string): TeamChangeFile {
  const content = JSON.parse(text)
  if (!Array.isArray(content?.patches)) throw new SyntaxError('It holds no changes.')
  const patches = content.patches.filter(isChange)
  return { ...content, patches, refused: content.patches.length - patches.length }
}

/** A packed file begins with a line that tells what is in it, so that nobody need unpack it. */
export function packedIn(bytes: Buffer): OldChanges {
  const head = JSON.parse(bytes.toString('utf8', 0, startOfPacked(bytes)))
  if (isNamed(head?.reach)) return head
  throw new SyntaxError('It holds no packed changes.')
}

export const startOfPacked = (bytes: Buffer): number => bytes.indexOf('\n') + 1

/** No author makes two changes at one time. */
export const nameOf = ({ by, t }: TeamPatch): string => `${by} ${t}`

export function reachOf(content: Content): Reach {
  if ('reach' in content) return content.reach
  if ('folded' in content) return {}
  return { [content.memberId]: Math.max(content.from ?? 0, content.patches.at(-1)?.t ?? 0) }
}

/** No clock is that far ahead: a later time would leave none for the others' next changes. */
export const LATEST = Date.UTC(2200, 0)

/** What people type lies a few levels deep. Thousands would end every program that goes through them. */
const DEEPEST = 100

export function isChange(change: unknown): change is TeamPatch {
  const { c, id, t, seq = 0, by, who = '', ...made } = Object(change) as Partial<TeamPatch>
  const { set = {}, unset = [], was = {}, knew = 0, heard = {} } = made
  return (
    [c, id, by].every(isName) &&
    Number.isSafeInteger(t) &&
    t! < LATEST &&
    Number.isSafeInteger(seq) &&
    typeof who === 'string' &&
    isNamed(set) &&
    isNamed(was) &&
    isFlat(was) &&
    Number.isFinite(knew) &&
    isNamed(heard) &&
    Object.entries(set).every(([place, value]) => canSet(place, value, id)) &&
    Array.isArray(unset) &&
    unset.every(field => isName(field) && field !== 'id')
  )
}

/** "__proto__" would reach into every object of the host. */
const isName = (name: unknown): boolean => typeof name === 'string' && !(name in {})

function canSet(place: string, value: unknown, id: unknown): boolean {
  const field = fieldOf(place)
  const row = partOf(place)?.startsWith('+') ? rowIn(partOf(place)!.slice(1)) : {}
  return isName(field) && (field !== 'id' || value === id) && isNamed(row) && isFlat(row) && isFlat(value)
}

function rowIn(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

const isFlat = (value: unknown, levels = DEEPEST): boolean =>
  !(value instanceof Object) || (levels > 0 && Object.values(value).every(part => isFlat(part, levels - 1)))
