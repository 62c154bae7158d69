// The photo with its marks, as it is shown and saved.
import { letterHeight, lineWidth, type Mark, type Tool } from '../common/marks.ts'

type Surface = CanvasRenderingContext2D

/**
 * Paints everything anew on each call, so a mark that was undone or is still being dragged leaves
 * no trace. The photo fills whatever size the canvas has.
 */
export function pmDraw(canvas: HTMLCanvasElement, photo: ImageBitmap | undefined, marks: readonly Mark[]): void {
  const surface = canvas.getContext('2d')!
  const { width, height } = canvas
  surface.fillStyle = '#222'
  surface.fillRect(0, 0, width, height)
  if (photo) surface.drawImage(photo, 0, 0, width, height)
  else {
    surface.fillStyle = '#ccc'
    surface.font = '20px sans-serif'
    surface.fillText('Choose a photo above', 30, 50)
  }
  // A canvas 1000 pixels wide gets lines of 4. This goes before the marks because the arrow head
  // is measured from it.
  surface.lineWidth = lineWidth(width)
  surface.lineCap = surface.lineJoin = 'round'
  for (const mark of marks) {
    // Set for each mark, since text leaves a black stroke behind.
    surface.strokeStyle = surface.fillStyle = mark.colour
    DRAWN[mark.tool](surface, mark)
  }
}

const DRAWN: Record<Tool, (surface: Surface, mark: Mark) => void> = {
  pen: drawLine,
  circle(surface, { points }) {
    const [start, end] = [points[0], points.at(-1)!]
    // A drag to the left would give a negative radius, which ellipse rejects; a mere click still
    // gets a radius of 1.
    const half = (from: number, to: number) => Math.max(1, Math.abs(to - from) / 2)
    surface.beginPath()
    surface.ellipse(
      (start.x + end.x) / 2,
      (start.y + end.y) / 2,
      half(start.x, end.x),
      half(start.y, end.y),
      0,
      0,
      2 * Math.PI,
    )
    surface.stroke()
  },
  arrow(surface, mark) {
    const [start, end] = [mark.points[0], mark.points.at(-1)!]
    // With lines of 4 the head is 20 long: its corners lie about 18 behind the tip and 9 to either
    // side.
    const direction = Math.atan2(end.y - start.y, end.x - start.x)
    const length = 5 * surface.lineWidth
    drawLine(surface, mark)
    surface.beginPath()
    surface.moveTo(end.x, end.y)
    for (const side of [direction - 0.45, direction + 0.45])
      surface.lineTo(end.x - length * Math.cos(side), end.y - length * Math.sin(side))
    surface.fill()
  },
  text(surface, { points: [{ x, y }], words = '', colour }) {
    surface.font = `bold ${letterHeight(surface.canvas.width)}px sans-serif`
    // The outline goes first, so that the fill covers its inner half.
    surface.strokeStyle = '#000'
    surface.strokeText(words, x, y)
    surface.fillStyle = colour
    surface.fillText(words, x, y)
  },
}

/**
 * On an empty path the first lineTo only sets the starting point.
 */
function drawLine(surface: Surface, { points }: Mark): void {
  surface.beginPath()
  for (const { x, y } of points) surface.lineTo(x, y)
  surface.stroke()
}
