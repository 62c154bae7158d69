// The surface on which a photo is marked: with the mouse, a finger or a pen.
import { askText } from '../../../base/page/dialogs.ts'
import { $ } from '../../../base/page/dom.ts'
import { followPointer } from '../../../base/page/follow-pointer.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { noteTyping } from '../../../base/page/patch.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { type Mark, type Point, surfaceFor, type Tool } from '../common/marks.ts'
import { pmDraw } from './draw-marks.ts'

/** As last chosen. */
export const brush: { tool: Tool; colour: string } = { tool: 'arrow', colour: '#e11d48' }

interface MarkedPhoto {
  photo?: ImageBitmap
  marks: Mark[]
}

/** What the open dialog shows. */
export let pm: MarkedPhoto = { marks: [] }

/** Stands in a form, which is unsaved once something was drawn. */
export const photoSurface: Html = html`<div class="markup"><canvas id="markup" width="900" height="560" data-drawn-apart></canvas></div>`

export const surface = (): HTMLCanvasElement | null => $<HTMLCanvasElement>('#markup')

export function startMarking(): void {
  pm.photo?.close()
  pm = { marks: [] }
  const canvas = surface()!
  canvas.addEventListener('pointerdown', event => brush.tool !== 'text' && event.button === 0 && draw(event))
  // Once the button is released: else the question would lose the keyboard again.
  canvas.addEventListener('click', event => brush.tool === 'text' && write(event))
  redraw()
}

function redraw(): void {
  const canvas = surface()
  if (canvas) pmDraw(canvas, pm.photo, pm.marks)
}

function draw(pressed: PointerEvent): void {
  const start = pointAt(pressed)
  const points: [Point, ...Point[]] = [start, start]
  const { tool } = brush
  add({ ...brush, points })
  followPointer(surface()!, pressed, event => {
    // A quick hand passes several points between two frames.
    if (tool === 'pen') points.push(...event.getCoalescedEvents().map(pointAt))
    else points[1] = pointAt(event)
    redraw()
  })
}

async function write(event: MouseEvent): Promise<void> {
  const opened = pm
  const point = pointAt(event)
  const words = await askText('Text')
  if (words && opened === pm) add({ ...brush, points: [point], words })
}

function add(mark: Mark): void {
  pm.marks.push(mark)
  changed()
}

export function undoMark(): void {
  pm.marks.pop()
  redraw()
}

function changed(): void {
  const canvas = surface()
  if (canvas) noteTyping(canvas)
  redraw()
}

function pointAt({ clientX, clientY }: MouseEvent): Point {
  const canvas = surface()!
  const { left, top, width, height } = canvas.getBoundingClientRect()
  return { x: ((clientX - left) * canvas.width) / width, y: ((clientY - top) * canvas.height) / height }
}

export async function takePhoto(file: File): Promise<void> {
  const opened = pm
  const photo = await readPhoto(file).catch(() => undefined)
  const canvas = surface()
  if (!canvas || opened !== pm) return photo?.close()
  if (!photo) return showFailure(`“${file.name}” cannot be shown as a photo: save it as a JPEG first`)
  pm.photo?.close()
  pm.photo = photo
  Object.assign(canvas, { width: photo.width, height: photo.height })
  changed()
}

/** In the size in which it is marked, and upright however the camera was held. */
async function readPhoto(file: File): Promise<ImageBitmap> {
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await new Promise((resolve, reject) => Object.assign(image, { onload: resolve, onerror: reject }))
    const { width, height } = surfaceFor(image.naturalWidth, image.naturalHeight)
    return await createImageBitmap(file, { resizeWidth: width, resizeHeight: height, resizeQuality: 'high' })
  } finally {
    URL.revokeObjectURL(image.src)
  }
}
