// The readers of nonconformance reports and project correspondence, under the name that other code uses.
import { toISO } from '../dates.ts'
import { dispositionOf } from './disposition.ts'
import { fields } from './form-fields.ts'
import { parseLetter } from './letter.ts'
import { asMail } from './letter-mail.ts'
import { parseNCR } from './ncr.ts'

export const CorrRead = { parseNCR, parseLetter, fields, dispositionOf, asMail, toISO }
