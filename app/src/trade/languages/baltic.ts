import type { Language } from './language.ts'

/** Lithuanian, Latvian and Estonian. */
export const BALTIC: Language = {
  fields: {
    'weld no': 'siūlės #, suvirinimo siūlės #, šuves #, metinājuma #, keevisõmbluse #, õmbluse #',
    weld: 'siūlė, suvirinimo siūlė, šuve, metinājums, keevisõmblus, õmblus',
    welder: 'suvirintojas, metinātājs, keevitaja',
    'drawing no': 'brėžinys, brėžinio #, rasējums, rasējuma #, joonis, joonise #',
    'test date': '(bandymo|tikrinimo) data, pārbaudes datums, katsetamise kuupäev, kuupäev',
    material: 'medžiaga',
    size: 'matmenys, izmēri, mõõtmed',
    radiography: 'radiografin*, radiogrāfisk*, radiograafili*',
    ultrasonic: 'ultragarsin*, ultraskaņas, ultraheli*',
    penetrant: 'kapiliarin*, kapilār*, kapillaar*',
    'magnetic particle': 'magnetin* milteli*, magnētisko pulveri*, magnetpulber*',
    visual: 'vizualin*( apžiūr*| tikrinim*)?, vizuāl*( pārbaud*)?, visuaal*( kontroll*)?',
    result: 'įvertinimas, rezultatas, vērtējums, rezultāts, hinnang, tulemus',
    'report no': 'protokol(as|o) #, protokols #, protokolli #',
    remarks: 'pastabos, piezīmes, märkused',
  },
  reports: {
    client: 'užsakovas, pasūtītājs, tellija',
    examiner: 'bandymą atliko, tikrino, pārbaudi veica, kontrollija',
    film: 'nuotrauka, uzņēmums, filmi #',
    indication: 'defektai, defekti, defektid',
    'no indications': 'defektų nerasta, bez defektiem, defekte ei ole, nėra, nav',
    level: 'lygis, līmenis, tase',
  },
  titles: {
    report: 'protokolas, protokols',
    'visual inspection': 'vizualin* (apžiūr*|tikrinim*), vizuāl* pārbaud*, visuaal* kontroll*, vizualin* kontrol*',
  },
  work: {
    'pressure test':
      'hidraulin(is|iai) bandym(as|ai), slėgio bandym(as|ai), hidrauliskā pārbaude, spiediena pārbaude, surveproov, survekatse, survekatsetus',
    weld: 'suvirinimas, metināšana, keevitamine, keevitus, keevitustööd',
    erection: 'vamzdynų montavimas, cauruļvadu montāža, torustiku montaaž',
    'heat treatment': 'terminis apdorojimas, termiskā apstrāde, termotöötlus',
    painting: 'dažymas, krāsošana, värvimine',
    commissioning: 'paleidimas-derinimas, nodošana ekspluatācijā, kasutuselevõtt',
  },
  results: {
    accept: 'tinkam(a|as|i), atitinka, atbilst, der, vastab, sobib',
    reject: 'netinkam(a|as|i), neatitinka, neatbilst, neder, ei vasta, ei sobi',
    repair: 'taisyti, remontuoti, labot, parandada',
    'after repair': 'po remonto, pēc remonta, pärast parandust',
  },
}
