// QR codes as pictures, to be read by a phone's camera.
import qrcode from 'qrcode-generator'
import { Html, html } from './html.ts'

/** Corrects so much that a scratch or a drop of paint does no harm. */
const CORRECTION = 'M'

/** Of the quiet zone, in modules. */
const BORDER = 4

function codeOf(text: string) {
  const code = qrcode(0, CORRECTION)
  code.addData(text)
  code.make()
  return code
}

/** For paper, which is white around it. As large as the place that it stands in. */
export const qrSvg = (text: string): Html =>
  new Html(codeOf(text).createSvgTag({ cellSize: 1, margin: 0, scalable: true }))

/** For the screen: `size` pixels wide, and in a white border, without which most readers don't find it on a dark one. */
export function qrOnScreen(text: string, size: number): Html {
  const code = codeOf(text)
  const modules = code.getModuleCount()
  const width = Math.round((size * (modules + 2 * BORDER)) / modules)
  return html`<span class="qr-code" style="width: ${width}px">${new Html(
    code.createSvgTag({ cellSize: 1, margin: BORDER, scalable: true }),
  )}</span>`
}
