// What is late or has lapsed goes by the day: a window that was left open in the evening shows the next one by itself.
import { today } from '../common/days.ts'
import { render } from './screen.ts'

const EVERY_MS = 60_000

export function installNewDay(): void {
  let shown = today()
  const look = () => {
    if (shown === today()) return
    shown = today()
    render()
  }
  setInterval(look, EVERY_MS)
  // After a night's sleep the computer need not wait for that.
  window.addEventListener('focus', look)
}
