// Opens a PDF that somebody filed, so that its pages show in the book what they show by themselves.
import { readFileSync } from 'node:fs'
import { PDFDict, PDFDocument, type PDFFont, PDFName, PDFTextField } from '@cantoo/pdf-lib'

export async function openPdf(pdf: Uint8Array): Promise<PDFDocument> {
  // Many certificates are locked against changes only: those open with an empty password.
  const document = await PDFDocument.load(pdf, { password: '', updateMetadata: false, parseSpeed: Infinity })
  if (isCutOff(pdf, document)) throw new Error('A part of the file is missing')
  if (document.catalog.getAcroForm()) await keepFilledIn(document)
  return document
}

/** Reads a document by itself, before the book needs it. What is wrong with it shows when it is joined. */
export async function tryPdf(file: string): Promise<void> {
  await openPdf(readFileSync(file)).catch(() => {})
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
  for (const { node } of document.getPages())
    for (const entry of node.Annots()?.asArray() ?? []) {
      const annotation = document.context.lookup(entry)
      if (!(annotation instanceof PDFDict) || annotation.get(SUBTYPE) !== PDFName.of('Widget')) continue
      annotation.set(SUBTYPE, PDFName.of('Stamp'))
      annotation.delete(PDFName.Parent)
    }
}

/** Some programs store only what was filled in, and leave its drawing to the reader. */
function drawIfNeeded(field: PDFTextField, font: PDFFont): void {
  if (!field.needsAppearancesUpdate()) return
  const letters = new Set(font.getCharacterSet())
  const canDraw = [...(field.getText() ?? '')].every(letter => /\s/.test(letter) || letters.has(letter.codePointAt(0)!))
  if (!canDraw) throw new Error('A filled-in text cannot be drawn')
  field.updateAppearances(font)
}

const SUBTYPE = PDFName.of('Subtype')

export const UNREADABLE = 'could not be read as a PDF'

export const whyUnreadable = ({ message }: Error): string =>
  /password|crypt/i.test(message) ? 'password-protected PDF' : UNREADABLE
