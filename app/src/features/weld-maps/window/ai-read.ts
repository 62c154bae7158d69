// Has the user's own AI account look for the joints of a scanned sheet. A picture of the sheet leaves this computer only
// when the user has said so, for this sheet.
import { plural } from '../../../base/kernel/common/text.ts'
import { askConfirm, closeModal, modal } from '../../../base/page/dialogs.ts'
import { ACTIONS, fire } from '../../../base/page/events.ts'
import { html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import { drawable, sheetTools } from './drawings-tab.ts'
import { askHost } from './host.ts'
import { currentSheet } from './selection.ts'
import { picture } from './sheet-pictures.ts'
import { workOn } from './sheet-work.ts'

async function readSheet(): Promise<void> {
  const sheet = currentSheet()
  if (!sheet) return
  if (sheet.excluded) return toast('This sheet is left out of the package')
  const { hasKey, provider, providers, model } = await askHost('wm:assist:status')
  if (!hasKey) return tellOfKey()
  const { name } = providers.find(({ key }) => key === provider)!
  const question = `Send an image of ${sheet.number} to ${name} (${model}) to find joints? Joints it finds are added and marked for you to confirm.`
  if (!(await askConfirm(question, { ok: 'Send' }))) return
  let count = 0
  try {
    const isDone = await workOn(sheet.id, 'Asking your AI to read the sheet…', async sent => {
      const image = await imageOf(sent)
      const reading = await askHost('wm:assist:read', image)
      const { drawing, added } = await askHost('wm:iso:ai-merge', sent, reading, image.width, image.height)
      count = added
      return drawing
    })
    if (isDone) toast(`AI added ${plural(count, 'joint')} — each is marked for you to confirm`)
  } catch (failure) {
    showFailure((failure as Error).message)
  }
}

function tellOfKey(): void {
  void modal(() => ({
    title: 'AI read',
    body: html`<p>AI read sends an image of this sheet to <b>your own</b> AI account (Claude or OpenAI) to find joints on scanned isometrics. Add your key on the AI options page first. Vector PDFs don’t need it — the built-in engine reads them offline.</p>`,
    foot: html`<button class="button" data-act="close-modal">Close</button>
      <button class="button main-action" data-act="open-ai-options">Open AI options</button>`,
  }))
}

async function imageOf({ width, height, ...sheet }: WeldMapDrawing) {
  const whole = pictureSize(width, height)
  const drawn = await picture({ ...drawable({ width, height, ...sheet }), whole, part: [0, 0, ...whole], bare: true })
  const canvas = new OffscreenCanvas(...whole)
  canvas.getContext('bitmaprenderer')!.transferFromImageBitmap(drawn)
  const png = await canvas.convertToBlob({ type: 'image/png' })
  const pngBase64 = new Uint8Array(await png.arrayBuffer()).toBase64()
  return { pngBase64, width: whole[0], height: whole[1] }
}

/** In pixels. A larger one would be reduced, and the joints answered in pixels of what came of it. */
const WIDEST = 2400
const LONGEST = 2576
const MOST_PATCHES = 4784
const PATCH = 28
/** For each point of the drawing. */
const MOST_PIXELS = 3

function pictureSize(width: number, height: number): [width: number, height: number] {
  const patches = (scale: number) => Math.ceil((width * scale) / PATCH) * Math.ceil((height * scale) / PATCH)
  let scale = Math.min(MOST_PIXELS, WIDEST / width, LONGEST / Math.max(width, height))
  while (patches(scale) > MOST_PATCHES) scale *= 0.995
  return [Math.round(width * scale), Math.round(height * scale)]
}

export function installAiRead(): void {
  sheetTools.add(
    () =>
      html`<button class="button small" data-act="ai-read" data-once title="Send this sheet to your own AI (for scanned isos)">AI read</button>`,
  )
  ACTIONS['ai-read'] = readSheet
  ACTIONS['open-ai-options'] = () => {
    closeModal()
    fire('ai-options')
  }
}
