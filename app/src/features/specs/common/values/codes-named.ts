// The codes and standards that a text names.
import type { NamedCode } from '../records.ts'
import type { Paragraph } from '../text/blocks.ts'

const EDITION = String.raw`(?:\s?[-–]\s?\d{4}|\s\d{4})?`
const PART_OF_AWS = String.raw`[A-Z]{1,2}\d+(?:\.\d+)*M?`

const FORMS = [
  new RegExp(String.raw`ASME\s+B\d{1,2}(?:\.\d{1,3})+${EDITION}`, 'g'),
  new RegExp(
    String.raw`ASME\s+(?:(?:Boiler and Pressure Vessel Code|BPVC),?\s+)?Sec(?:tion|\.)?\s+(?:XI|IX|IV|V?I{1,3}|X|V)\b(?:,?\s+Div(?:\.|ision)\s*\d)?${EDITION}`,
    'gi',
  ),
  new RegExp(String.raw`ASME\s+PCC-\d${EDITION}`, 'g'),
  new RegExp(String.raw`AWS\s+(?:QC\s?1|${PART_OF_AWS})(?:\/${PART_OF_AWS})?(?:\s?[:-]\s?\d{4}|\s\d{4})?`, 'g'),
  /API\s+(?:(?:RP|Std\.?|STD|Spec|SPEC|Standard)\s+)?(?:\d{3,4}\b|5L[DX]?\b)/g,
  /ASTM\s+[A-G]\s?\d{1,4}\b/g,
  new RegExp(String.raw`ASNT\s+(?:SNT-TC-1A|CP-189)${EDITION}`, 'g'),
  /ISO\s+\d{3,5}(?:-\d{1,2}(?!\d))?(?::\d{4})?/g,
  /SSPC[-\s]SP\s?\d+/g,
  /(?:NACE|AMPP)\s+(?:SP|MR|RP)\d+/g,
  /49\s+CFR\s+(?:Part\s+)?19[1-5]\b/g,
  /EN\s+\d{4,5}(?:-\d(?!\.\d))?(?!\d)/g,
]

/** "section IX of the ASME Boiler and Pressure Vessel Code" */
const REVERSED = /\bsection\s+([IVX]+)\s+of\s+the\s+(?:ASME\s+)?(?:Boiler and Pressure Vessel Code|BPVC)/gi

/** "ASME IX" */
const WITHOUT_SECTION = /\bASME\s+(?=(?:IX|VIII|V|II)\b)/g

/** "ASME BPVC Sections II, V and IX" */
const SECTIONS =
  /(?<=\b(?:ASME|BPVC|Vessel Code)\b.{0,12})\bSections?\s+([IVX]+(?:(?:,\s?|,?\s(?:and|or|&)\s)[IVX]+\b)+)/gi
const eachSection = (_: string, list: string): string => list.replace(/[IVX]+/gi, number => `ASME Section ${number}`)

/** "American Society of Mechanical Engineers (ASME): B31.1, Power Piping; BPVC Section IX" */
const WITHOUT_PUBLISHER = /(?<!ASME\s+)\b(?=B31\.\d|BPVC\s+Section\s|PCC-\d)/g

/** "ASME B31.3-2020" and "ASME B31.3" share one key. The 1104 of "API 1104" is no edition. */
const codeKey = (code: string): string =>
  inOneSpelling(code)
    .replace(/(?<=\d.*|SECTION\s.*)(?:\s?[-–:]\s?|\s)\d{4}$/, '')
    .replace(/[^A-Z0-9.]/g, '')

/** In capitals: "ASME SECTION IX" for "ASME BPVC Sec. IX". */
export const inOneSpelling = (text: string): string =>
  withoutBookTitle(text.toUpperCase())
    .replace(/\bSEC(?:TION|\.)?(?=\s)/g, 'SECTION')
    .replace(/\bCFR\s+PART\b/g, 'CFR')

const withoutBookTitle = (code: string): string => code.replace(/(?:Boiler and Pressure Vessel Code|BPVC),?\s+/gi, '')

/** Each code once, from the first paragraph that names it. A list item keeps the title that stands beside the code. */
export function codesNamed(paragraphs: readonly Paragraph[]): NamedCode[] {
  const codes = new Map<string, NamedCode>()
  for (const { text, title, clause, page, isItem, row } of paragraphs) {
    if (/\bexclu/i.test(title)) continue
    const plain = text
      .replace(REVERSED, 'ASME Section $1')
      .replace(SECTIONS, eachSection)
      .replace(WITHOUT_SECTION, 'ASME Section ')
      .replace(WITHOUT_PUBLISHER, 'ASME ')
    for (const form of FORMS) {
      for (const [written] of plain.matchAll(form)) {
        const key = codeKey(written)
        if (codes.has(key)) continue
        const isListed = isItem && !row && text.includes(written) && text.length < 140 && !/[:;]/.test(text)
        codes.set(key, { key, code: withoutBookTitle(written), text: (isListed ? text : written).trim(), clause, page })
      }
    }
  }
  return Array.from(codes.values())
}
