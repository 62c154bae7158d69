/*
 * Drives the running app through marking up a photo, first from a weld's drawer and then with the
 * weld typed by hand, and checks the saved records and the stored picture. The photo is made
 * inside the page, written to the app's folder and picked through the file chooser; marks are
 * drawn with the mouse. TAKEN and LOOK run in the page through evaluate, so they can use only
 * their arguments and what the page itself offers. The steps build on one another: the last counts
 * include the photo attached in the first half.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { database, weld } from '../../welding/testing/records.ts'

/** Grey, 3200 × 2000 pixels, taken with the camera held upright: it is shown 1000 wide and 1600 high. */
const TAKEN = async (): Promise<string> => {
  const canvas = new OffscreenCanvas(3200, 2000)
  const surface = canvas.getContext('2d')!
  surface.fillStyle = '#808080'
  surface.fillRect(0, 0, 3200, 2000)
  const jpeg = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer())
  const turned = [...'Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06\0\0\0\0\0\0'].map(c =>
    c.charCodeAt(0),
  )
  // The extra segment has to follow the two bytes that open a JPEG. Its length counts its own two
  // bytes, hence the + 2, and has a high byte of 0, so the segment must stay short.
  const parts = [jpeg.slice(0, 2), new Uint8Array([0xff, 0xe1, 0, turned.length + 2, ...turned]), jpeg.slice(2)]
  return new Uint8Array(await new Blob(parts).arrayBuffer()).toBase64()
}

async function choosePhoto({ page, folder }: TestApp): Promise<void> {
  const photo = join(folder, 'taken.jpg')
  writeFileSync(photo, await page.evaluate(TAKEN), 'base64')
  const choose = async () => {
    // The wait has to begin before the click, or the chooser could open unnoticed.
    const [picker] = await Promise.all([page.waitForFileChooser(), page.click('#modal .button:has([type=file])')])
    return picker
  }
  // Cancelling once first shows that a photo can still be chosen afterwards.
  await (await choose()).cancel()
  await (await choose()).accept([photo])
  // Upright the photo is 2000 × 3200, and 1600 / 3200 halves it to 1000 × 1600. The canvas starts
  // as 900 × 560, so this match means that the photo has arrived.
  await page.waitForSelector('#markup[width="1000"][height="1600"]')
}

/** From one point to another, each in parts of the photo's width and height. */
async function drag({ page }: TestApp, ...points: [x: number, y: number][]): Promise<void> {
  const { x, y, width, height } = (await (await page.$('#markup'))!.boundingBox())!
  for (const [at, [right, down]] of points.entries()) {
    await page.mouse.move(x + right * width, y + down * height)
    // Pressed at the first point only; a single point therefore makes a plain click, as the text
    // tool needs.
    if (at === 0) await page.mouse.down()
  }
  await page.mouse.up()
}

/** The size of a stored photo, and how red it is at these points. */
const LOOK = async (stored: string, points: [x: number, y: number][]) => {
  const photo = await createImageBitmap(await (await fetch(`stored/${stored}`)).blob())
  const surface = new OffscreenCanvas(photo.width, photo.height).getContext('2d', { willReadFrequently: true })!
  surface.drawImage(photo, 0, 0)
  const isRed = ([x, y]: [number, number]) => {
    const [red = 0, green = 0] = surface.getImageData(x * photo.width, y * photo.height, 1, 1).data
    // Grey has as much red as green, while the brush's first colour has 225 against 29. The margin
    // of 60 leaves room for what JPEG does to colours.
    return red > green + 60
  }
  return { size: [photo.width, photo.height], red: points.map(isRed) }
}

test('a photo is saved with its marks, for the weld whose drawer it was opened from', async () => {
  // Two welds share the number 4, so only the id can tell which of them gets the photo.
  const welds = [weld('4', { id: 'a', drawing: 'ISO-1' }), weld('4', { id: 'b', drawing: 'ISO-2' }), weld('5')]
  await using app = await openApp({ data: database({ welds }) })
  const { page } = app
  await app.act('open-weld', { id: 'b' })
  await page.locator('#drawer [data-act=photo-markup]').click()
  await app.act('pm-save')
  assert.equal(await app.said(), 'Choose a photo first')
  await choosePhoto(app)
  await drag(app, [0.1, 0.1], [0.3, 0.1])
  await app.act('pm-tool', { v: 'circle' })
  await drag(app, [0.4, 0.4], [0.6, 0.6])
  await drag(app, [0.8, 0.1], [0.9, 0.2])
  await app.act('pm-undo')
  await app.act('pm-tool', { v: 'text' })
  await drag(app, [0.1, 0.9])
  await page.keyboard.type('Undercut')
  await page.keyboard.press('Enter')

  // Neither the question nor a way out that was taken by mistake loses anything.
  await page.keyboard.press('Escape')
  await page.click('.question [value=stay]')
  await page.type('#modal [name=note]', '1.2 mm deep')
  await page.keyboard.press('Enter')
  await page.waitForSelector('#drawer ::-p-text(Photo 1 ·)')
  const [first, second] = (await app.saved()).welds
  const [photo = assert.fail()] = second?.markups ?? []
  assert.deepEqual([first?.markups, photo.note], [undefined, '1.2 mm deep'])
  assert.match(photo.stored, /^photos\/\w+-weld-4\.jpg$/)
  // The middle of the arrow's shaft, the top of the kept circle, its empty centre, and the top of
  // the circle that was undone.
  const arrow = [0.2, 0.1] as [number, number]
  const [ring, within, undone] = [
    [0.5, 0.4],
    [0.5, 0.5],
    [0.85, 0.1],
  ] as [number, number][]
  assert.deepEqual(await page.evaluate(LOOK, photo.stored, [arrow, ring!, within!, undone!]), {
    size: [1000, 1600],
    red: [true, true, false, false],
  })

  // Typed by hand, the number alone does not tell which weld it is.
  await app.act('photo-markup')
  await choosePhoto(app)
  const attachTo = async (name: string) => {
    await page.locator('#modal [name=weldNo]').fill(name)
    await app.act('pm-save')
  }
  await attachTo('4')
  assert.deepEqual(await app.texts('.field-error'), ['Several drawings have a weld 4: choose one from the list'])
  await attachTo('6')
  assert.deepEqual(await app.texts('.field-error'), ['Weld 6 is not in this project'])
  await attachTo('4 · iso-1')
  await page.waitForFunction(() => !document.querySelector('#modal[open]'))
  assert.deepEqual(
    (await app.saved()).welds.map(({ markups = [] }) => markups.length),
    [1, 1, 0],
  )
})
