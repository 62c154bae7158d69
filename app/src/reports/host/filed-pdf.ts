// Opens a PDF that somebody filed, so that its pages show in the book what they show by themselves.
import { PDFDict, PDFDocument, PDFDropdown, PDFName, PDFTextField } from '@cantoo/pdf-lib'

export async function openPdf(pdf: Uint8Array): Promise<PDFDocument> {
  // Many certificates are locked against changes only: those open with an empty password.
  const document = await PDFDocument.load(pdf, { password: '', updateMetadata: false, parseSpeed: Infinity })
  if (isCutOff(pdf, document)) throw new Error('A part of the file is missing')
  if (document.catalog.getAcroForm()) await keepFilledIn(document)
  return document
}

/** The library makes do with what it finds: half a file would join with pages missing or blank. */
function isCutOff(pdf: Uint8Array, read: PDFDocument): boolean {
  const bytes = Buffer.from(pdf.buffer, pdf.byteOffset, pdf.length)
  const endsWell = bytes.lastIndexOf('startxref') > bytes.lastIndexOf(' obj')
  return !endsWell || read.getPageCount() < read.catalog.Pages().Count().asNumber()
}

/**
 * The book has no form, and without one readers do not show its fields. A stamp shows the same drawing everywhere.
 * Some programs even leave the drawing to the reader, so it may have to be made first.
 */
async function keepFilledIn(document: PDFDocument): Promise<void> {
  const form = document.getForm()
  for (const field of form.getFields())
    if ((field instanceof PDFTextField || field instanceof PDFDropdown) && field.needsAppearancesUpdate())
      field.updateAppearances(form.getDefaultFont())
  await document.flush()
  for (const { node } of document.getPages())
    for (const entry of node.Annots()?.asArray() ?? []) {
      const annotation = document.context.lookup(entry)
      if (!(annotation instanceof PDFDict) || annotation.get(SUBTYPE) !== PDFName.of('Widget')) continue
      annotation.set(SUBTYPE, PDFName.of('Stamp'))
      annotation.delete(PDFName.Parent)
    }
}

const SUBTYPE = PDFName.of('Subtype')

export const whyUnreadable = ({ message }: Error): string =>
  /password|crypt/i.test(message) ? 'password-protected PDF' : 'could not be read as a PDF'
