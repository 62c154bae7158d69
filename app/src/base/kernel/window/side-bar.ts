// The list of screens: pins at the top, sections that fold, and below them the last section,
// which stays in sight while the others scroll. It follows every redraw.
import { $, part } from '../../page/dom.ts'
import { type Html, html } from '../../page/html.ts'
import { icon } from '../../page/icons.ts'
import { patchIfOther } from '../../page/patch.ts'
import { remembered } from '../../page/remembered.ts'
import { toast } from '../../page/toast.ts'
import { PRODUCT } from '../../product.ts'
import { ROLE_VIEWS, seesScreen } from '../common/roles.ts'
import { EXT, type Screen, SECTIONS } from './registry.ts'
import { myRole } from './rights.ts'
import { go, view, whenDrawn } from './screen.ts'
import { frameShown } from './steps.ts'

/**
 * Section names are kept here, screen keys in the pins, in the order they were pinned.
 */
const folded = remembered<string[]>('tolvex-nav-collapsed', [])
const pins = remembered<string[]>('tolvex-nav-pins', [])
const showAll = remembered('tolvex-nav-all', false)

/** Every screen of the side bar, in its order. */
export const sideScreens = (): [key: string, screen: Screen][] =>
  Object.entries(EXT.views)
    .filter(([, screen]) => screen.section !== undefined)
    .sort(([, a], [, b]) => sectionOrder(a) - sectionOrder(b) || (a.place ?? 0) - (b.place ?? 0))

/**
 * A section that SECTIONS does not list gives -1, which sorts its screens ahead of the listed
 * ones.
 */
const sectionOrder = (screen: Screen): number => SECTIONS.indexOf(screen.section ?? '')

/**
 * Draws the list and its foot anew from the remembered settings, the role and the screen shown.
 * Whoever changes one of these calls it afterwards, or leaves it to the next redraw.
 */
function paintSide(): void {
  const screens = sideScreens()
  const visible = screens.filter(([key]) => key === 'dashboard' || showAll.get() || seesScreen(myRole(), key))
  const inSection = (name: string) => visible.filter(([, screen]) => screen.section === name)
  // Looked up among all screens, not just the visible ones: a pin stays even if the role does not
  // list its screen. A key without a screen draws nothing, but remains stored.
  const pinned = pins.get().flatMap(key => screens.filter(([other]) => other === key))
  patchIfOther(
    part('nav'),
    html`${visible.filter(([, screen]) => screen.section === '').map(([key, screen]) => item(key, screen))}
      ${pinned.length > 0 && html`<div class="nav-label">Pinned</div>${pinned.map(([key, screen]) => pinnable(key, screen))}`}
      ${SECTIONS.slice(1, -1).map(name => section(name, inSection(name)))}`,
  )
  // Only a role with an entry of its own gets the button that switches between its screens and
  // all.
  const filtered = ROLE_VIEWS[myRole()] !== undefined
  patchIfOther(
    part('sideFoot'),
    html`${inSection(SECTIONS.at(-1)!).map(([key, screen]) => pinnable(key, screen))}
    ${
      filtered &&
      html`<button class="link" data-act="nav-all">${showAll.get() ? 'Show only my screens' : 'Show all screens'}</button>`
    }<button class="link" data-act="about">About ${PRODUCT}</button>`,
  )
}

/**
 * A section without visible screens loses its heading, too. A folded one keeps the heading, as
 * that is the button that unfolds it.
 */
function section(name: string, screens: [string, Screen][]): Html | '' {
  if (screens.length === 0) return ''
  const open = !folded.get().includes(name)
  return html`<button class="nav-label" data-act="nav-fold" data-v="${name}" aria-expanded="${String(open)}">
      ${name}${icon('chev')}</button>
    ${open && screens.map(([key, screen]) => pinnable(key, screen))}`
}

/**
 * A pinned screen can be drawn twice, and then both buttons are marked as current; showCurrent is
 * content with either.
 */
