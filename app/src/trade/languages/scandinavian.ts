import type { Language } from './language.ts'

/** Swedish, Norwegian and Danish. */
export const SCANDINAVIAN: Language = {
  months:
    'januari januar, februari februar, mars marts, april, maj mai, juni, juli, augusti august, september, oktober okt, november, december desember des',
  fields: {
    'weld no': '(svets|svetsfog|fog|sveis|sveise|svejse|svejsesøm|søm) #',
    weld: 'svetsfog, svets, sveis, svejsning, svetsskarv',
    welder: 'svetsare, sveiser, svejser',
    'drawing no': '(ritning|tegning)(s)?( #)?',
    'test date': '(provnings|kontrol|kontroll|prøve)(datum|dato), (dato|datum) prøve, provdatum',
    visual: 'visuell( kontroll| provning)?, visuel kontrol',
    penetrant: 'penetrantprovning, penetrantkontrol(l)?',
    'magnetic particle': 'magnetpulver(provning|kontrol|kontroll|prøvning)?',
    radiography: 'radiografering(s)?-, röntgen, røntgen, radiografisk *',
    ultrasonic: 'ultraljud(s)?-, ultralyd(s)?-',
    result: 'resultat, bedömning, vurdering, bedømmelse',
    'report no': 'rapport #, protokoll( #)?',
    remarks: 'anmärkning(ar)?, merknad(er)?, bemærkninger',
    'weld date': 'svetsdatum, sveisedato, svejsedato, (dato|datum) (sveist|svetsad|svejst|sveiset)',
    thickness: 'godstjocklek, tjocklek, godstykkelse, tykkelse',
    dimension: 'rördimension, rørdimension, dimensjon(er)?, dimension(er)?',
    'heat no': '(charge|smält|smelte) #',
    sheet: 'blad',
    name: 'namn, navn',
    'welder stamp': '(svetsar|sveiser|svejser)(märke|merke|mærke), (sveiser|svetsar|svejser) #',
    isometric: 'isometri',
    'valid until': 'gyldig til, giltig till',
    process: 'prosess, svetsmetod, sveisemetode',
    'cert no': '(sertifikat|certifikat) #',
    'qualified thickness': '(godkjent|godkänd|godkendt) (tykkelse|tjocklek)',
    'qualified diameter': '(godkjent|godkänd|godkendt) diameter',
    positions: 'posisjoner, (sveise|svets)position*',
    material: 'materiale',
  },
  reports: {
    'visual inspection': 'visuell kontroll, visuell provning, visuel kontrol',
  },
  titles: {
    'welder qualification record': 'svetsarprövningsintyg',
    'list of welders': '(svetsar|svejser|sveiser)(lista|liste)',
    report: '-rapport, -protokoll, -protokol',
    'visual inspection': 'visuell (kontroll|provning), visuel kontrol',
  },
  mills: {
    yield: 'sträckgräns',
    tensile: 'brottgräns',
    elongation: 'förlängning',
  },
  results: {
    not: 'ikke, inte, ej',
    accept: 'godkänd, godkänt, godkjent, godkendt',
    reject: 'underkänd, underkänt, underkjent, underkendt, avvist, forkastet',
    repair: 'reparation, reparasjon, reparere, reparera',
    repaired: 'reparert, reparerad, repareret',
    'after repair': '(efter|etter) (reparation|reparasjon)',
  },
}
