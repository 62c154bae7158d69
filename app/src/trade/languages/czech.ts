import type { Language } from './language.ts'

/** Czech and Slovak. */
export const CZECH: Language = {
  months:
    'leden ledna, únor února, březen března, duben dubna, květen května, červen června, červenec července, srpen srpna, září, říjen října, listopad listopadu, prosinec prosince',
  fields: {
    'weld no': '# (svaru|zvaru|spoje), (svar|zvar) #',
    weld: 'svar, zvar',
    welder: 'svářeč, zvárač',
    'drawing no': '# (výkresu|izometrie), výkres, izometrie, izometria',
    'test date': 'datum (zkoušky|skúšky)',
    visual: 'vizuální, vizuálne(j)?',
    penetrant: 'kapilární, penetrační, kapilárne(j)?',
    'magnetic particle': 'magnetick*',
    radiography: 'prozařován*, prozářen*, radiografick*',
    ultrasonic: 'ultrazvuk*',
    result: 'hodnocení, hodnotenie, výsledek, výsledok',
    'report no': 'protokol #, # protokolu',
    remarks: 'poznámka, poznámky',
    'outside diameter': 'vnější průměr, vonkajší priemer',
    diameter: 'průměr, priemer',
    thickness: 'tloušťka, hrúbka',
    'wall thickness': 'tloušťka stěny, hrúbka steny',
    'weld date': 'datum (svaření|svařování), dátum zvárania',
    'heat no': 'tavba( #)?, tavby, # tavby',
    material: 'materiál, základní materiál',
  },
  titles: {
    report: 'protokol',
    'visual inspection': 'vizuální (kontrol*|zkouš*)',
    radiography: 'prežarovan*',
  },
  mills: {
    heat: 'tavba, tavby',
    yield: 'kluzu',
    tensile: 'pevnost',
    elongation: 'tažnost',
    size: 'rozměr',
    description: 'výrobek',
    grade: 'materiál',
  },
  results: {
    accept: 'vyhovuje, vyhověl',
    reject: 'nevyhovuje, nevyhověl',
    repair: '(k )?opravě, oprava',
    'after repair': 'po opravě',
  },
}
