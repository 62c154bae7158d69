// The drawing as one works on it: zoomed around the pointer, dragged about, with a marker on each joint that can be
// selected and moved. The wheel and the pointer only note where things should be; one frame at a time applies it.
import { followPointer } from '../../../base/page/follow-pointer.ts'
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import { distance } from '../../../papers/documents/common/geometry.ts'
import { drawMarkers, type Marker, placeLabels, placeMarkers } from './joint-markers.ts'
import { type Placing, type SheetSource, SheetTiles } from './sheet-tiles.ts'

export interface Sheet extends SheetSource {
  id: string
}

interface Listener {
  select(joint: string): void
  add(place: Point): void
  move(joint: string, place: Point): void
  /** The shown sheet cannot be drawn. */
  failed(why: string): void
}

const LEAST_ZOOM = 0.5
const MOST_ZOOM = 8
/** Around the sheet, in pixels. */
const MARGIN = 16
/** So much of the sheet stays in the view. */
const LEAST_SEEN = 80
/** After the last change of the zoom the sheet is drawn in its new size. */
const SETTLED_MS = 80
/** In points: a click with a restless hand moves nothing. */
const LEAST_DRAG = 3

export class SheetView {
  private readonly place: HTMLElement
  private readonly listener: Listener
  mode: 'select' | 'add' = 'select'
  /** 1 when the sheet is as wide as the view. */
  zoom = 1
  /** Pixels for each point at zoom 1; 0 before the first fit. */
  private base = 0
  private size = { width: 0, height: 0 }
  private x = 0
  private y = 0
  private sheet: Sheet | undefined
  private markers: readonly Marker[] = []
  private selected = ''
  private readonly drawn = new Map<string, SheetTiles>()
  private readonly desk = document.createElement('div')
  private readonly layer = document.createElementNS('http://www.w3.org/2000/svg', 'svg')

  constructor(place: HTMLElement, listener: Listener) {
    this.place = place
    this.listener = listener
    this.desk.className = 'desk'
    this.layer.classList.add('markers')
    place.append(this.desk, this.layer)
    place.addEventListener('pointerdown', event => this.press(event))
    place.addEventListener('wheel', event => this.wheel(event), { passive: false })
    // To ask the page for its size each time would have it laid out anew.
    new ResizeObserver(([entry]) => {
      const { width, height } = entry!.contentRect
      const isOtherWidth = width !== this.size.width
      this.size = { width, height }
      if (!this.base || (isOtherWidth && this.isFitted())) this.fit()
    }).observe(place)
  }

  /** `near` are the sheets that are probably looked at next: they are drawn ahead. */
  show(sheet: Sheet | undefined, near: readonly Sheet[] = []): void {
    const isOther = sheet?.id !== this.sheet?.id
    this.sheet = sheet
    const wanted = new Map([sheet, ...near].flatMap(one => (one ? [[one.id, one]] : [])))
    for (const [id, tiles] of this.drawn) {
      if (wanted.has(id)) continue
      tiles.remove()
      this.drawn.delete(id)
    }
    for (const [id, one] of wanted) {
      if (this.drawn.has(id)) continue
      const tiles = new SheetTiles(one)
      this.drawn.set(id, tiles)
      this.place.prepend(tiles.element)
      if (this.base) this.fitAhead(tiles)
    }
    // The others lie beneath the desk: what was hidden until now would take a tenth of a second to show.
    for (const [id, { element }] of this.drawn) element.classList.toggle('shown', id === sheet?.id)
    if (isOther) {
      this.setMode('select')
      this.base = 0
      this.fit()
    }
    void this.draw()
  }

  fit(): void {
    if (!this.sheet || this.widthToFit() < 50) return
    Object.assign(this, { base: this.widthToFit() / this.sheet.width, zoom: 1, x: MARGIN + 2, y: MARGIN })
    for (const tiles of this.drawn.values()) this.fitAhead(tiles)
    this.placeLabels()
    this.apply()
    void this.draw()
  }

  /** Nobody has zoomed or moved it since. */
  private isFitted = (): boolean => this.zoom === 1 && this.x === MARGIN + 2 && this.y === MARGIN

  private widthToFit = (): number => this.size.width - 2 * MARGIN - 4

  private fitAhead(tiles: SheetTiles): void {
    tiles.place({ scale: this.widthToFit() / tiles.source.width, x: MARGIN + 2, y: MARGIN })
    tiles.sharpen()
  }

  /** What is under the pointer stays where it is; without one the selected joint, or the middle of the view. */
  setZoom(zoom: number, at?: MouseEvent): void {
    const next = Math.min(MOST_ZOOM, Math.max(LEAST_ZOOM, zoom))
    const [x, y] = at ? this.inView(at) : this.middle()
    const change = next / this.zoom
    this.zoom = next
    this.x = x - (x - this.x) * change
    this.y = y - (y - this.y) * change
    this.apply()
    this.settle()
  }

  private middle(): Point {
    const { width, height } = this.size
    const { scale } = this.placing
    const [x, y] = this.markers.find(({ id }) => id === this.selected)?.pt ?? [-1, -1]
    const selected: Point = [this.x + x * scale, this.y + y * scale]
    const isSeen = x >= 0 && selected[0] > 0 && selected[0] < width && selected[1] > 0 && selected[1] < height
    return isSeen ? selected : [width / 2, height / 2]
  }

  pan(dx: number, dy: number): void {
    this.moveTo(this.x + dx, this.y + dy)
  }

  private moveTo(x: number, y: number): void {
    this.x = x
    this.y = y
    this.apply()
    this.settle()
  }

