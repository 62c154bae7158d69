// The company's people, as fields for a person suggest them.
import { db } from '../../kernel/window/database.ts'
import { datalist } from '../../page/fields.ts'
import type { Html } from '../../page/html.ts'

/** The list `staffNames`. */
export const staffNames = (): Html =>
  datalist(
    'staffNames',
    db.staff.map(({ name }) => name),
  )
