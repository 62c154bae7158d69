/*
 * Lists the Finnish words of weld logs, report titles and verdicts for the dictionary that
 * translator() builds.
 */
import type { Language } from './language.ts'

/**
 * "Ei hyväksytty" must stay listed as a whole under `reject`: it is found at "ei", before the
 * search gets to "hyväksytty", which alone means `accept`. A final hyphen lets further letters
 * follow the word.
 */
export const FINNISH: Language = {
  fields: {
    'weld no': '(hitsi|hitsin|sauma|sauman) #',
    weld: 'hitsi, sauma',
    welder: 'hitsaaja',
    'drawing no': 'piirustus( #)?, isometria',
    'test date': 'päivämäärä, pvm',
    visual: 'silmämääräinen',
    penetrant: 'tunkeumanestetarkastus-',
    'magnetic particle': 'magneettijauhetarkastus-',
    radiography: 'radiografinen tarkastus',
    ultrasonic: 'ultraäänitarkastus-',
    result: 'tulos',
    'report no': '(raportin|pöytäkirjan) #, pöytäkirja( #)?',
    remarks: 'huomautukset',
    'outside diameter': 'ulkohalkaisija',
    diameter: 'halkaisija',
    'wall thickness': 'seinämä, seinämänpaksuus, ainepaksuus',
    thickness: 'paksuus',
    'weld date': 'hitsauspäivä, hitsauspvm',
    'heat no': 'sulatus( )?#',
    material: 'materiaali, aine',
    hardness: 'kovuus',
  },
  titles: {
    report: '-pöytäkirja',
  },
  results: {
    accept: 'hyväksytty',
    reject: 'hylätty, ei (ole )?hyväksyt*',
  },
}
