/*
 * Lists the Hungarian words of weld logs, titles and verdicts that translator() searches for.
 */
import type { Language } from './language.ts'

/**
 * Both refusals begin with "nem" and are taken whole: "nem megfelelő" is `reject`, though
 * "megfelelő" alone is `accept`. "megfelel(ő|t)?" gives three phrases, the last without an ending.
 */
export const HUNGARIAN: Language = {
  fields: {
    'weld no': 'varrat #, varrat jele',
    weld: 'varrat',
    welder: 'hegesztő',
    'drawing no': 'rajz #, izometria',
    'test date': 'vizsgálat (dátuma|napja)',
    radiography: 'radiográfia*, röntgen*',
    ultrasonic: 'ultrahang*',
    penetrant: 'folyadékbehatolás*',
    'magnetic particle': 'mágnesporos',
    result: 'eredmény, minősítés, értékelés',
    'report no': 'jegyzőkönyv( #)?',
    remarks: 'megjegyzés',
    'outside diameter': 'külső átmérő',
    diameter: 'átmérő',
    'wall thickness': 'falvastagság',
    thickness: 'vastagság',
    'weld date': 'hegesztés (dátuma|napja|ideje)',
    'heat no': 'adagszám, hőszám, adag #',
    visual: 'szemrevételezés, szemrevételezéses vizsgálat',
    material: 'anyagminőség, anyag',
    hardness: 'keménység',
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
