// Switching between light and dark, from the palette as well.
import { followTheme, toggleTheme } from '../../page/theme.ts'
import { command } from './commands.ts'

export function installTheme(): void {
  command({ name: 'theme', label: 'Switch light / dark', icon: 'moon', place: 170, run: toggleTheme })
  followTheme()
}
