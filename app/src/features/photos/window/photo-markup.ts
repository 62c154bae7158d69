// "Mark up a photo": arrows, circles, lines and words on the photo of a defect, saved as a picture with its weld.
import { today } from '../../../base/kernel/common/days.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, headButtons } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { cancelButton, closeModal, modal, redrawDialog } from '../../../base/page/dialogs.ts'
import { formData, part } from '../../../base/page/dom.ts'
import { datalist, field, fieldError, textInput } from '../../../base/page/fields.ts'
import { keepFile } from '../../../base/page/files.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { takeOwnFiles } from '../../intake/window/drop.ts'
import { myName } from '../../quality/window/user.ts'
import { weldChoices, weldNamed } from '../../welding/common/named-weld.ts'
import type { MarkupEntry, WeldRecord } from '../../welding/common/records.ts'
import { weldDrawerExtras } from '../../welding/window/weld-form.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { TOOLS, type Tool } from '../common/marks.ts'
import { brush, photoSurface, pm, startMarking, surface, takePhoto, undoMark } from './marked-photo.ts'

const JPEG_QUALITY = 0.88

/**
 * What pm-save runs: nothing until a dialog has been opened, then the saving for that dialog.
 */
let save = async (): Promise<void> => {}

function markUpPhoto(weldId?: string): void {
  const weld = pWelds().find(({ id }) => id === weldId)
  // The id and number as they were on opening; saveMarked compares the field with them later.
  // Without a weld the field starts empty.
  const openedFor = weld && { id: weld.id, weldNo: weld.weldNo ?? '' }
  // Given as a function so that redrawDialog can build the body again with the tool chosen since.
  void modal(() => ({
    title: 'Photo markup',
    wide: true,
    body: html`<div class="toolbar">
        <label class="button">Choose a photo<input type="file" accept="image/*" data-input="pm-photo"></label>
        ${chips(
          'pm-tool',
          brush.tool,
          TOOLS.map(tool => [tool, tool]),
        )}
        <input type="color" value="${brush.colour}" data-input="pm-colour" aria-label="Colour" title="Colour of the next marks">
        <button type="button" class="button" data-act="pm-undo">Undo</button>
      </div>
      <form id="markupForm" data-draft data-submit="pm-save">
        ${photoSurface}
        <div class="fields">${field('Attach to weld', textInput('weldNo', openedFor?.weldNo, { list: 'markupWelds' }))}
          ${field('Note', textInput('note', ''))}</div>
      </form>
      ${datalist('markupWelds', weldChoices(pWelds()))}`,
    foot: html`${cancelButton}<button class="button main-action" data-act="pm-save" form="markupForm">Save marked-up photo</button>`,
  }))
  // Has to follow modal, because it attaches its listeners to the canvas in the dialog.
  startMarking()
  // While one save is running, save does nothing, so a second press cannot store the photo twice.
  // It is restored however the attempt ends, so that a wrong weld number can be corrected and
  // saved again.
  const saveOnce = async () => {
    save = async () => {}
    await saveMarked(openedFor).finally(() => {
      save = saveOnce
    })
  }
  save = saveOnce
}

async function saveMarked(openedFor: { id: string; weldNo: string } | undefined): Promise<void> {
  const canvas = surface()
  if (!canvas) return
  if (!pm.photo) return toast('Choose a photo first')
  const form = part<HTMLFormElement>('markupForm')
  const { weldNo, note } = formData(form) as { weldNo: string; note: string }
  // Other drawings may have a weld of the same number.
  const isUnchanged = openedFor && nameKey(weldNo) === nameKey(openedFor.weldNo)
  // Opened from weld 4 on ISO-2 and left at "4", the search covers that weld alone and finds it.
  // The same "4" typed into a dialog opened without a weld is looked up among all of them, and is
  // refused if two drawings have one.
  const { weld, problem } = weldNamed(weldNo, isUnchanged ? pWelds().filter(({ id }) => id === openedFor.id) : pWelds())
  if (problem) return fieldError(form, 'weldNo', problem)

  let stored: string
  try {
    // The canvas already shows photo and marks together, so its picture is what gets stored. The
    // dialog is still open at this point: if storing fails, the drawing is not lost.
    const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', JPEG_QUALITY))
    stored = await keepFile('photos', picture!, `${weld ? `weld-${weld.weldNo}` : 'markup'}.jpg`)
  } catch (failure) {
    return showFailure(`Could not save the photo: ${(failure as Error).message}`)
  }
  // The dialog may have been left while the file was being stored; closeModal must not then close
  // whatever has been opened since.
  if (form.isConnected) {
    settle(form)
    closeModal()
  }
  // A photo without a weld is allowed: the file is kept, and no record refers to it.
  if (!weld) return toast('Photo saved to the attachments folder')
  attach(weld.id, { stored, date: today(), note, by: myName() })
}

function attach(id: string, photo: MarkupEntry): void {
  // Looked up again by id, since the weld may have been deleted during the wait. The file is
  // stored by then, so the message says where it is.
  const weld = db.welds.find(one => one.id === id)
  if (!weld) return showFailure('This weld was deleted meanwhile. The photo is in the attachments folder.')
  // Added at the end, because the drawer numbers photos by position: the first stays "Photo 1".
  weld.markups = [...(weld.markups ?? []), photo]
  commit(weld)
  toast(`Photo attached to weld ${weld.weldNo}`)
}

const photosOf = ({ id, markups = [] }: WeldRecord): Html => html`<div class="field wide"><span>Marked-up photos</span>
  <div class="buttons">${markups.map(
    ({ stored, date, note }, at) =>
      html`<button type="button" class="button small" data-act="open-doc" data-doc="${stored}" title="${note}">Photo ${at + 1} · ${date}</button>`,
  )}<button type="button" class="button small" data-act="photo-markup" data-weld="${id}">+ Mark up a photo</button></div></div>`

export function installPhotoMarkup(): void {
  // A weld that is not saved yet could not be found by attach, so it gets no button.
  weldDrawerExtras.add((weld, isNew) => !isNew && photosOf(weld))
  headButtons.add(
    screen => screen === 'labels' && html`<button class="button" data-act="photo-markup">Mark up a photo</button>`,
  )
  Object.assign(EXT.actions, {
    'photo-markup': ({ dataset }: HTMLElement) => markUpPhoto(dataset.weld),
    'pm-tool'({ dataset }: HTMLElement) {
      brush.tool = dataset.v as Tool
      redrawDialog()
    },
    'pm-undo': undoMark,
    'pm-save': () => save(),
  })
  // A cancelled choice brings no file, and the photo already shown stays.
  EXT.inputs['pm-photo'] = ({ files }) => files?.[0] && takePhoto(files[0])
  EXT.inputs['pm-colour'] = ({ value }) => {
    brush.colour = value
  }
  // A photo that is dropped on the dialog is no paper to read.
  takeOwnFiles.extend(next => files => {
    // Only while the canvas is on the page is a dropped image taken. Of two images and a PDF, the
    // first image goes to the canvas, and the other image and the PDF are passed on.
    const photo = surface() && files.find(({ type }) => type.startsWith('image/'))
    if (photo) void takePhoto(photo)
    return next(photo ? files.filter(file => file !== photo) : files)
  })
}
