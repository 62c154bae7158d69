// The window's data while they are shared. Own changes go to the host one by one, and are safe there; what others
// change is brought in around what the user is typing.

import { today } from '../../../base/kernel/common/days.ts'
import { isNamed } from '../../../base/kernel/common/parts.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { inTurns } from '../../../base/kernel/common/turns.ts'
import { type Change, takeIn, whenChanged } from '../../../base/kernel/window/changes.ts'
import { db, emptyDb, proj, replaceDb } from '../../../base/kernel/window/database.ts'
import { closeDrawer } from '../../../base/kernel/window/drawer.ts'
import { askHost, onNotice } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { mayWrite, myRole, whyNotSaved } from '../../../base/kernel/window/rights.ts'
import { markSaved, showSaved, storeData } from '../../../base/kernel/window/saving.ts'
import { render, windowBars } from '../../../base/kernel/window/screen.ts'
import { loadData } from '../../../base/kernel/window/start.ts'
import { pause } from '../../../base/kernel/window/steps.ts'
import { closeModal } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { remembered } from '../../../base/page/remembered.ts'
import { showSaveState } from '../../../base/page/save-state.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { mayResetPins } from '../../quality/window/signers.ts'
import { teamName } from '../../quality/window/user.ts'
import type { TeamActivity, TeamChange, TeamStatus } from '../common/channels.ts'
import type { MemberRecord } from '../common/records.ts'
import { blocked, labelOf, mayRoleWrite, ROLES, roleOf } from '../common/rights.ts'
import { keepTyped } from './deleted-while-typing.ts'
import { tellOverlooked } from './overlooked.ts'
import { asOne } from './own-changes.ts'
import { tellReplaced } from './replaced.ts'
import { tellUnreachable } from './unreachable.ts'
import { tellWrongClocks } from './wrong-clocks.ts'

interface Sharing extends TeamStatus, TeamActivity {
  /** The folder was out of reach when the window opened: it holds no data of the team. */
  isEmpty: boolean
  /** When this window's last change was saved. */
  lastSaved?: string
}

/** Nothing while this computer works on its own. */
export let TEAM: Sharing | undefined

/** Own changes that the host does not have yet, in their order. */
let unsaved: Change[] = []

const lastProject = remembered('tolvex-team-project', '')
const lastCompaction = remembered('tolvex-team-compact', '')

/** The team's data, or none while its folder is out of reach. */
async function loadTeam(status: TeamStatus): Promise<Database | null> {
  TEAM = { ...status, isEmpty: false, recent: [], lastBy: {}, overlooked: [], replaced: [] }
  unsaved = []
  showSaveState('Reading the team folder…', 'busy')
  try {
    const loaded = await askHost('team:load')
    if (!loaded) return null
    const { data, ...now } = loaded
    Object.assign(TEAM, now)
    return { ...data, currentProjectId: lastProject.get() }
  } catch (failure) {
    Object.assign(TEAM, { isEmpty: true, reachable: false, problem: (failure as Error).message })
    return null
  }
}

/** Shows other data, in the project that is open if they have it, too. */
export function showData(data: Database, kind: 'team' | 'start' | 'refused'): void {
  const open = db.currentProjectId
  replaceDb(data, kind)
  if (db.projects.some(({ id }) => id === open)) db.currentProjectId = open
  markSaved()
  closeModal()
  closeDrawer()
  // A field in use would keep what was typed into the former data.
  ;(document.activeElement as HTMLElement | null)?.blur()
  render()
}

/** Shows the team's data in place of others; false while the folder is out of reach. */
export async function openTeam(status: TeamStatus): Promise<boolean> {
  const data = await loadTeam(status)
  if (data) showData(data, 'team')
  paintTeam()
  return data !== null
}

export function stopTeam(): void {
  TEAM = undefined
  unsaved = []
}

const MANY = 1000

/** Saves and news take turns: an answer then tells exactly what the host knew. */
const inTurn = inTurns()

const AWAY = 'The team folder is not reachable, so nothing can be changed yet. Use Retry once it is back.'

/** False when nothing was saved, as the user may not change this. */
async function saveToTeam(): Promise<boolean> {
  if (!TEAM) return true
  if (TEAM.isEmpty) return putBack(AWAY)
  lastProject.set(db.currentProjectId)
  const sent = unsaved
  if (sent.length === 0) return true
  const refused = refusal(sent)
  if (refused) return putBack(refused)
  unsaved = []
  showSaveState('Saving to team folder…', 'busy')
  try {
    const changes = asOne(sent)
    // Sending thousands takes a while, too.
    if (changes.length > MANY) await pause()
    await askHost('team:save', changes)
    return true
  } catch (failure) {
    unsaved = [...sent, ...unsaved]
    throw failure
  }
}

/** Members whose place this user takes, having shown who they are. */
let proven: string[] = []

export const proveToBe = (memberId: string): void => {
  proven = [memberId, TEAM?.memberId ?? '']
}

/** Why the member may not make these changes; nothing when they may. Their rights count as they were before. */
function refusal(changes: readonly Change[]): string | undefined {
  const { memberId = '' } = TEAM ?? {}
  const role = roleOf(memberId, membersBefore(changes))
  const rights = changes.find(({ c, id }) => c === '$' && id === 'teamRoles')?.before
  const others = changes.filter(({ c, id }) => c !== 'members' || !proven.includes(id))
  const refused = blocked(others, role, memberId, rights ? (rights.v as Database['teamRoles']) : db.teamRoles)
  if (refused.length === 0) return undefined
  if (role === 'viewer') return 'You can view this team’s data but not change it. Ask your QC manager for access.'
  const areas = [...new Set(refused.map(labelOf))].join(', ')
  return `As ${ROLES[role].label} you can’t change ${areas}. Ask your QC manager — nothing was changed.`
}

