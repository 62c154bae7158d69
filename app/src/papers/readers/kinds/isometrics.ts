// Drawings of pipe with their lists of materials.
import { count, type Paper } from './paper.ts'

const ISOMETRIC =
  /ISOMETRIC|BILL OF MATERIAL|(?:FABRICATION|ERECTION) MATERIALS|CUT PIPE LENGTH|\bCONT\b\.?\s+(?:ON|FROM)\b|\bCONN\b\.?\s+TO\b/

export const isOfFittings = (text: string): boolean =>
  ISOMETRIC.test(text) && /\bPIPE\b/.test(text) && /\b(?:ELB|ELBOW|FLANGE|TEE)\b/.test(text)

/** A package of them may carry no weld numbers. */
export const isPackageOfIsometrics = ({ text }: Paper): boolean => isOfFittings(text) && count(text, /\bSHALL\b/g) < 3

/** Not the standards: ISO 9606 and ISO 15614 stand on welders' and procedures' tests. */
const ISO_DRAWING = /\bISO\b(?! \d{4,5}\b|\/TR\b)/

export const isIsometric = ({ text, file }: Paper): boolean =>
  (/BILL OF MATERIAL|ISOMETRIC/.test(`${text} ${file}`) || ISO_DRAWING.test(`${text} ${file}`)) &&
  /\b\d{1,2}(?:"|'')?\s*-\s*(?!(?:JAN|FEB|MAR|APR|MAY|JUN|JUL|AUG|SEP|OCT|NOV|DEC)[-\s])[A-Z]{1,5}\s*-\s*\d{2,6}|\b[FS]W ?-?\d/.test(
    text,
  )
