// The line in a window's top bar that says whether everything is saved.
import { part } from './dom.ts'

export function showSaveState(text: string, style: '' | 'busy' | 'fail' = '', tip = ''): void {
  const line = part('saveState')
  line.title = tip
  line.textContent = text
  line.className = `save-state ${style}`
}
