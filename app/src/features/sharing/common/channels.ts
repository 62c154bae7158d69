// What passes between the host, which owns the team folder, and the window.

import type { Patch } from '../../../base/kernel/common/changes.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import type { Overlooked } from './overlooked.ts'
import type { TeamPatch } from './records.ts'
import type { Replaced } from './replaced.ts'

export interface SharingChannels {
  /** Null while this computer works on its own. */
  'team:status': () => TeamStatus | null
  /** The shared data; null while this computer works on its own. Fails when the folder is out of reach. */
  'team:load': () => TeamData | null
  /** Own changes. They are safe on this computer once it answers, and reach the folder as soon as it is there. */
  'team:save': (changes: TeamChange[]) => true
  /** What others changed since the window last asked. */
  'team:news': () => TeamNews
  /** Asks for a folder unless its path was typed; a sentence when it cannot be used, null when the user cancels. */
  'team:create': (team: {
    name: string
    teamName: string
    place?: string
    data: Database
  }) => TeamStatus | string | null
  'team:join': (name: string, place?: string) => TeamStatus | string | null
  /** The same team's folder has another name or path now. */
  'team:move': (place?: string) => TeamStatus | string | null
  /** Folds old changes into the snapshot; false when there was nothing to fold, or something is missing. */
  'team:compact': () => boolean
  'team:rename': (name: string) => void
  /**
   * Answers how many documents came with the copy of the shared data that became this computer's own; null without
   * a copy. Fails when own changes would reach nobody,
   * unless the user says that they may wait until this computer joins the team again.
   */
  'team:leave': (keepCopy: boolean, evenIfLost?: true) => KeptCopy | null
  'team:reveal': () => void
}

export interface KeptCopy {
  documents: number
}

export interface SharingNotices {
  /** Others have saved, or the folder has come or gone. */
  'team:changed': () => void
}

export interface TeamStatus {
  dir: string
  memberId: string
  name: string
  teamName: string
  reachable: boolean
  /** Why the folder cannot be read, or does not take own changes; they are safe on this computer meanwhile. */
  problem: string | null
  /** Members whose clock is ahead of this computer's, by so many milliseconds. */
  ahead: { name: string; by: number }[]
  /** Files with changes that are left out, as they would harm the others. */
  refused: { file: string; count: number }[]
}

/** What the team did lately. */
export interface TeamActivity {
  /** The newest changes of all, newest first. */
  recent: RecentChange[]
  /** By member, the time of their last change. */
  lastBy: Record<string, number>
  overlooked: Overlooked[]
  replaced: Replaced[]
}

interface TeamData extends TeamStatus, TeamActivity {
  data: Database
}

export type TeamChange = Patch & Pick<TeamPatch, 'back' | 'was' | 'knew'>

export interface TeamNews extends TeamStatus, TeamActivity {
  /** By list and id: the records as they are now, null where one is gone. */
  records: [list: string, id: string, record: Record<string, unknown> | null][]
  values: Record<string, unknown>
}

export interface RecentChange extends Pick<Patch, 'c' | 'id' | 'add' | 'del'> {
  t: number
  who: string
  fields: string[]
  /** The name of a record that is deleted since. */
  gone?: string
}
