import type { Language } from './language.ts'

export const HUNGARIAN: Language = {
  fields: {
    'weld no': 'varrat #, varrat jele',
    weld: 'varrat',
    welder: 'hegesztő',
    'drawing no': 'rajz #',
    'test date': 'vizsgálat (dátuma|napja)',
    radiography: 'radiográfia*, röntgen*',
    ultrasonic: 'ultrahang*',
    penetrant: 'folyadékbehatolás*',
    'magnetic particle': 'mágnesporos',
    result: 'eredmény, minősítés, értékelés',
    'report no': 'jegyzőkönyv( #)?',
    remarks: 'megjegyzés',
  },
  titles: {
    report: 'jegyzőkönyv',
    'visual inspection': 'szemrevételezés*',
  },
  results: {
    accept: 'megfelel(ő|t)?',
    reject: 'nem felel* meg, nem megfelel*',
  },
}
