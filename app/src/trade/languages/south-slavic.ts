import type { Language } from './language.ts'

/** Croatian, Serbian, Bosnian and Slovenian. */
export const SOUTH_SLAVIC: Language = {
  months:
    'siječanj siječnja januar januarja, veljača veljače februar februarja, ožujak ožujka mart marca, travanj travnja april aprila, svibanj svibnja maj maja, lipanj lipnja jun junija, srpanj srpnja jul julija, kolovoz kolovoza avgust avgusta, rujan rujna septembar septembra, oktobar oktobra, studeni studenoga novembar novembra, prosinac prosinca decembar decembra',
  fields: {
    'weld no': '(zavar|zavara|vara|zvar|zvara) #, # (zavara|vara|zvara)',
    weld: 'zavar, zavareni spoj, zavarjeni spoj, spoj',
    welder: 'zavarivač, zavarivača, varilec',
    'drawing no': 'nacrt( #)?, crtež( #)?, izometrija, risba',
    'test date': 'datum (ispitivanja|preskušanja|kontrole)',
    diameter: 'promjer, prečnik, premer',
    thickness: 'debljina, debelina',
    material: 'materijal',
    visual: 'vizualn*( ispitivanj*| pregled*| preskušanj*)?, vizueln*',
    penetrant: 'penetrantsk*, penetrantima',
    'magnetic particle': 'magnetn(im|ih) (česticama|delcev|delci)',
    radiography: 'radiografsk*',
    ultrasonic: 'ultrazvučn*, ultrazvočn*',
    result: 'ocjena, ocena, rezultat',
    'report no': '(izvještaj|izveštaj|poročilo|zapisnik) (br|št)., (izvještaj|izveštaj|poročilo|zapisnik)',
    remarks: 'napomena, napomene, opomba, opombe',
  },
  reports: {
    client: 'naručitelj, naručilac, naročnik',
    examiner: 'ispitao, ispitivač, preskusil',
    'approved by': 'odobrio, odobril',
    indication: 'nalaz, greške, napake, indikacije',
    'no indications': '(bez|brez) (grešaka|nalaza|indikacija|napak)',
    criteria: 'kriterij prihvatljivosti',
    level: 'razina, nivo',
    film: 'snimka, snimak, posnetek',
  },
  titles: {
    report: 'izvještaj, izveštaj, poročilo, zapisnik',
    'visual inspection': 'vizualn* (ispitivanj*|pregled*|preskušanj*), vizueln* (kontrol*|pregled*)',
  },
  work: {
    'pressure test':
      'tlačn(a|e) prob(a|e), tlačni preizkus(i)?, hidrauličn(a|o) (proba|ispitivanje), tlačno ispitivanje, ispitivanje pritiskom',
    'leak test': '(ispitivanje|proba) nepropusnosti, preizkus tesnosti',
    weld: 'zavarivanje, varjenje',
    erection: 'montaža (cjevovod|cevovod|čeličn|jeklen)*',
    'heat treatment': '(toplinska|termička|toplotna) obrada, toplotna obdelava',
    painting: 'bojanje, bojenje, antikorozivna zaštita, barvanje',
    blasting: 'pjeskarenje, peskarenje, peskanje',
    NDE: 'ispitivanje bez razaranja, neporušne preiskave',
    commissioning: 'puštanje u (rad|pogon), zagon',
  },
  results: {
    accept: 'prihvatljiv(o|a)?, prihvaćen(o|a)?, zadovoljava, ustreza, sprejemljiv(o|a)?',
    reject: 'neprihvatljiv(o|a)?, ne zadovoljava, ne ustreza, odbijen(o|a)?, nesprejemljiv(o|a)?',
    repair: '(za )?popravak, popraviti, (za )?popravilo',
    'after repair': '(nakon|posle) popravk(a|e), po popravilu',
    'visual inspection': 'vizualn* (ispitivanj*|pregled*|preskušanj*)',
  },
}
