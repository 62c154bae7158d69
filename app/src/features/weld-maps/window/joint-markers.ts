// The markers of the joints on a drawing. They keep their size at every zoom: only their places change.
import { html } from '../../../base/page/html.ts'
import type { Box, Point } from '../../../papers/documents/common/drawn-page.ts'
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

/** Of a label, in pixels. */
const LETTER = 7.6
const HEIGHT = 13
/** Around the centre of a joint. */
const RING = 9

/** Where a label may stand beside its joint, the usual place first. */
const places = (width: number): [x: number, y: number][] => [
  [10, -8],
  [10, 18],
  [-10 - width, -8],
  [-10 - width, 18],
  [13, 4],
  [-13 - width, 4],
  [-width / 2, -14],
  [-width / 2, 24],
]

/** Joints can lie closer than their labels are long: each label takes the first place that is free at this size. */
export function placeLabels(layer: SVGSVGElement, markers: readonly Marker[], scale: number): void {
  const taken = markers.map(({ pt: [x, y] }): Box => boxAt(x * scale - RING, y * scale - RING, 2 * RING, 2 * RING))
  for (const [at, { pt, label }] of markers.entries()) {
    const width = label.length * LETTER
    const boxes = places(width).map(([x, y]) => boxAt(pt[0] * scale + x, pt[1] * scale + y - HEIGHT + 2, width, HEIGHT))
    const free = boxes.findIndex(box => !taken.some((other, of) => of !== at && overlap(box, other)))
    const chosen = Math.max(0, free)
    taken.push(boxes[chosen]!)
    const [x, y] = places(width)[chosen]!
    const text = layer.children[at]?.lastElementChild
    text?.setAttribute('x', String(x))
    text?.setAttribute('y', String(y))
  }
}

const boxAt = (x: number, y: number, width: number, height: number): Box => [x, y, x + width, y + height]

const overlap = (a: Box, b: Box): boolean => a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3]
