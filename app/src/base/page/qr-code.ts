// QR codes as pictures, to be read by a phone's camera.
import qrcode from 'qrcode-generator'
import { type Html, html } from './html.ts'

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

/** The library's own picture is four times as long, which counts where sheets hold thousands of codes. */
function picture(code: ReturnType<typeof codeOf>, border: number): Html {
  const modules = code.getModuleCount()
  const bars: string[] = []
  for (let y = 0; y < modules; y++)
    for (let x = 0, from = 0; x < modules; from = ++x) {
      while (x < modules && code.isDark(y, x)) x++
      if (x > from) bars.push(`M${from + border} ${y + border}h${x - from}v1H${from + border}z`)
    }
  const size = modules + 2 * border
  return html`<svg viewBox="0 0 ${size} ${size}"><rect width="${size}" height="${size}" fill="white"/><path d="${bars.join('')}" fill="black"/></svg>`
}

/** For paper, which is white around it. As large as the place that it stands in. */
export const qrSvg = (text: string): Html => picture(codeOf(text), 0)

/** For the screen: `size` pixels wide, and in a white border, without which most readers don't find it on a dark one. */
export function qrOnScreen(text: string, size: number): Html {
  const code = codeOf(text)
  const modules = code.getModuleCount()
  const width = Math.round((size * (modules + 2 * BORDER)) / modules)
  return html`<span class="qr-code" style="width: ${width}px">${picture(code, BORDER)}</span>`
}
