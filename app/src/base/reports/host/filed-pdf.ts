// Opens a PDF that somebody filed, so that its pages show in the book what they show by themselves.
import { PDFDict, PDFDocument, type PDFFont, PDFName, PDFRef, PDFStream, PDFTextField } from '@cantoo/pdf-lib'
import { MOST_PAGES } from '../../kernel/host/documents.ts'

export async function openPdf(pdf: Uint8Array): Promise<PDFDocument> {
  // Many certificates are locked against changes only: those open with an empty password.
  const document = await PDFDocument.load(pdf, { password: '', updateMetadata: false, parseSpeed: Infinity })
  refuseEndless(document)
  if (isCutOff(pdf, document)) throw new Error('A part of the file is missing')
  if (document.catalog.getAcroForm()) await keepFilledIn(document)
  return document
}

/** Branches that each hold the same ones make a billion pages of a few lines. */
function refuseEndless(document: PDFDocument): void {
  let met = 0
  document.catalog.Pages().traverse(() => {
    if (++met > 2 * MOST_PAGES) throw new Error('The file has too many pages')
  })
}

/** The library makes do with what it finds: half a file would join with pages missing or blank. */
function isCutOff(pdf: Uint8Array, read: PDFDocument): boolean {
  const bytes = Buffer.from(pdf.buffer, pdf.byteOffset, pdf.length)
  const endsWell = bytes.lastIndexOf('startxref') > bytes.lastIndexOf(' obj')
  return !endsWell || read.getPageCount() < read.catalog.Pages().Count().asNumber()
}

/** The book has no form, and without one readers do not show its fields. A stamp shows the same drawing everywhere. */
async function keepFilledIn(document: PDFDocument): Promise<void> {
  const form = document.getForm()
  for (const field of form.getFields()) if (field instanceof PDFTextField) drawIfNeeded(field, form.getDefaultFont())
  await document.flush()
  const { context } = document
  for (const { node } of document.getPages()) {
    const annotations = node.Annots()?.asArray() ?? []
    const shown = annotations.filter(entry => {
      const field = context.lookup(entry)
      return !(field instanceof PDFDict) || field.get(SUBTYPE) !== PDFName.of('Widget') || becomeStamp(field)
    })
    if (shown.length < annotations.length) node.set(PDFName.Annots, context.obj(shown))
  }
}

/** False without a drawing for its state, as an unticked box: readers would show the stamp "Draft" in its place. */
function becomeStamp(field: PDFDict): boolean {
  const drawings = field.lookupMaybe(PDFName.of('AP'), PDFDict)
  const state = field.lookupMaybe(PDFName.of('AS'), PDFName)
  const normal = drawings?.lookup(PDFName.of('N'))
  const drawing = normal instanceof PDFStream ? drawings!.get(PDFName.of('N')) : stateOf(normal, state)
  if (!(drawing instanceof PDFRef) || !(field.context.lookup(drawing) instanceof PDFStream)) return false
  field.set(SUBTYPE, PDFName.of('Stamp'))
  field.set(PDFName.of('AP'), field.context.obj({ N: drawing }))
  for (const entry of [PDFName.Parent, PDFName.of('AS')]) field.delete(entry)
  return true
}

const stateOf = (drawings: unknown, state: PDFName | undefined) =>
  drawings instanceof PDFDict && state ? drawings.get(state) : undefined

/** Some programs store only what was filled in, and leave its drawing to the reader. */
function drawIfNeeded(field: PDFTextField, font: PDFFont): void {
  if (!field.needsAppearancesUpdate()) return
  const letters = new Set(font.getCharacterSet())
  const canDraw = [...(field.getText() ?? '')].every(letter => /\s/.test(letter) || letters.has(letter.codePointAt(0)!))
  if (!canDraw) throw new Error('A filled-in text cannot be drawn')
  field.updateAppearances(font)
}

const SUBTYPE = PDFName.of('Subtype')
