import type { Language } from './language.ts'

export const HUNGARIAN: Language = {
  fields: {
    'weld no': 'varrat #, varrat jele',
    weld: 'varrat',
    welder: 'hegesztő',
    'drawing no': 'rajz #',
    'test date': 'vizsgálat (dátuma|napja)',
    result: 'eredmény, minősítés, értékelés',
    'report no': 'jegyzőkönyv( #)?',
    remarks: 'megjegyzés',
  },
  titles: {
    report: 'jegyzőkönyv',
    ultrasonic: 'ultrahang*',
    radiography: 'röntgen*',
  },
  results: {
    accept: 'megfelel(ő|t)?',
    reject: 'nem felel* meg, nem megfelel*',
  },
}