function membersBefore(changes: readonly Change[]): MemberRecord[] {
  const members = new Map(db.members.map(member => [member.id, member]))
  for (const { c, id, before } of changes.toReversed()) {
    if (c !== 'members') continue
    if (before) members.set(id, before as unknown as MemberRecord)
    else members.delete(id)
  }
  return [...members.values()]
}

/** Everything since the last save goes back, also what stood beside the refused change. */
async function putBack(reason: string): Promise<false> {
  const loaded = TEAM?.isEmpty ? null : await askHost('team:load')
  showData(loaded?.data ?? emptyDb(), 'refused')
  unsaved = []
  paintTeam()
  showFailure(reason)
  return false
}

/** Brings in what others have saved. */
export const refreshTeam = (): Promise<void> =>
  inTurn(async () => {
    if (!TEAM) return
    if (TEAM.isEmpty) return void (await openTeam(TEAM))
    const { records, values, ...news } = await askHost('team:news')
    Object.assign(TEAM, news)
    const { id, name } = proj()
    takeIn(records, values, unsaved)
    if (proj().id !== id) showFailure(`A colleague has deleted the project “${name}”.`)
    // What others saved is safe already.
    if (unsaved.length === 0) markSaved()
    keepTyped(render)
    paintTeam()
  })

/** Makes a change once more that stands already, so that the team learns that somebody chose it. */
export async function confirmChange(change: TeamChange): Promise<void> {
  await inTurn(() => askHost('team:save', [change]))
  await refreshTeam()
}

/** Where the data are, and whether the folder has them. */
function paintTeam(): void {
  if (!TEAM) return
  const { ahead, isEmpty, problem, lastSaved } = TEAM
  tellWrongClocks(ahead)
  tellOverlooked()
  tellReplaced()
  if (unsaved.length > 0) return
  if (isEmpty) showSaveState('Team folder not reachable', 'fail', problem ?? '')
  else if (problem) showSaveState('Team folder not reachable — changes kept, retrying', 'fail', problem)
  else showSaveState([`Team · ${ROLES[myRole()].label}`, lastSaved && `saved ${lastSaved}`].filter(Boolean).join(' · '))
}

/** A folder that is full or read-only needs somebody who sees to it; one that is away comes back by itself. */
const refusingFolder = (): Html | undefined =>
  TEAM?.reachable && TEAM.problem
    ? html`<p class="note between">Your changes do not reach the team, and stay on this computer for now. ${TEAM.problem}</p>`
    : undefined

/** Whoever joined since the backup was made stays on the team, and so does what was signed and logged since. */
function restoredInTeam({ _unlogged: _, ...data }: Database): Database {
  const { members, signatures, auditLog } = db
  return { ...data, members, signatures, auditLog }
}

/** By then the host can tell files that are damaged from those that are on their way. */
const TIDY_UP_AFTER_MS = 90_000

/** Once a day a manager's computer tidies the change files up. */
function tidyUp(): void {
  if (!TEAM?.reachable || myRole() !== 'manager' || lastCompaction.get() === today()) return
  lastCompaction.set(today())
  void askHost('team:compact').catch(() => {})
}

export function installTeam(): void {
  Object.assign(EXT.lists, { members: {}, photos: {} })
  EXT.ensure.push(data => {
    if (!isNamed(data.teamRoles)) data.teamRoles = {}
  })
  loadData.extend(next => async () => {
    const status = await askHost('team:status')
    if (!status) return next()
    const data = await loadTeam(status)
    // Above the empty screen that comes next.
    setTimeout(() => {
      paintTeam()
      if (TEAM?.isEmpty) void tellUnreachable()
      else setTimeout(tidyUp, TIDY_UP_AFTER_MS)
    })
    return data
  })
  storeData.extend(next => inSteps => (TEAM ? inTurn(saveToTeam) : next(inSteps)))
  showSaved.extend(next => time => {
    if (!TEAM) return next(time)
    TEAM.lastSaved = time
    paintTeam()
  })
  windowBars.add(refusingFolder)
  replaceDb.extend(next => (data, kind) => next(TEAM && kind === 'restore' ? restoredInTeam(data) : data, kind))
  whenChanged.extend(next => changes => {
    if (TEAM) unsaved = [...unsaved, ...changes]
    next(changes)
  })
  // Who forgot their PIN asks the QC manager.
  mayResetPins.extend(next => () => next() || (TEAM !== undefined && myRole() === 'manager'))
  myRole.extend(next => () => (TEAM ? roleOf(TEAM.memberId, db.members) : next()))
  mayWrite.extend(next => list => (TEAM ? mayRoleWrite(myRole(), list, db.teamRoles) : next(list)))
  whyNotSaved.extend(next => list => {
    if (TEAM?.isEmpty) return AWAY
    return (TEAM && refusal([{ c: list, id: '', add: true }])) || next(list)
  })
  teamName.extend(next => () => (TEAM ? TEAM.name : next()))
  onNotice('team:changed', () => void refreshTeam())
}
