// Settings of the project that stand on the screen whose figures they change. They are saved as one types; the
// figures follow when the field is left.

import { type Html, html } from '../../page/html.ts'
import type { Project } from '../common/records.ts'
import { proj } from './database.ts'
import { EXT } from './registry.ts'
import { persist } from './saving.ts'
import { redrawWhenLeft } from './screen.ts'

type Settings = Project['settings']

/** The attributes of such a field. */
export const savesSetting = <Group extends keyof Settings>(
  group: Group,
  key: keyof NonNullable<Settings[Group]> & string,
): Html => html`data-input="project-setting" data-group="${group}" data-k="${key}"`

export function installProjectSettings(): void {
  EXT.inputs['project-setting'] = field => {
    const { group = '', k = '' } = field.dataset
    const value = field.type === 'checkbox' ? field.checked : field.value.trim()
    Object.assign(proj().settings[group as keyof Settings] ?? {}, { [k]: value })
    persist(proj())
    redrawWhenLeft(field)
  }
}
