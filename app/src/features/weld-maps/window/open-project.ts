// The project that is open, and the one way to change it, so that every change is saved and can be undone:
//
//   editSheet(id, sheet => { sheet.rev = '2' })                      one sheet
//   editProject(project => { project.settings.client = 'ACME' })     all else
//   editProject(project => autoSpool(project), 'with sheets')        and all its sheets
//   adopt(project => ({ ...project, lastExport }))                   what the host found out: Undo leaves it alone
//
// A state is never changed: each change makes the next one, which shares all sheets that it leaves as they are.
// So a step costs no more on 300 sheets than on one. Whoever writes to a state by another way gets an error.
import { extendable } from '../../../base/page/extendable.ts'
import { toast } from '../../../base/page/toast.ts'
import type { WeldMapDrawing, WeldMapProject, WeldMapSettings } from '../common/records.ts'

const MOST_STEPS = 40

export let project: WeldMapProject | undefined
let past: WeldMapProject[] = []
let future: WeldMapProject[] = []

/** What is being typed into: all of it is one step. */
let typing = ''

/** Called after every change, whoever made it. */
export const projectChanged = extendable((): void => {})

/** Called when another project opens, and when none is open any more: what belongs to the last one goes. */
export const projectOpened = extendable((): void => {})

export function setProject(next: WeldMapProject | undefined): void {
  project = next && locked(next)
  past = []
  future = []
  typing = ''
  inWork.clear()
  projectOpened()
}

interface Work {
  /** At the user's wish: undoing what came before would get in its way. */
  isAgain: boolean
}

/** What the host is doing on sheets. They stay as they are meanwhile, or the changes would be lost. */
export const inWork = new Map<string, Work>()

/** Has the host work on a sheet. Nothing comes back when its project was closed meanwhile. */
export async function askAboutSheet<Answer>(
  sheet: WeldMapDrawing,
  isAgain: boolean,
  ask: (sheet: WeldMapDrawing, settings: WeldMapSettings) => Promise<Answer>,
): Promise<Answer | undefined> {
  const work = { isAgain }
  const isOpen = () => inWork.get(sheet.id) === work
  inWork.set(sheet.id, work)
  try {
    const answer = await ask(sheet, project!.settings)
    return isOpen() ? answer : undefined
  } finally {
    if (isOpen()) inWork.delete(sheet.id)
  }
}

function isFree(isHeld: boolean): boolean {
  if (isHeld) toast('Wait a moment: the sheet is being read')
  return !isHeld
}

/** Name the field that is being typed into: its letters are one step. */
export function editSheet(id: string, change: (sheet: WeldMapDrawing) => void, field = ''): void {
  if (!project || !isFree(inWork.has(id))) return
  const drawings = project.drawings.map(sheet => (sheet.id === id ? changed(sheet, change) : sheet))
  step({ ...project, drawings }, field && `${id} ${field}`)
}

export function editProject(
  change: (project: WeldMapProject) => void,
  { withSheets = false, field = '' }: { withSheets?: boolean; field?: string } = {},
): void {
  if (!project || !isFree(withSheets && inWork.size > 0)) return
  const { drawings, ...facts } = project
  const next = { ...structuredClone(facts), drawings: withSheets ? structuredClone(drawings) : [...drawings] }
  change(next)
  step(next, field)
}

function changed(sheet: WeldMapDrawing, change: (sheet: WeldMapDrawing) => void): WeldMapDrawing {
  const next = structuredClone(sheet)
  change(next)
  return next
}

function step(next: WeldMapProject, field: string): void {
  if (!field || field !== typing) past = [...past, project!].slice(-MOST_STEPS)
  typing = field
  future = []
  show(next)
}

/** For what is no step of the user's: it holds in every state that Undo and Redo lead to. */
export function adopt(change: (project: WeldMapProject) => WeldMapProject): void {
  if (!project) return
  const adopted = (state: WeldMapProject) => locked(change(state))
  past = past.map(adopted)
  future = future.map(adopted)
  show(change(project))
}

/** A sheet as the host has read it. */
export const adoptSheet = (read: WeldMapDrawing): void =>
  adopt(state => ({ ...state, drawings: state.drawings.map(sheet => (sheet.id === read.id ? read : sheet)) }))

function show(next: WeldMapProject): void {
  project = locked(next)
  projectChanged()
}

export const canUndo = (): boolean => past.length > 0

export function undo(): void {
  const state = past.at(-1)
  if (!project || !state || !isFree([...inWork.values()].some(({ isAgain }) => isAgain))) return
  past = past.slice(0, -1)
  future = [...future, project]
  typing = ''
  show(state)
  toast('Undone')
}

export function redo(): void {
  const state = future.at(-1)
  if (!project || !state || !isFree([...inWork.values()].some(({ isAgain }) => isAgain))) return
  future = future.slice(0, -1)
  past = [...past, project]
  typing = ''
  show(state)
}

/** The next letter in the same field begins another step. */
export const endTyping = (): void => {
  typing = ''
}

function locked(state: WeldMapProject): WeldMapProject {
  for (const sheet of state.drawings) {
    if (Object.isFrozen(sheet)) continue
    for (const joint of sheet.joints) Object.freeze(joint)
    Object.freeze(sheet.joints)
    Object.freeze(sheet)
  }
  Object.freeze(state.drawings)
  return Object.freeze(state)
}
