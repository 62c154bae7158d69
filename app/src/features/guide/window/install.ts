// Leads a new user through the first project, and a practised one past the mouse.
import { installChecklist } from './checklist.ts'
import { installShortcuts } from './shortcuts.ts'

export function installGuide(): void {
  installChecklist()
  installShortcuts()
}
