// What a mill test report says: one certificate with its heats, as proposed to the reviewer.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { Analysis } from './chemistry.ts'

export interface MtrCertificate {
  /** Page numbers in the document; none for a sheet. */
  pages: number[]
  /** Some page of the document was read from a scan. */
  ocr: boolean
  manufacturer: string
  certNo: string
  date: Day
  /** The customer's purchase order or contract. */
  poNo: string
  specs: string[]
  /** The specs as one text: "A106 Gr B / API 5L X42". */
  spec: string
  form: ProductForm
  size: string
  schedule: string
  /** Inches. */
  wall: string
  heats: MtrHeat[]
  found: Record<'manufacturer' | 'certNo' | 'poNo' | 'spec' | 'heats' | 'chem' | 'mech', boolean>
  /** Read from a distributor's spreadsheet. */
  fromSheet?: true
}

export interface MtrHeat {
  heat: string
  spec: string
  form: ProductForm
  /** Several sizes of one heat: "4, 6". */
  size: string
  schedule: string
  /** Inches. */
  wall: string
  description: string
  /** Heat (ladle) analysis in weight per cent. */
  chem: Analysis
  chemProduct?: Analysis
  /** Yield and tensile strength in ksi. */
  ys: number | ''
  ts: number | ''
  /** The same where they are printed in MPa. */
  mpa?: { ys?: number; ts?: number }
  /** Per cent. */
  elong: number | ''
  /** As printed. */
  hardness: string
  /** Carbon equivalent. */
  ce: number | ''
  /** What the reviewer should compare with the paper. */
  notes: string[]
}

export type ProductForm = 'Pipe' | 'Fitting' | 'Flange' | 'Plate' | 'Other' | ''

/** The marks of a certificate: which of its values were read. */
export function foundOn(certificate: Omit<MtrCertificate, 'found'>): MtrCertificate['found'] {
  const { manufacturer, certNo, poNo, spec, heats } = certificate
  return {
    manufacturer: manufacturer !== '',
    certNo: certNo !== '',
    poNo: poNo !== '',
    spec: spec !== '',
    heats: heats.length > 0,
    chem: heats.some(heat => Object.keys(heat.chem).length > 0),
    mech: heats.some(heat => heat.ys !== ''),
  }
}
