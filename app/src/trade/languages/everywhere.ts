import type { Language } from './language.ts'

/** Signs that every language has. */
export const EVERYWHERE: Language = {
  fields: {
    dia: 'ø, ⌀',
    'qualified thickness': 'range qualified (s|t)',
    'qualified diameter': 'range qualified (d|da)',
  },
  results: {},
}
