// Light or dark: as the computer is set, until the user picks one. The button stands in every window's top bar.
import { part } from './dom.ts'
import { html } from './html.ts'
import { icon } from './icons.ts'
import { remembered } from './remembered.ts'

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

export function toggleTheme(): void {
  const next = document.documentElement.dataset.theme === 'dark' ? 'light' : 'dark'
  stored.set(next)
  applyTheme(next)
}

export function followTheme(): void {
  const follow = () => applyTheme(stored.get() || undefined)
  systemIsDark.addEventListener('change', follow)
  follow()
}
