// What the turnover book of the open project covers and holds, as the screen shows it and the build takes it.
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { packWelds } from '../../test-packs/window/packs.ts'
import { weldsInOrder } from '../../welding/window/weld-list.ts'
import { type CompletenessCheck, toCompleteness } from '../common/completeness.ts'
import { COVER, customKey, toKeys } from '../common/layout.ts'
import type { CustomSection, TurnoverLayout } from '../common/records.ts'
import { type ScopeChoice, type TurnoverScope, toScope } from '../common/scope.ts'
import { type SectionPart, TO_SECTIONS } from './sections.ts'

/** None of it is saved. */
export const chosen: ScopeChoice & { without: Set<string> } = {
  ...{ scope: 'project', pack: '', system: '', drawings: '' },
  /** Sections that were unticked. */
  without: new Set(),
}

/** Kept until the data or the choice change. */
const kept = <Result>(what: string, make: () => Result): Result => {
  const { scope, pack, system, drawings } = chosen
  const all = memoData(`turnover ${what}`, () => new Map<string, Result>())
  const key = JSON.stringify([scope, pack, system, drawings])
  if (!all.has(key)) all.set(key, make())
  return all.get(key)!
}

export const scopeNow = (): TurnoverScope =>
  kept('scope', () =>
    toScope(chosen, {
      ...{ welds: weldsInOrder(), testPacks: mine('testPacks'), joints: mine('joints') },
      ...{ systemsMc: mine('systemsMc'), weldsOfPack: packWelds },
    }),
  )

export const completeness = (): CompletenessCheck[] =>
  kept('completeness', () =>
    toCompleteness(scopeNow(), {
      ...{ project: proj(), welds: weldsInOrder() },
      ...{ wps: db.wps, welders: db.welders, consumables: db.consumables, materials: mine('materials') },
      ...{ punch: mine('punch'), testPacks: mine('testPacks'), systemsMc: mine('systemsMc') },
    }),
  )

export const layout = (): TurnoverLayout => proj().settings.turnover!

export const sectionKeys = (): string[] => toKeys(layout(), Object.keys(TO_SECTIONS))

export const customSection = (key: string): CustomSection | undefined =>
  layout().custom.find(({ id }) => customKey(id) === key)

/** Its own name, whatever the user calls it. */
export const defaultName = (key: string): string =>
  key === COVER
    ? 'Cover, contents and sign-off'
    : (TO_SECTIONS[key]?.label ?? customSection(key)?.title ?? 'Custom section')

/** Those that give the book anything. */
export const partsOf = (key: string): SectionPart[] =>
  kept(`section ${key}`, () => TO_SECTIONS[key]?.parts(scopeNow()) ?? []).filter(
    ({ page, docs }) => page || docs.length > 0,
  )
