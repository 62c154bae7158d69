/*
 * Builds small PDFs that vary in rotation, page size and crop, each carrying three checkboxes,
 * then has writeBook combine them in one section and prints what it returns.
 */
import { degrees, rgb, PDFDocument, PDFName, PDFDict } from '@cantoo/pdf-lib'
import { writeBook } from './app/src/base/reports/host/turnover-book.ts'
async function rotated(angle: number, size: [number, number], crop = false) {
  const d = await PDFDocument.create()
  const p = d.addPage(size)
  p.setRotation(degrees(angle))
  // The crop trims 50 points from the left and right and 80 from top and bottom: 612 by 792 leaves
  // 512 by 632.
  if (crop) p.setCropBox(50, 80, size[0] - 100, size[1] - 160)
  p.drawRectangle({ x: 4, y: 4, width: size[0] - 8, height: size[1] - 8, borderWidth: 2, color: undefined, borderColor: rgb(0,0,0), opacity: 0 })
  p.drawText(`rotate ${angle} ${size}`, { x: size[0] / 3, y: size[1] / 2, size: 20 })
  const form = d.getForm()
  for (const [i, on] of [true, false].entries()) {
    const box = form.createCheckBox(`b${i}`)
    box.addToPage(p, { x: 100 + i * 60, y: 200, width: 20, height: 20 })
    if (on) box.check()
  }
  const bare = form.createCheckBox('bare')
  bare.addToPage(p, { x: 260, y: 200, width: 20, height: 20 })
  const ap = bare.acroField.getWidgets()[0]!.dict.lookup(PDFName.of('AP'), PDFDict).lookup(PDFName.of('N'), PDFDict)
  // Leaves this unchecked box in a state that has no appearance stream, unlike b1, which keeps its
  // own.
  ap.delete(PDFName.of('Off'))
  // Updating field appearances on save could regenerate the Off entry just deleted, so it is
  // turned off.
  return d.save({ useObjectStreams: false, updateFieldAppearances: false })
}
const docs = []
for (const [angle, size, crop] of [[0, [612, 792]], [90, [612, 792]], [180, [1224, 792]], [270, [612, 792], true], [0, [2384, 1684]]] as [number, [number, number], boolean?][]) {
  const pdf = await rotated(angle, size, crop)
  docs.push({ title: `r${angle}`, read: async () => pdf })
}
console.log(await writeBook('/tmp/look/rot.pdf', { title: 'x', sections: [{ title: 'All', docs }] }, { say: console.log, signal: new AbortController().signal }))
process.exit()
