// The mill test report reader, as the intake and the materials register use it.

import { specsIn } from '../../trade/steel-names.ts'
import { chemValue, ELS } from './mill-tests/chemistry.ts'
import { headerOf } from './mill-tests/header.ts'
import { formOf } from './mill-tests/product-form.ts'
import { readMTR } from './mill-tests/report.ts'
import { readMtrSheet } from './mill-tests/sheets.ts'
import { sizeOf } from './mill-tests/sizes.ts'
import { mechKsi, numOf } from './mill-tests/values.ts'

export type { MtrCertificate, MtrHeat } from './mill-tests/certificate.ts'

export const MtrRead = {
  readMTR,
  readMtrSheet,
  specsIn,
  sizeOf,
  formOf,
  headerOf,
  chemValue,
  mechKsi,
  numOf,
  ELS,
}