  setMarkers(markers: readonly Marker[], selected: string): void {
    const areOther = markers !== this.markers
    this.markers = markers
    this.selected = selected
    drawMarkers(this.layer, markers, selected)
    if (areOther) this.placeLabels()
    placeMarkers(this.layer, markers, this.placing)
  }

  setMode(mode: 'select' | 'add'): void {
    this.mode = mode
    this.place.classList.toggle('adding', mode === 'add')
  }

  /** Puts a joint in the middle of the view; with `ifHidden` only when it is not in sight. */
  scrollTo(joint: string, ifHidden = false): void {
    const marker = this.markers.find(({ id }) => id === joint)
    if (!marker || !this.base) return
    const { width, height } = this.size
    const { scale } = this.placing
    const [x, y] = [marker.pt[0] * scale, marker.pt[1] * scale]
    const isSeen = (at: number, size: number) => at > 3 * MARGIN && at < size - 3 * MARGIN
    if (ifHidden && isSeen(this.x + x, width) && isSeen(this.y + y, height)) return
    this.moveTo(width / 2 - x, height / 2 - y)
  }

  private get placing(): Placing {
    return { scale: this.base * this.zoom, x: this.x, y: this.y }
  }

  private frame = 0

  private apply(): void {
    this.frame ||= requestAnimationFrame(() => {
      this.frame = 0
      this.keepInSight()
      if (!this.sheet || !this.base) return
      this.drawn.get(this.sheet.id)?.place(this.placing)
      placeMarkers(this.layer, this.markers, this.placing)
    })
  }

  private placeLabels(): void {
    if (this.base) placeLabels(this.layer, this.markers, this.placing.scale)
  }

  private keepInSight(): void {
    if (!this.sheet) return
    const { scale } = this.placing
    // Between two pixels of the screen the drawing would be blurred.
    const within = (at: number, size: number, view: number) =>
      Math.round(Math.min(view - LEAST_SEEN, Math.max(LEAST_SEEN - size, at)) * devicePixelRatio) / devicePixelRatio
    this.x = within(this.x, this.sheet.width * scale, this.size.width)
    this.y = within(this.y, this.sheet.height * scale, this.size.height)
  }

  private settling: ReturnType<typeof setTimeout> | undefined

  private settle(): void {
    clearTimeout(this.settling)
    this.settling = setTimeout(() => {
      if (this.sheet && this.base) this.drawn.get(this.sheet.id)?.sharpen()
      this.placeLabels()
      void this.draw()
    }, SETTLED_MS)
  }

  private isDrawing = false

  /** One tile in each frame: the shown sheet first, then those that are probably looked at next. */
  private async draw(): Promise<void> {
    if (this.isDrawing) return
    this.isDrawing = true
    while (await this.drawNext()) await new Promise(requestAnimationFrame)
    this.isDrawing = false
  }

  private async drawNext(): Promise<boolean> {
    const shown = this.drawn.get(this.sheet?.id ?? '')
    for (const tiles of new Set([shown, ...this.drawn.values()])) {
      if (tiles && this.base && (await tiles.drawNext(this.size))) return true
    }
    if (shown?.problem && !this.told.has(shown)) {
      this.told.add(shown)
      this.listener.failed(shown.problem)
    }
    return false
  }

  private readonly told = new WeakSet<SheetTiles>()

  private inView({ clientX, clientY }: MouseEvent): Point {
    const { left, top } = this.place.getBoundingClientRect()
    return [clientX - left, clientY - top]
  }

  private pointOf(event: MouseEvent): Point {
    const [x, y] = this.inView(event)
    const { scale } = this.placing
    return [(x - this.x) / scale, (y - this.y) / scale]
  }

  private wheel(event: WheelEvent): void {
    event.preventDefault()
    const { deltaX, deltaY, ctrlKey, metaKey } = event
    if (!ctrlKey && !metaKey) return this.pan(-deltaX, -deltaY)
    // Two fingers on a touchpad send many small steps.
    const steps = Math.min(1, Math.abs(deltaY) / 50)
    this.setZoom(this.zoom * 1.15 ** (deltaY < 0 ? steps : -steps), event)
  }

  private press(event: PointerEvent): void {
    const isPan = event.button === 1
    if (!this.sheet || !this.base || (event.button !== 0 && !isPan)) return
    const joint = (event.target as Element).closest('[data-joint]') ? this.nearest(event) : undefined
    if (joint && !isPan) {
      this.drag(joint, event)
      this.listener.select(joint)
    } else if (this.mode === 'add' && !isPan) this.listener.add(this.pointOf(event))
    else this.dragSheet(event)
  }

  /** Of markers that overlap, the one that was meant. */
  private nearest(event: MouseEvent): string {
    const point = this.pointOf(event)
    return this.markers.reduce((a, b) => (distance(a.pt, point) <= distance(b.pt, point) ? a : b)).id
  }

  private dragSheet(pressed: PointerEvent): void {
    const [x, y] = [this.x - pressed.clientX, this.y - pressed.clientY]
    followPointer(this.place, pressed, event => this.moveTo(x + event.clientX, y + event.clientY))
  }

  private drag(joint: string, pressed: PointerEvent): void {
    const start = this.pointOf(pressed)
    let place: Point | undefined
    followPointer(
      this.place,
      pressed,
      event => {
        const now = this.pointOf(event)
        if (!place && distance(start, now) < LEAST_DRAG) return
        place = now
        this.markers = this.markers.map(marker => (marker.id === joint ? { ...marker, pt: now } : marker))
        this.apply()
      },
      () => place && this.listener.move(joint, place),
    )
  }
}
