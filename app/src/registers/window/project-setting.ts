// Settings of the project that stand on the screen whose figures they change. They are saved as one types; the
// figures follow when the field is left.
import { proj } from '../../kernel/window/database.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { persist } from '../../kernel/window/saving.ts'
import { redrawWhenLeft } from '../../kernel/window/screen.ts'
import { type Html, html } from '../../page/html.ts'
import type { RegisterSettings } from '../common/records.ts'

/** The attributes of such a field. */
export const savesSetting = <Group extends keyof RegisterSettings>(
  group: Group,
  key: keyof NonNullable<RegisterSettings[Group]> & string,
): Html => html`data-input="register-setting" data-group="${group}" data-k="${key}"`

export function installProjectSettings(): void {
  EXT.inputs['register-setting'] = field => {
    const { group = '', k = '' } = field.dataset
    const value = field.type === 'checkbox' ? field.checked : field.value.trim()
    Object.assign(proj().settings[group as keyof RegisterSettings] ?? {}, { [k]: value })
    persist(proj())
    redrawWhenLeft(field)
  }
}
