// The company's people, as fields for a person suggest them.
import { db } from '../../../base/kernel/window/database.ts'
import { datalist } from '../../../base/page/fields.ts'
import type { Html } from '../../../base/page/html.ts'

/** The list `staffNames`. */
export const staffNames = (): Html =>
  datalist(
    'staffNames',
    db.staff.map(({ name }) => name),
  )
