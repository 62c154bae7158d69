// What a team shares through its folder. Every member writes only a change file of their own, so that no tool
// that synchronises the folder ever meets two writers of one file.
import type { Patch, State } from '../../../base/kernel/common/changes.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import type { Role } from '../../../base/kernel/common/roles.ts'
import type { Reach } from './reach.ts'

export interface SharingRecords {
  members: MemberRecord[]
  /** Written by the phone app alone. */
  photos: PhotoRecord[]
  /** Lists that a role may write, where the QC manager has set them. */
  teamRoles: TeamRoles
}

export type TeamRoles = Partial<Record<Role, string[]>>

export interface MemberRecord {
  id: string
  name: string
  role: Role
  joined: Day
  /** Of a phone with the companion app. */
  device?: string
}

export interface PhotoRecord {
  id: string
  weldId: string
  /** "spool" for the tag of a spool. */
  kind: string
  by: string
  device: string
  at: string
  /** "photos/<name>.jpg" in the team folder. */
  file: string
}

/** A change as it stands in its author's file. */
export interface TeamPatch extends Patch {
  /** When it was made, in milliseconds; it grows through a file. */
  t: number
  /** Its place within one save; 0 without it. */
  seq?: number
  /** Member id of the author… */
  by: string
  /** …and their name. */
  who: string
  /** Undo or a backup brings back what was deleted. */
  back?: true
  /** Lists that are set, as the author knew them: what others change there meanwhile stays. */
  was?: Record<string, unknown>
  /** When the record was last changed, as far as the author knew. */
  knew?: number
  /** What the author had heard of the others. Of one save the first change tells it for those that don't. */
  heard?: Reach
}

/** The shared state up to some time; everything later stands in the change files. */
export interface TeamSnapshot {
  format: 1
  teamName: string
  created: string
  /** Up to when changes are folded in. */
  at: number
  data: State
  tombs: Tombs
  /** Of the changes that are folded in. */
  folded: Reach
}

/** What a snapshot says of itself. */
export type SnapshotHead = Omit<TeamSnapshot, 'data' | 'tombs'>

export interface TeamChangeFile {
  /** The author. */
  memberId: string
  name: string
  patches: TeamPatch[]
  /** Earlier changes stand in the author's other files, up to this time. */
  from?: number
  /** How many changes of the file are left out, as they would harm the others. */
  refused?: number
  /** The author's clock when the file was written. */
  clock?: number
}

/** What a packed file says of itself. */
export interface OldChanges {
  reach: Reach
}

/** Deleted records, by list and id. They are kept up to date, for whoever takes the deletion back. */
export type Tombs = Record<string, Record<string, Tomb>>

export interface Tomb {
  /** When it was deleted. */
  t: number
  record?: Record<string, unknown>
}
