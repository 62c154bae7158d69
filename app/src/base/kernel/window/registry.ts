// What features add to the window. Each does so in its install(); lists are called in that order.

import { ACTIONS, INPUTS } from '../../page/events.ts'
import type { Html } from '../../page/html.ts'
import type { IconName } from '../../page/icons.ts'
import { registry } from '../../page/registry.ts'
import type { Database, ExportedSheet, Project, QcFlag } from '../common/records.ts'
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
  /** The action that leads from an opened record back to the list. */
  back?: string
  /** What waits for the user there: its button in the side bar is marked, and says so. */
  news?: () => string | false
}

/** Keys of the database that hold lists of records. */
export type ListKey = {
  [Key in keyof Database]-?: NonNullable<Database[Key]> extends { id: string }[] ? Key : never
}[keyof Database]

/** The records of a list. */
export type RecordOf<Key extends ListKey> = NonNullable<Database[Key]>[number]

interface ListOfRecords<Item> {
  /** What it holds stays, whatever is restored or undone. Each record tells in `at` when it was made. */
  forever?: true
  /** Its records carry a `projectId`, and go with their project, whose deletion tells of them by this name: "weld". */
  ofProject?: string
  /** They are told where the contents of a database are. Every database has such a list. */
  counted?: true
  /**
   * What screens and checks take for granted in each: older or damaged records that lack it get it from here.
   * The entry of a list stands for each of its entries.
   */
  always?: Usual<Item>
  /** The kinds of what some of them have. A value of another kind is as good as none, and goes. */
  sometimes?: Usual<Item>
  /** How its form calls their fields. */
  labels?: () => readonly { k: string; label: string }[]
}

type Usual<Value> = Value extends object ? { [Key in keyof Value]?: Usual<Value[Key]> } : Value

/** What a new user does first. */
export interface FirstStep {
  /** Its order in the checklist. */
  place: number
  title: string
  text: string
  /** The screen that it opens, or else the action that it starts. */
  screen?: string
  act?: string
  isDone: () => boolean
}

export const EXT = {
  /** Screens by their key. */
  views: registry<Screen>('screen'),
  /** Actions by the name that an element carries in `data-act`, or a form in `data-submit`. */
  actions: ACTIONS,
  /** What typing does, by the name that a field carries in `data-input`. */
  inputs: INPUTS,
  /** Every list of records that a feature keeps in the database; missing ones are made when data are loaded. */
  lists: registry<ListOfRecords<object>>('list') as { [Key in ListKey]?: ListOfRecords<RecordOf<Key>> },
  /** Gives a project, new or old, the settings that it lacks. */
  projects: [] as ((project: Project) => void)[],
  /** Completes a database, which need not be the window's own, and leaves present values alone. */
  ensure: [] as ((data: Database) => void)[],
  demo: [] as ((project: Project, random: () => number) => void)[],
  /** QC checks of the open project. Long ones work in steps. */
  flags: [] as (() => QcFlag[] | Steps<QcFlag[]>)[],
  /** Numbers on the dashboard; an empty piece adds none. */
  tiles: [] as (() => Html | '')[],
  /** Registers that the full QC workbook holds. */
  sheets: [] as (() => ExportedSheet[])[],
  firstSteps: [] as FirstStep[],
}
