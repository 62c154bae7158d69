// Reads a line number such as 6"-LO-1001-B2: size, service, the line's own number and its class.
import { labelled } from '../labelled-values.ts'

interface LineNumber {
  /** Without blanks; a size of 1 1/2" is written 1-1/2". */
  lineNo: string
  size: string
  service: string
  /** Its parts as written; the class is the last, unless the project knows another. */
  parts: string[]
}

const DASH = String.raw`\s{0,3}[-–]\s{0,3}`
const SIZE = String.raw`([1-9]\d?(?:[-\s]\d/\d)?|\d/\d)`
/** "N2" is nitrogen. A date (12-MAR-2026-A) or a document (21-ISO-1001-02) is written alike. */
const SERVICE = String.raw`(?!(?:ISO|DWG|PID|JAN|FEB|MAR|APR|MAY|JUN|JUL|AUG|SEP|OCT|NOV|DEC)\b)([A-Z]{1,5}\d?)`
const LINE_NUMBER = new RegExp(
  String.raw`(?<![\w./-])${SIZE}\s{0,3}(["”″]|''|IN\b)?${DASH}${SERVICE}${DASH}\d{2,6}[A-Z]?${DASH}[A-Z0-9]{1,8}\b`,
  'g',
)

/** The first with an inch mark, which no other number has; else the first. */
export function lineNumberIn(text: string): LineNumber {
  const all = Array.from(text.toUpperCase().matchAll(LINE_NUMBER))
  const found = all.find(([, , inches]) => inches) ?? all[0]
  if (!found) return { lineNo: '', size: '', service: '', parts: [] }
  const [whole, written = '', , service = ''] = found
  const size = written.replace(/\s/, '-')
  const lineNo = size + whole.slice(written.length).replace(/\s/g, '')
  return { lineNo, size, service, parts: whole.split(/[-–\s]+/) }
}

/** The class as the project writes it, when it knows the class. */
export function lineClassIn(text: string, { parts }: LineNumber, known: readonly string[]): string {
  const knownAs = (written: string) => known.find(name => name.toUpperCase() === written.toUpperCase())
  if (parts.length) return parts.map(knownAs).find(Boolean) ?? parts.at(-1)!
  const written = labelled(
    text,
    /\b(?:(?:line|piping)\s*class|pipe\s*spec(?:ification)?)\b/i,
    /^[a-z0-9-]{1,10}(?!\w)/i,
  )
  // A word without a digit is the next heading.
  return knownAs(written) ?? (/\d|^[A-Z]$/i.test(written) ? written : knownInNumber(text, knownAs))
}

/** 0P-4-PL-D5N-7848 and P-7848-1-1/2"-D5N-H have orders of their own: a class that the project knows stands out. */
const knownInNumber = (text: string, knownAs: (written: string) => string | undefined): string =>
  (text.match(/(?<![\w-])\w+(?:["”″]?-[\w/]+){3,}/g) ?? [])
    .flatMap(number => number.split(/["”″]?-/))
    .map(part => (/\d/.test(part) && /[a-z]/i.test(part) ? knownAs(part) : undefined))
    .find(Boolean) ?? ''
