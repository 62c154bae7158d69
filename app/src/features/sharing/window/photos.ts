// Photos that inspectors took of a weld with their phones, in the weld's drawer.
import { localTime } from '../../../base/kernel/common/days.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { modal } from '../../../base/page/dialogs.ts'
import { storedUrl } from '../../../base/page/files.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { weldDrawerExtras } from '../../welding/window/weld-form.ts'
import type { PhotoRecord } from '../common/records.ts'

/**
 * Missing parts drop out, so that joining them leaves no stray separators.
 */
const whenTaken = ({ by, at }: PhotoRecord): string[] => [by, at && localTime(at)].filter(Boolean)

function photosOf(weldId: string): Html | '' {
  // filter() makes a new list, so sorting it does not reorder db.photos. The times are compared as
  // text, the earliest first.
  const photos = db.photos.filter(photo => photo.weldId === weldId).sort((a, b) => (a.at < b.at ? -1 : 1))
  if (photos.length === 0) return ''
  return html`<h3>Photos (${photos.length})</h3>
    <div class="wide photos">${photos.map(
      photo => html`<button type="button" data-act="weld-photo" data-id="${photo.id}"
        title="${[photo.kind === 'spool' ? 'Spool tag' : 'Weld', ...whenTaken(photo)].join(' · ')}">
        <img src="${storedUrl(photo.file)}" alt="not synced to this computer yet" loading="lazy"></button>`,
    )}</div>
    <p class="wide muted">Taken on Tolvex Inspector. Files are in the team folder under photos.</p>`
}

function showPhoto(id: string): void {
  const photo = db.photos.find(one => one.id === id)
  // The photo may have gone from db since the button was drawn.
  if (!photo) return
  void modal(() => ({
    wide: true,
    title: photo.kind === 'spool' ? 'Spool tag' : 'Weld photo',
    body: html`<p class="muted">${[photo.by, photo.device, ...whenTaken(photo).slice(1)].filter(Boolean).join(' · ')}</p>
      <img class="photo" src="${storedUrl(photo.file)}" alt="">`,
    foot: html`<button class="button main-action" data-act="close-modal" autofocus>Close</button>`,
  }))
}

export function installPhotos(): void {
  // A weld that is still being entered gets no photo section.
  weldDrawerExtras.add((weld, isNew) => !isNew && photosOf(weld.id))
  EXT.actions['weld-photo'] = button => {
    // The browser gives a width of 0 while a picture is not loaded or could not be. A click then
    // does nothing, instead of opening a dialog around a picture that is not on this computer.
    const isThere = (button.querySelector('img')?.naturalWidth ?? 0) > 0
    if (isThere) showPhoto(button.dataset.id ?? '')
  }
}
