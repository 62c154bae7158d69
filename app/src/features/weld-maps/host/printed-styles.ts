// The look that all printed sheets of a weld map package share.
import { Html } from '../../../base/page/html.ts'

/**
 * The five colours must match the constants in `printed-page.ts`. Browsers may drop backgrounds in
 * print, which would leave the white text of `.band` on white paper: `print-color-adjust` keeps
 * them. Fixed columns hold their widths because long words break anywhere.
 */
export const SHARED_STYLE = new Html(`
  :root { --ink: #1f2429; --orange: #e2711d; --grey: #5b6570; --pale: #f4f1ec; --line: #c9cfd6 }
  * { box-sizing: border-box; margin: 0 }
  html { print-color-adjust: exact }
  body { color: var(--ink); background: #fff; font-family: Inter, "Segoe UI", "Helvetica Neue", Arial, sans-serif; line-height: 1.25 }
  h2 { border-bottom: solid var(--orange) }
  table { width: 100%; border-collapse: collapse; table-layout: fixed }
  th, td { padding: 0; text-align: left; vertical-align: top; overflow-wrap: anywhere }
  .band { display: flex; justify-content: space-between; align-items: center; color: #fff; background: var(--ink) }
  .band .accent { color: var(--orange) }
  .band .right { text-align: right }
  .label { color: var(--grey); font-weight: 400; text-transform: uppercase }
`)
