// Puts the pages of one PDF behind those of another, with everything they show and the links between them.
import {
  PDFArray,
  type PDFContext,
  PDFDict,
  type PDFDocument,
  PDFInvalidObject,
  PDFName,
  PDFNull,
  type PDFObject,
  PDFPageLeaf,
  PDFPageTree,
  PDFRawStream,
  PDFRef,
  PDFStream,
} from '@cantoo/pdf-lib'

/** Answers how many pages were added. */
export function joinPages(book: PDFDocument, added: PDFDocument): number {
  const pages = added.getPages()
  if (!pages.length) return 0
  for (const { node } of pages) standAlone(node)
  const copyOf = copyObjects(
    added.context,
    book.context,
    pages.map(page => page.ref),
  )

  // A branch of its own for each document: searching one long list for its end would take ever longer.
  const branch = PDFPageTree.withContext(book.context, book.catalog.get(PDFName.of('Pages')) as PDFRef)
  const branchRef = book.context.register(branch)
  book.catalog.Pages().pushTreeNode(branchRef)
  for (const { ref } of pages) {
    const page = copyOf.get(ref)!
    book.context.lookup(page, PDFDict).set(PDFName.Parent, branchRef)
    branch.pushLeafNode(page)
  }
  keepLayers(book, added, copyOf)
  return pages.length
}

/** Puts the pages into another order, which names each by its place until now. */
export function orderPages({ catalog, context }: PDFDocument, order: number[]): void {
  const tree = catalog.Pages()
  const pages: PDFRef[] = []
  tree.traverse((node, ref) => {
    if (!(node instanceof PDFPageLeaf)) return
    standAlone(node)
    pages.push(ref)
  })
  for (const ref of pages) context.lookup(ref, PDFDict).set(PDFName.Parent, catalog.get(PDFName.of('Pages'))!)
  tree.set(PDFName.of('Kids'), context.obj(order.map(at => pages[at]!)))
}

/** Drawings can hold layers that are switched off, such as an earlier revision: they must not appear in the book. */
function keepLayers(book: PDFDocument, added: PDFDocument, copyOf: Map<PDFRef, PDFRef>): void {
  const layers = added.getOptionalContentGroups().filter(layer => copyOf.has(layer.ref))
  if (!layers.length) return
  const { context, catalog } = book
  const entry = PDFName.of('OCProperties')
  if (!catalog.has(entry)) catalog.set(entry, context.obj({ OCGs: [], D: { OFF: [] } }))
  const all = catalog.lookup(entry, PDFDict)
  const off = all.lookup(PDFName.of('D'), PDFDict).lookup(PDFName.of('OFF'), PDFArray)
  for (const { ref, visible } of layers) {
    all.lookup(PDFName.of('OCGs'), PDFArray).push(copyOf.get(ref)!)
    if (!visible) off.push(copyOf.get(ref)!)
  }
}

/** A page takes its size or fonts from the tree above it; that tree stays behind. */
export function standAlone(page: PDFPageLeaf): void {
  for (const entry of PDFPageLeaf.InheritableEntries) {
    const value = page.getInheritableAttribute(PDFName.of(entry))
    if (value) page.set(PDFName.of(entry), value)
  }
  page.delete(PDFName.Parent)
}

/**
 * Copies objects and all that they refer to, each once, and answers the copy of each. The library's own copier calls
 * itself for every reference: a thousand pages with links from each to the next end it, and links lead nowhere after.
 */
export function copyObjects(from: PDFContext, to: PDFContext, wanted: PDFRef[]): Map<PDFRef, PDFRef> {
  const copies = new Map<PDFRef, PDFRef>()

  function copyOf(ref: PDFRef): PDFObject {
    if (!from.lookup(ref)) return PDFNull
    const copy = copies.get(ref) ?? to.nextRef()
    copies.set(ref, copy)
    return copy
  }

  function renumber(object: PDFObject): PDFObject {
    if (object instanceof PDFRef) return copyOf(object)
    if (object instanceof PDFStream) return PDFRawStream.of(renumber(object.dict) as PDFDict, object.getContents())
    if (object instanceof PDFInvalidObject) throw new Error('A part of the file is damaged')
    const copy = object.clone(to)
    if (copy instanceof PDFDict) for (const [key, value] of copy.entries()) copy.set(key, renumber(value))
    if (copy instanceof PDFArray)
      for (const [place, value] of copy.asArray().entries()) copy.set(place, renumber(value))
    return copy
  }

  wanted.forEach(copyOf)
  // The map grows while it is walked, until nothing new is referred to.
  for (const [ref, copy] of copies) to.assign(copy, renumber(from.lookup(ref)!))
  return copies
}
