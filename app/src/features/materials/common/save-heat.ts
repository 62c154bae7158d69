// How a heat of a mill test report gets into the register.
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'

export const FORMS = ['Pipe', 'Fitting', 'Flange', 'Plate', 'Other']

export const sameHeat = (materials: readonly MaterialRecord[], heat: string): MaterialRecord | undefined =>
  materials.find(material => nameKey(material.heat) === nameKey(heat))

/** A blank value leaves what the register says, and so does an element that the report does not give. */
export function updateHeat(known: MaterialRecord, read: Partial<MaterialRecord>): void {
  const { chem, chemProduct, doc, docName = '', ...values } = read
  const document = known.doc && isList(docName) && !isList(known.docName) ? {} : { doc, docName }
  const given = Object.entries({ ...values, ...document }).filter(([, value]) => value !== '' && value !== undefined)
  Object.assign(known, Object.fromEntries(given))
  if (chem && Object.keys(chem).length > 0) known.chem = { ...known.chem, ...chem }
  if (chemProduct && Object.keys(chemProduct).length > 0) known.chemProduct = { ...known.chemProduct, ...chemProduct }
}

/** A workbook, such as what the store received, takes the place of no certificate. */
const isList = (file = ''): boolean => /\.(?:xls\w?|csv)$/i.test(file)
