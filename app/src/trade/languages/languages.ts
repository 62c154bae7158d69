// All languages that papers are read in.
import { ASIAN } from './asian.ts'
import { BALTIC } from './baltic.ts'
import { BULGARIAN } from './bulgarian.ts'
import { CZECH } from './czech.ts'
import { DUTCH } from './dutch.ts'
import { EVERYWHERE } from './everywhere.ts'
import { FINNISH } from './finnish.ts'
import { FRENCH } from './french.ts'
import { GERMAN } from './german.ts'
import { GREEK } from './greek.ts'
import { HUNGARIAN } from './hungarian.ts'
import { ITALIAN } from './italian.ts'
import type { Language } from './language.ts'
import { POLISH } from './polish.ts'
import { PORTUGUESE } from './portuguese.ts'
import { ROMANIAN } from './romanian.ts'
import { RUSSIAN } from './russian.ts'
import { SCANDINAVIAN } from './scandinavian.ts'
import { SOUTH_EAST_ASIAN } from './south-east-asian.ts'
import { SOUTH_SLAVIC } from './south-slavic.ts'
import { SPANISH } from './spanish.ts'
import { TURKISH } from './turkish.ts'
import { UKRAINIAN } from './ukrainian.ts'

/**
 * A language counts for translations, month names and mill labels once it is in here. Order
 * matters little but not nothing: within a subject, when phrases of equal length fit the same
 * place, the language listed earlier gives the meaning, because sorting by length keeps this
 * order.
 */
export const LANGUAGES: readonly Language[] = [
  ...[GERMAN, POLISH, SPANISH, PORTUGUESE, FRENCH, ITALIAN, DUTCH, SCANDINAVIAN, FINNISH],
  ...[
    CZECH,
    HUNGARIAN,
    ROMANIAN,
    RUSSIAN,
    UKRAINIAN,
    BULGARIAN,
    BALTIC,
    SOUTH_SLAVIC,
    TURKISH,
    GREEK,
    ASIAN,
    SOUTH_EAST_ASIAN,
    EVERYWHERE,
  ],
]
