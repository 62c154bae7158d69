// Finds room on a drawing for a circle around each joint and for its tag, so that no markup covers what is drawn.
import type { Box, DrawnPage, Point, Segment } from '../../../papers/documents/common/drawn-page.ts'
import { centreOf, distance, distanceToBox, doCross, sidesOf } from '../../../papers/documents/common/geometry.ts'
import { type Ground, routeLeader, WALL } from './leader-route.ts'
import { PageGrid } from './page-grid.ts'

interface TagItem {
  id: string
  pt: Point
  /** Lines of its tag. */
  lines: string[]
}

interface PlacedTag {
  id: string
  /** Of the circle around the joint. */
  radius: number
  /** Null when the page has no room for it. */
  box: Box | null
  /** From the circle to the box. */
  leader: Point[] | null
}

interface TagOptions {
  /** Of the tags, in points. */
  fontSize?: number
  /** Where tags may stand: by default the page but for its edge. */
  area?: Box
  /** Where none may stand. */
  keepOut?: Box[]
  /** Centre lines of the pipe. */
  pipeSegs?: Segment[]
  /** Largest radius of a circle. */
  circle?: number
  /** Size of a box that is placed where the tags have left room; on a full sheet it comes out smaller. */
  legend?: { w: number; h: number }
}

type Page = Pick<DrawnPage, 'width' | 'height' | 'paths' | 'chars' | 'annots' | 'pictures'>

export function place(page: Page, items: TagItem[], options: TagOptions = {}) {
  const { fontSize = 18, circle = 15, legend, area = [30, 30, page.width - 30, page.height - 30] } = options
  const drawn = whatIsDrawn(page, options)
  const placed = items.map(
    ({ id, pt }): PlacedTag => ({ id, radius: circleRadius(pt, page, items, circle), box: null, leader: null }),
  )
  const sheet = () => ({ ...drawn, ...whatIsTaken(page, items, placed), area })
  const crowd = items.map(({ pt }) => items.filter(other => distance(other.pt, pt) < 160).length)
  const order = [...items.keys()].sort((a, b) => crowd[b]! - crowd[a]!)
  const findRoomFor = (at: number) =>
    Object.assign(placed[at]!, findRoom(sheet(), items[at]!, placed[at]!.radius, fontSize))
  order.forEach(findRoomFor)
  // Where leaders cross after all, these joints look for room again, the others first.
  for (const at of order) {
    const crossed = order.filter(other => doLeadersCross(placed[at]!, placed[other]!))
    if (!crossed.length) continue
    const former = placed.map(tag => ({ ...tag }))
    for (const one of [at, ...crossed]) Object.assign(placed[one]!, { box: null, leader: null })
    ;[...crossed, at].forEach(findRoomFor)
    if ([at, ...crossed].some(one => !placed[one]!.box)) placed.splice(0, placed.length, ...former)
  }
  return { items: placed, legend: legend ? roomForLegend(sheet(), legend) : null }
}

/** A circle that touches neither a text nor the circle of the next joint. */
function circleRadius([x, y]: Point, { chars }: Page, items: TagItem[], largest: number): number {
  const apart = items.map(({ pt }) => distance(pt, [x, y])).filter(distance => distance > 0)
  let nearest = Math.min(largest + 1, ...apart.map(distance => distance / 2))
  for (const char of chars) nearest = Math.min(nearest, distanceToBox([x, y], sidesOf(char)))
  return Math.max(5.5, nearest - 1)
}

function doLeadersCross({ leader: one }: PlacedTag, { leader: other }: PlacedTag): boolean {
  const lines = (points: Point[] | null) => (points ?? []).slice(1).map((to, at): Segment => [points![at]!, to])
  return lines(one).some(a => lines(other).some(b => doCross(a, b)))
}

interface Drawn {
  text: PageGrid
  linework: PageGrid
  pipe: PageGrid
}

interface Taken {
  /** By circles and tags. */
  occupied: PageGrid
  leaders: PageGrid
}

type Sheet = Drawn & Taken & { area: Box }

function whatIsDrawn(page: Page, { keepOut = [], pipeSegs = [] }: TagOptions): Drawn {
  const [text, linework, pipe] = [new PageGrid(page), new PageGrid(page), new PageGrid(page)]
  for (const char of page.chars) text.markBox(sidesOf(char), 3)
  // A large picture is a scan under everything.
  const logos = page.pictures.filter(([x0, y0, x1, y1]) => (x1 - x0) * (y1 - y0) < 0.5 * page.width * page.height)
  for (const box of [...keepOut, ...logos]) text.markBox(box)
  for (const { subtype, rect, line } of page.annots) {
    if (line) linework.markLine(line, 1)
    else if (subtype !== 'Link' && subtype !== 'Popup') text.markBox(rect, 3)
  }
  for (const { segs } of page.paths) for (const line of segs) linework.markLine(line, 1)
  for (const line of pipeSegs) pipe.markLine(line, 3)
  return { text, linework, pipe }
}

