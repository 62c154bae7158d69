// Tells which columns of a result table hold the weld and its drawing.
// Each list goes from the surest name to the vaguest: an item number is the weld's only when nothing else is.
const WELD = [
  /\b(?:weld|joint|seam)s?\s*(?:no|nos|numbers?|#|id|ident\w*)\b|\b(?:weld|joint)\s*#|^(?:no|number)\b\.? of (?:weld|joint|seam)\b/i,
  /^(?:weld|wld|joint|jn?t|wn|w\/(?:n|jt?)|j(?=\/no\b)|seam)s?\b(?! map\b)|^x-?ray ?(?:no\b|#)|^(?:butt|fw) ?(?:no|#)|^butt$|^id$/i,
  /\b(?:weld|joint|seam)s?$/i,
  /^(?:component|part|test piece)\s*(?:id|no|number|ident\w*)\b|^ident\w*(?:\s*(?:no|number)\b)?/i,
  /^item\b|^items? (?:examined|inspected|tested)$/i,
]
const NOT_WELD =
  /\b(?:qty|quantity|total|count|(?:no|number)\b\.? of)\b(?! (?:weld|joint|seam)\b)|welds? (?:shot|made|x-?rayed|completed|today)|type|size|length|thk|thick|process|date|prep|welder|config|condition|metal|heat|result|disposition|evaluation|status|accept|reject|wps|marked|legible/i
/** A column of defects may name their standard: "Imperfections to ISO 6520-1". */
const DRAWING = [
  /^plan(?: n[ro]\b\.?| n°)?$|drawing|dwg|\bdr[gw]\b|^sketch\b|^weld map$|\biso\b(?!(?: ?\/ ?TR)? ?\d{4,5}\b)|isom(?:etric|\b)/i,
  // Of steelwork. "Line" numbers the rows of its reports.
  /^(?:piece|pc|assembly|ship(?:ping)?|member)\b\.? ?(?:mark|mk)\b/i,
  /line\s*(?:no|number|\/|[–-]\s*sh(?:ee)?t)|^line$/i,
  /^(?:piece|assembly|member)$/i,
]
/** "Weld No. / Type" and "Iso / Joint No." name the weld too. */
export const weldColumn = (headers: readonly string[]): number =>
  isForm(headers) || isSummary(headers) ? -1 : columnOfWelds(headers)

/** "Summary   Joints   Films   Rejected" */
const isSummary = ([first = '']: readonly string[]): boolean => /^(?:summary|totals?)\b/i.test(first)

/** "Item:   Fillet welds   Sheet:   1 of 1" */
const isForm = (headers: readonly string[]): boolean => headers.filter(header => /:$/.test(header.trim())).length > 1

const columnOfWelds = (headers: readonly string[]): number =>
  WELD.map(name =>
    headers.findIndex(
      (header, at) =>
        // "HAZ   WELD   HAZ" over hardness readings
        !(/\bHAZ\b/i.test(headers[at - 1] ?? '') && /\bHAZ\b/i.test(headers[at + 1] ?? '')) &&
        // "Heat / ID", and "Item: fillet welds" of a form
        !/: \S/.test(header) &&
        // "Weld ID" over "Sht.   Weld"
        !/^weld\b[^/]* (?:sheet|sht|iso|dwg|drawing|line|spool)\.?$/i.test(header) &&
        !/^heat\b(?!.*\b(?:weld|joint))/i.test(header) &&
        header.split(/(?<!^[wj])\s?\/\s?/i).some(part => name.test(part.trim()) && !NOT_WELD.test(part)),
    ),
  ).find(column => column !== -1) ?? -1

export function drawingColumn(headers: readonly string[], weld: number): number {
  // "Line No   Iso Sht", but "Isometric / Sheet No."
  const isSheet = (header: string) => SHEET.test(header) && !/^(?:drawing|dwg|iso(?:metric)?)\b[^/]*\/ ?s/i.test(header)
  const named = columnFor(headers, DRAWING, (header, index) => index !== weld && !isSheet(header))
  return named === -1 ? columnFor(headers, DRAWING, (_, index) => index !== weld) : named
}

const SHEET =
  /(?:^|[\s/])(?:sheet|sht|sh|folio|(?:bl|fl|fol|fg|ark)(?=\.))\b\.?(?: ?(?:no\b\.?|#))?(?: (?:iso|dwg|drawing)\w*\.?)?$/i

/** Of the drawing: "Sheet", "Foglio / Sheet". In Czech and Slovak it is a "List", which elsewhere in a text is English. */
export const sheetColumn = (headers: readonly string[]): number =>
  columnFor(headers, [SHEET, /^list$/i], header => !/size|thick|metal|data/i.test(header))

/** Of the parts that the shop makes of a drawing. */
export const spoolColumn = (headers: readonly string[], drawing: number): number =>
  columnFor(headers, [/^(?:pipe )?spool\b/i], (header, index) => index !== drawing && !/weld|joint/i.test(header))

/** The place of the first header that fits the first pattern that any header fits; -1 without one. */
function columnFor(
  headers: readonly string[],
  patterns: readonly RegExp[],
  mayBe: (header: string, index: number) => boolean = () => true,
): number {
  for (const pattern of patterns) {
    const found = headers.findIndex((header, index) => pattern.test(header.trim()) && mayBe(header, index))
    if (found !== -1) return found
  }
  return -1
}
