// Light or dark: as the computer is set, until the user picks one.
import { part } from '../../page/dom.ts'
import { html } from '../../page/html.ts'
import { icon } from '../../page/icons.ts'
import { remembered } from '../../page/remembered.ts'
import { command } from './commands.ts'

type Theme = 'light' | 'dark'

const stored = remembered<Theme | ''>('tolvex-theme', '')
const systemIsDark = matchMedia('(prefers-color-scheme: dark)')

function applyTheme(theme?: Theme): void {
  const next = theme || (systemIsDark.matches ? 'dark' : 'light')
  document.documentElement.dataset.theme = next
  const button = part('themeBtn')
  const tip = next === 'dark' ? 'Switch to light' : 'Switch to dark'
  button.title = tip
  button.setAttribute('aria-label', tip)
  button.innerHTML = html`${icon(next === 'dark' ? 'sun' : 'moon')}`.toString()
}

function toggleTheme(): void {
  const next = document.documentElement.dataset.theme === 'dark' ? 'light' : 'dark'
  stored.set(next)
  applyTheme(next)
}

export function installTheme(): void {
  command({ name: 'theme', label: 'Switch light / dark', icon: 'moon', place: 170, run: toggleTheme })
  const follow = () => applyTheme(stored.get() || undefined)
  systemIsDark.addEventListener('change', follow)
  follow()
}
