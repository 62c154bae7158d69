/*
 * Lists the Dutch words of weld logs, reports, titles, mill certificates and verdicts, which
 * translator() turns into phrases to search a text for.
 */
import type { Language } from './language.ts'

/**
 * "niet" is a verdict word of its own here, so "niet goedgekeurd" is put together from two finds
 * and becomes "not accept". An optional blank covers both spellings: "las( )?nr" gives "las nr"
 * and "lasnr".
 */
export const DUTCH: Language = {
  fields: {
    'weld no': 'las( )?nr, las( )?nummer, lasnaad #',
    welder: 'lasser',
    'drawing no': 'tekening( #)?',
    'test date': 'datum onderzoek',
    visual: 'visueel onderzoek, visuele inspectie',
    result: 'beoordeling',
    'report no': 'rapport #',
  },
  reports: {
    'visual inspection': 'visueel onderzoek, visuele inspectie',
    examiner: 'onderzoeker, gekeurd door',
    'approved by': 'goedgekeurd door',
  },
  titles: {
    report: 'verslag, -rapport',
    'visual inspection': 'visueel onderzoek, visuele inspectie',
    radiography: 'röntgen-, radiografisch onderzoek',
    'magnetic particle': 'magnetisch onderzoek',
    penetrant: 'penetrant onderzoek',
    ultrasonic: 'ultrasoon onderzoek, ultrageluid-',
    hardness: 'hardheid*',
  },
  mills: {
    yield: 'rekgrens',
    tensile: 'treksterkte',
    elongation: 'rek',
  },
  results: {
    not: 'niet',
    accept: 'goedgekeurd',
    reject: 'afgekeurd',
    repair: '(te )?repareren, reparatie',
    repaired: 'gerepareerd',
    'after repair': 'na reparatie',
  },
}
