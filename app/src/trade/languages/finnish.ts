import type { Language } from './language.ts'

export const FINNISH: Language = {
  fields: {
    'weld no': '(hitsi|hitsin|sauma|sauman) #',
    weld: 'hitsi, sauma',
    welder: 'hitsaaja',
    'drawing no': 'piirustus( #)?',
    'test date': 'päivämäärä, pvm',
    visual: 'silmämääräinen',
    penetrant: 'tunkeumanestetarkastus-',
    'magnetic particle': 'magneettijauhetarkastus-',
    radiography: 'radiografinen tarkastus',
    ultrasonic: 'ultraäänitarkastus-',
    result: 'tulos',
    'report no': '(raportin|pöytäkirjan) #',
    remarks: 'huomautukset',
  },
  titles: {
    report: '-pöytäkirja',
  },
  results: {
    accept: 'hyväksytty',
    reject: 'hylätty, ei (ole )?hyväksyt*',
  },
}
