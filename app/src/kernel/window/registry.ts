// What features add to the window. Each does so in its install(); lists are called in that order.
import type { Database } from '../../database.ts'
import type { Html } from '../../page/html.ts'
import type { IconName } from '../../page/icons.ts'
import type { Project, QcFlag, Sheet } from '../common/records.ts'
import type { Steps } from '../common/steps.ts'

export const SECTIONS = ['', 'Welding QC', 'Field QC', 'Quality management', 'Data'] as const

export interface Screen {
  draw: () => Html
  label: string
  icon: IconName
  /** Where its button stands in the side bar; a screen without one is reached by other ways. */
  section?: (typeof SECTIONS)[number]
  /** Order within the section. */
  place?: number
}

/** Gets the element that carries the action's name, and the click. */
export type Action = (element: HTMLElement, event: Event) => void | Promise<void>

/** True when the field was its own: no later handler sees the event. */
export type InputHandler = (field: HTMLElement, event: Event) => boolean

export const EXT = {
  /** Screens by their key. */
  views: {} as Record<string, Screen>,
  /** Actions by the name that an element carries in `data-act`. */
  actions: {} as Record<string, Action>,
  inputs: [] as InputHandler[],
  /** Completes a database, which need not be the window's own, and leaves present values alone. */
  ensure: [] as ((data: Database) => void)[],
  demo: [] as ((project: Project, random: () => number) => void)[],
  /** QC checks of the open project. Long ones work in steps. */
  flags: [] as (() => QcFlag[] | Steps<QcFlag[]>)[],
  /** Numbers on the dashboard; an empty piece adds none. */
  tiles: [] as (() => Html | '')[],
  sheets: [] as (() => Sheet[])[],
  /** Removes a project's records when the project goes. */
  purge: [] as ((projectId: string) => void)[],
}
