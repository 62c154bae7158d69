// The window's icons: our name for each, and the drawing it uses. The host puts them into the page.
import { type Html, html } from './html.ts'

/**
 * The key, not the drawing's name, becomes the id in the page: `weld` is shown through `#i-weld`,
 * though its drawing is `flame`. A drawing can thus be swapped here without touching the callers.
 */
export const ICONS = {
  dashboard: 'layout-dashboard',
  welds: 'table-2',
  lots: 'boxes',
  welders: 'hard-hat',
  wps: 'file-check-2',
  materials: 'cylinder',
  upload: 'upload',
  settings: 'sliders-horizontal',
  specs: 'book-open-text',
  codes: 'scale',
  itp: 'clipboard-check',
  requests: 'calendar-check',
  plan: 'route',
  team: 'users',
  audits: 'clipboard-list',
  client: 'building-2',
  actions: 'trending-up',
  kpis: 'chart-line',
  data: 'arrow-left-right',
  share: 'share-2',
  help: 'circle-help',
  search: 'search',
  moon: 'moon',
  sun: 'sun',
  plus: 'plus',
  weld: 'flame',
  person: 'user',
  mail: 'mail',
  ncr: 'octagon-alert',
  procedures: 'file-cog',
  ai: 'bot',
  chev: 'chevron-down',
  pin: 'pin',
  bolt: 'zap',
  close: 'x',
  undo: 'undo-2',
  document: 'file-text',
} as const

export type IconName = keyof typeof ICONS

/**
 * Hidden from screen readers, so a button that shows only an icon needs a label of its own.
 */
export const icon = (name: IconName): Html => html`<svg class="icon" aria-hidden="true"><use href="#i-${name}"/></svg>`
