// A place that a screen, form or report keeps free for what other features add:
//   weldDrawerExtras(weld)                    where the owner wants it
//   weldDrawerExtras.add(weld => html`…`)     in the other feature's install()
import { type Html, html, type Value } from './html.ts'

export function slot<Given extends unknown[]>() {
  const pieces: ((...given: Given) => Value)[] = []
  const all = (...given: Given): Html => html`${pieces.map(piece => piece(...given))}`
  return Object.assign(all, {
    add(piece: (...given: Given) => Value): void {
      pieces.push(piece)
    },
  })
}
