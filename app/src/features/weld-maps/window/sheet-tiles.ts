// The picture of one sheet, in tiles that the painter draws at exactly the size in which the sheet is shown. While
// those of a new size are on their way, the old ones lie beneath them, enlarged or reduced.
import { picture } from './sheet-pictures.ts'

/** In pixels. Large pictures hold the window up while they are shown. */
const TILE = 512
/** Those out of sight go first. */
const MOST_TILES = 120

/** Where a sheet lies in the view: pixels of the page for each point, and the place of its upper left corner. */
export interface Placing {
  scale: number
  x: number
  y: number
}

export interface View {
  width: number
  height: number
}

interface Level {
  /** Pixels of the screen for each point. */
  scale: number
  box: HTMLElement
  tiles: Map<string, HTMLCanvasElement>
}

export interface SheetSource {
  file: string
  /** From 0. */
  page: number
  /** In points. */
  width: number
  height: number
}

export class SheetTiles {
  readonly source: SheetSource
  readonly element = document.createElement('div')
  /** Why it cannot be drawn. */
  problem = ''
  /** The first one is the whole sheet as it fits the view; it stays. */
  private levels: Level[] = []
  private placing: Placing = { scale: 1, x: 0, y: 0 }

  constructor(source: SheetSource) {
    this.source = source
    this.element.className = 'sheet'
  }

  place(placing: Placing): void {
    this.placing = placing
    for (const level of this.levels) this.placeLevel(level)
  }

  private placeLevel({ box, scale }: Level): void {
    const { x, y, scale: wanted } = this.placing
    box.style.transform = `translate(${x}px, ${y}px) scale(${(wanted * devicePixelRatio) / scale})`
  }

  /** From now on the picture is sharp at this size. */
  sharpen(): void {
    const scale = this.placing.scale * devicePixelRatio
    const known = this.levels.findIndex(level => level.scale === scale)
    const level = this.levels[known] ?? this.newLevel(scale)
    // The one that is wanted lies on top of the others.
    if (known > 0) this.levels.splice(known, 1)
    if (known !== 0) this.levels.push(level)
    this.levels[0]?.box.classList.add('paper')
    this.element.append(level.box)
  }

  private newLevel(scale: number): Level {
    const box = document.createElement('div')
    const { width, height } = this.source
    const size = (points: number) => `${(points * scale) / devicePixelRatio}px`
    Object.assign(box.style, { width: size(width), height: size(height) })
    const level = { scale, box, tiles: new Map() }
    this.placeLevel(level)
    return level
  }

  /** Draws the next tile that is missing in the view; false when there is none. */
  async drawNext(view: View): Promise<boolean> {
    const level = this.wanted()
    const next = !this.problem && level && this.missing(level, view)
    if (!level || !next) {
      this.tidy(view)
      return false
    }
    const { file, page } = this.source
    const [column, row] = next
    const whole = this.pixels(level)
    const x = column * TILE
    const y = row * TILE
    const part = [x, y, Math.min(TILE, whole[0] - x), Math.min(TILE, whole[1] - y)] as const
    const drawn = await picture({ file, page, whole, part }).catch(({ message }: Error) => {
      this.problem = message
    })
    if (!drawn) return false
    const tile = document.createElement('canvas')
    tile.width = drawn.width
    tile.height = drawn.height
    const toPage = (pixels: number) => `${pixels / devicePixelRatio}px`
    Object.assign(tile.style, {
      left: toPage(x),
      top: toPage(y),
      width: toPage(tile.width),
      height: toPage(tile.height),
    })
    tile.getContext('bitmaprenderer')!.transferFromImageBitmap(drawn)
    level.tiles.set(String(next), tile)
    level.box.append(tile)
    return true
  }

  private wanted(): Level | undefined {
    return this.levels.find(({ scale }) => scale === this.placing.scale * devicePixelRatio) ?? this.levels.at(-1)
  }

  private pixels({ scale }: Level): readonly [number, number] {
    const { width, height } = this.source
    return [Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale))]
  }

  /** The tile nearest to the middle of the view. */
  private missing(level: Level, view: View): readonly [number, number] | undefined {
    const [left, top, right, bottom] = this.inView(level, view)
    let found: readonly [number, number] | undefined
    let nearest = Infinity
    for (let row = top; row <= bottom; row++) {
      for (let column = left; column <= right; column++) {
        const away = Math.hypot(column - (left + right) / 2, row - (top + bottom) / 2)
        if (away >= nearest || level.tiles.has(`${column},${row}`)) continue
        found = [column, row]
        nearest = away
      }
    }
    return found
  }

  /** First and last column and row. The whole sheet is drawn as it fits. */
  private inView(level: Level, view: View): [number, number, number, number] {
    const [width, height] = this.pixels(level)
    const last = [Math.ceil(width / TILE) - 1, Math.ceil(height / TILE) - 1] as const
    if (level === this.levels[0]) return [0, 0, ...last]
    const { x, y, scale } = this.placing
    const at = (place: number, most: number) =>
      Math.min(most, Math.max(0, Math.floor((place * level.scale) / scale / TILE)))
    return [at(-x, last[0]), at(-y, last[1]), at(view.width - x, last[0]), at(view.height - y, last[1])]
  }

  /** Once the wanted size is there, the others go, and tiles that lie far outside the view. */
  private tidy(view: View): void {
    const wanted = this.wanted()
    for (const level of this.levels.slice(1)) if (level !== wanted) this.drop(level)
    if (!wanted || wanted === this.levels[0] || wanted.tiles.size <= MOST_TILES) return
    const [left, top, right, bottom] = this.inView(wanted, view)
    for (const [key, tile] of wanted.tiles) {
      const [column = 0, row = 0] = key.split(',').map(Number)
      if (column >= left - 1 && column <= right + 1 && row >= top - 1 && row <= bottom + 1) continue
      release(tile)
      wanted.tiles.delete(key)
    }
  }

  private drop(level: Level): void {
    for (const tile of level.tiles.values()) release(tile)
    level.box.remove()
    this.levels.splice(this.levels.indexOf(level), 1)
  }

  remove(): void {
    for (const level of [...this.levels]) this.drop(level)
    this.element.remove()
  }
}

/** Its memory is free at once. */
function release(tile: HTMLCanvasElement): void {
  tile.width = 0
  tile.remove()
}
