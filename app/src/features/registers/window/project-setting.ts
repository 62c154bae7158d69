// Settings of the project that stand on the screen whose figures they change. They are saved as one types; the
// figures follow when the field is left.
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { redrawWhenLeft } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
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
