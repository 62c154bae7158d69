// The markers of the joints on a drawing. They keep their size at every zoom: only their places change.
import { html } from '../../../base/page/html.ts'
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import type { JointKind } from '../../../papers/isometrics/common/records.ts'
import { colorOf } from '../common/joint-colors.ts'
import type { Placing } from './sheet-tiles.ts'

export interface Marker {
  /** Of its joint. */
  id: string
  pt: Point
  kind: JointKind
  /** The weld number. */
  label: string
  /** Somebody has to look at it. */
  check: boolean
  /** Placed by AI assist, and not confirmed yet. */
  ai: boolean
}

export const cssColor = (kind: JointKind): string =>
  `rgb(${colorOf(kind)
    .map(part => `${part * 100}%`)
    .join(' ')})`

const SVG = 'http://www.w3.org/2000/svg'

/** The stylesheet shows of it what the joint's state asks for. */
function newGroup(id: string): SVGElement {
  const group = document.createElementNS(SVG, 'g')
  group.dataset.joint = id
  group.innerHTML = html`<circle class="chosen" r="15"/><circle class="to-check" r="12"/><circle class="joint" r="8"/>
    <text x="10" y="-8"></text>`.toString()
  return group
}

/** One group for each joint, in their order: a later one lies on top. */
export function drawMarkers(layer: SVGSVGElement, markers: readonly Marker[], selected: string): void {
  const before = new Map([...layer.children].map(group => [(group as SVGElement).dataset.joint, group as SVGElement]))
  const groups = markers.map(({ id, kind, label, check, ai }) => {
    const group = before.get(id) ?? newGroup(id)
    const look = [id === selected && 'selected', check && 'check', ai && 'ai', kind].filter(Boolean).join(' ')
    if (group.getAttribute('class') !== look) {
      group.setAttribute('class', look)
      group.style.color = cssColor(kind)
    }
    const text = group.lastElementChild!
    if (text.textContent !== label) text.textContent = label
    return group
  })
  if (groups.length !== layer.children.length || groups.some((group, at) => layer.children[at] !== group))
    layer.replaceChildren(...groups)
}

export function placeMarkers(layer: SVGSVGElement, markers: readonly Marker[], { scale, x, y }: Placing): void {
  layer.toggleAttribute('hidden', !scale)
  for (const [at, { pt }] of markers.entries())
    layer.children[at]?.setAttribute('transform', `translate(${x + pt[0] * scale} ${y + pt[1] * scale})`)
}
