import type { Language } from './language.ts'

/** Signs and short forms that every language has. */
export const EVERYWHERE: Language = {
  fields: {
    dia: 'ø, ⌀',
    // Alone "sp." is a thickness in Italian.
    'spool no': 'sp. #',
    'qualified thickness': 'range qualified (s|t)',
    'qualified diameter': 'range qualified (d|da)',
  },
  reports: {
    'spool no': 'nr. (de )?spool, nr (de )?spool, n° (de )?spool, nº (de |do )?spool, spoolnummer',
  },
  results: {},
}
