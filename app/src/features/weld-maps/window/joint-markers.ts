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

const markup = ({ label, check, ai }: Marker, isSelected: boolean) =>
  html`${isSelected && html`<circle class="chosen" r="15"/>`}
    ${check && html`<circle class="to-check" r="12"/>`}
    <circle class="joint${ai && ' ai'}" r="8"/>
    <text x="10" y="-8">${label}</text>`

/** One group for each joint, in their order: a later one lies on top. */
export function drawMarkers(layer: SVGSVGElement, markers: readonly Marker[], selected: string): void {
  const before = new Map([...layer.children].map(group => [(group as SVGElement).dataset.joint, group as SVGElement]))
  const groups = markers.map(marker => {
    const group = before.get(marker.id) ?? document.createElementNS('http://www.w3.org/2000/svg', 'g')
    const content = markup(marker, marker.id === selected).toString()
    const look = marker.kind + content
    if (looks.get(group) !== look) {
      group.innerHTML = content
      group.style.color = cssColor(marker.kind)
      group.dataset.joint = marker.id
      group.classList.toggle('selected', marker.id === selected)
      looks.set(group, look)
    }
    return group
  })
  if (groups.length !== layer.children.length || groups.some((group, at) => layer.children[at] !== group))
    layer.replaceChildren(...groups)
}

const looks = new WeakMap<Element, string>()

export function placeMarkers(layer: SVGSVGElement, markers: readonly Marker[], { scale, x, y }: Placing): void {
  layer.toggleAttribute('hidden', !scale)
  for (const [at, { pt }] of markers.entries())
    layer.children[at]?.setAttribute('transform', `translate(${x + pt[0] * scale} ${y + pt[1] * scale})`)
}