function item(key: string, { label, icon: name, news }: Screen): Html {
  const waiting = news?.()
  return html`<button class="nav-item" data-act="go" data-v="${key}" ${key === view && html`aria-current="page"`}>
    ${icon(name)}${label}${waiting && html`<i class="news" title="${waiting}"><span class="unseen">${waiting}</span></i>`}</button>`
}

/** From the keyboard, the menu key on the screen's own button pins it. */
function pinnable(key: string, screen: Screen): Html {
  const isPinned = pins.get().includes(key)
  // The row carries the key for the right click, which may land on anything inside it. The pin
  // button is left out of the Tab order, so that Tab does not stop twice at each screen.
  return html`<div class="nav-row" data-pin="${key}">${item(key, screen)}<button class="nav-pin" data-act="nav-pin"
    data-v="${key}" title="${isPinned ? 'Unpin' : 'Pin to the top'}" aria-label="${isPinned ? 'Unpin' : 'Pin'} ${screen.label}"
    aria-pressed="${String(isPinned)}" tabindex="-1">${icon('pin')}</button></div>`
}

function togglePin(key: string): void {
  const list = pins.get()
  const isPinned = list.includes(key)
  pins.set(isPinned ? list.filter(other => other !== key) : [...list, key])
  paintSide()
  toast(isPinned ? 'Unpinned' : 'Pinned to the top of the sidebar')
}

/**
 * Folding the section of the screen shown lasts only until the next redraw, which unfolds it
 * again.
 */
function toggleFold(name: string): void {
  const list = folded.get()
  folded.set(list.includes(name) ? list.filter(other => other !== name) : [...list, name])
  paintSide()
}

/** The screen that was shown when its button was last looked for. */
let found = ''

/** A screen that was opened from elsewhere shows where it stands in the list. */
function showCurrent(): void {
  // Redraws of the same screen leave the list where the user scrolled it. Asked again here, since
  // several redraws may have been waiting for the same frame.
  if (found === view) return
  found = view
  const list = part('nav')
  const { top, bottom } = list.getBoundingClientRect()
  const buttons = [...list.querySelectorAll('[aria-current]')]
  const isInSight = (button: Element) => {
    const box = button.getBoundingClientRect()
    // The whole button has to be visible: in a list from 50 to 400, one from 390 to 420 is not, as
    // 420 lies below 400.
    return box.top >= top && box.bottom <= bottom && box.left >= 0 && box.right <= innerWidth
  }
  // The first button is the pinned one, if there is one. A screen without a button in the list
  // scrolls nothing.
  if (!buttons.some(isInSight)) buttons[0]?.scrollIntoView({ block: 'nearest' })
}

export function installSideBar(): void {
  EXT.actions['to-content'] = () => part('main').focus()
  EXT.actions.go = ({ dataset: { v = '' } }) => {
    // The button of the screen already shown presses that screen's own way back, if it names one
    // and it is drawn at the moment. Otherwise the screen opens at its top.
    const back = v === view && EXT.views[v]?.back
    const link = back && part('main').querySelector<HTMLElement>(`[data-act="${back}"]`)
    if (link) link.click()
    else go(v)
  }
  EXT.actions['nav-fold'] = button => toggleFold(button.dataset.v ?? '')
  EXT.actions['nav-pin'] = button => togglePin(button.dataset.v ?? '')
  EXT.actions['nav-all'] = () => {
    showAll.set(!showAll.get())
    paintSide()
  }
  // One listener serves all rows, however often they are redrawn. Outside a row the browser's own
  // menu still opens.
  $('.side')?.addEventListener('contextmenu', event => {
    const row = (event.target as Element).closest<HTMLElement>('[data-pin]')
    if (!row) return
    event.preventDefault()
    togglePin(row.dataset.pin ?? '')
  })
  whenDrawn.extend(next => () => {
    next()
    // The section of the screen shown is never folded away.
    const section = EXT.views[view]?.section
    // Has to come before the painting, which reads what is folded.
    if (section && folded.get().includes(section)) folded.set(folded.get().filter(name => name !== section))
    paintSide()
    // Asked before, the browser would lay the new screen out while a key may wait.
    if (found !== view) void frameShown().then(showCurrent)
  })
}