function whatIsTaken(page: Page, items: TagItem[], placed: PlacedTag[]): Taken {
  const [occupied, leaders] = [new PageGrid(page), new PageGrid(page)]
  placed.forEach(({ radius, box, leader }, at) => {
    occupied.markDisc(items[at]!.pt, radius + 3)
    if (box) occupied.markBox(box, 2)
    // So wide that no other slips through between two cells.
    leader?.slice(1).forEach((point, before) => {
      leaders.markLine([leader[before]!, point], 4)
    })
  })
  return { occupied, leaders }
}

/** Places that are looked at closely, and those to which a leader is drawn to compare them. */
const [PLACES, WAYS] = [60, 14]

/** The tag stands near its joint, on few lines, and its leader is short and straight. */
function findRoom(sheet: Sheet, { pt, lines }: TagItem, radius: number, fontSize: number) {
  const width = Math.ceil(Math.max(...lines.map(line => textWidth(line, fontSize))) + 16)
  const height = Math.ceil(lines.length * fontSize * 1.15 + 10)
  const places = placesAround(sheet, pt, width, height)
    .sort((a, b) => a.score - b.score)
    .slice(0, PLACES)
    .sort((a, b) => a.score + 0.6 * a.away - b.score - 0.6 * b.away)
    .slice(0, WAYS)
  // Leaders cross each other only where there is no other way.
  for (const leaderCost of [WALL, 40]) {
    const ground = groundOf(sheet, leaderCost)
    let best: { box: Box; leader: Point[]; total: number } | undefined
    for (const { box, score } of places) {
      // No leader is shorter than the straight one.
      if (best && score + 1.2 * (distanceToBox(pt, box) - radius) >= best.total) continue
      const leader = routeLeader(ground, pt, radius, box)
      const total = leader && score + 1.2 * lengthAlong(leader) + 90 * (leader.length - 2)
      if (total !== null && total < (best?.total ?? Infinity)) best = { box, leader: leader!, total }
    }
    if (best) return { box: best.box, leader: best.leader }
  }
}

const lengthAlong = (points: Point[]): number =>
  points.slice(1).reduce((sum, point, before) => sum + distance(points[before]!, point), 0)

/** Clear places on rings around the joint. The lower the score, the better. */
function placesAround(sheet: Sheet, [x, y]: Point, width: number, height: number) {
  const { area, text, pipe, occupied, leaders, linework } = sheet
  const found: { box: Box; score: number; away: number }[] = []
  for (let ring = 60; ring <= 560 && found.length <= 400; ring += 12) {
    const points = Math.max(16, Math.round((2 * Math.PI * ring) / 18))
    for (let at = 0; at < points; at++) {
      const angle = (2 * Math.PI * at) / points
      const left = x + ring * Math.cos(angle) - width / 2
      const top = y + ring * Math.sin(angle) - height / 2
      const box: Box = [left, top, left + width, top + height]
      if (left < area[0] || top < area[1] || box[2] > area[2] || box[3] > area[3]) continue
      if (text.count(box, 2) || pipe.count(box, 4) || occupied.count(box, 4) || leaders.count(box, 3)) continue
      found.push({ box, score: 25 * linework.count(box, 2) + ring, away: distance(centreOf(box), [x, y]) })
    }
  }
  return found
}

function groundOf({ text, occupied, linework, pipe, leaders }: Sheet, leaderCost: number): Ground {
  const costs = new Uint8Array(linework.cells.length)
  for (let cell = 0; cell < costs.length; cell++) {
    if (text.cells[cell] || occupied.cells[cell] || (leaderCost === WALL && leaders.cells[cell])) costs[cell] = WALL
    else costs[cell] = 3 * linework.cells[cell]! + 6 * pipe.cells[cell]! + leaderCost * leaders.cells[cell]!
  }
  return { columns: linework.columns, rows: linework.rows, costs }
}

/** Parts of its size at which a legend can still be read. */
const LEGEND_SIZES = [1, 0.75, 0.55]

function roomForLegend(sheet: Sheet, { w, h }: { w: number; h: number }): Box | null {
  for (const part of LEGEND_SIZES) {
    const box = lowestRoom(sheet, w * part, h * part)
    if (box) return box
  }
  return null
}

/** Low on the page, and rather on its left. */
function lowestRoom({ area, ...grids }: Sheet, w: number, h: number): Box | null {
  const all = Object.values(grids)
  let best: { box: Box; score: number } | undefined
  for (let bottom = area[3]; bottom - h >= area[1]; bottom -= 12) {
    for (let left = area[0] + 10; left + w <= area[2]; left += 12) {
      const score = area[3] - bottom + 0.2 * left
      const box: Box = [left, bottom - h, left + w, bottom]
      if ((!best || score < best.score) && all.every(grid => !grid.count(box, 4))) best = { box, score }
    }
  }
  return best?.box ?? null
}

/** An estimate that suits most fonts. */
export const textWidth = (text: string, size: number): number =>
  [...text].reduce((sum, char) => sum + widthOf(char), 0) * size

const widthOf = (char: string): number =>
  /\d/.test(char) ? 0.556 : /\p{Lu}/u.test(char) ? 0.68 : /[-. ]/.test(char) ? 0.3 : 0.56
