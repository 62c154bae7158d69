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
    'other welds': '(ostali|preostali|ostale) (zavari|spojevi|zvari)',
    'all welds': 'svi( ispitani| pregledani)? zavari',
    client: 'naručitelj, naručilac, naročnik, kup(a|e)c',
    examiner: 'ispitao, ispitivač, preskusil, kontrolor, ispitivanje izvršio, preskuševalec',
    'approved by': 'odobrio, odobril',
    indication: 'nalaz, greške, napake, indikacije, pogreške, nepravilnosti, грешке, индикације',
    'no indications':
      '(bez|brez) (grešaka|nalaza|indikacija|napak), nema (indikacija|grešaka|pogrešaka), bez (greške|pogrešaka|nepravilnosti), ni (napak|indikacij), brez (indikacij|napake|nepravilnosti), без (грешака|индикација)',
    criteria: 'kriterij prihvatljivosti',
    level: 'razina, nivo',
    film: 'snimka, snimak, posnetek',
    'report no':
      '(izvješće|izvještaj|izveštaj|zapisnik|poročilo|извештај) #, # (izvješća|izvještaja|izveštaja|zapisnika|poročila|извештаја), oznaka (izvještaja|izvješća|poročila)',
    'test date': 'датум испитивања',
    date: 'датум',
    'weld no':
      'oznaka (zavara|zvara|spoja|šava|zavarenog spoja), # (spoja|šava), (zavareni spoj|zvarni spoj|šav) #, (завар|шав) #, # (завара|шава)',
    weld: 'zavari, zvari, zvarni spoj, завар, заварени спој, шав',
    'drawing no': '# (nacrta|crteža|izometrije|risbe|цртежа), цртеж( #)?',
    line: 'linija',
    'line no': 'linija #, # linije',
    'sheet no': 'list br., list št., # lista',
    result: 'zaključ(a|e)k, rezultati, mišljenje, vrednotenje, sklep, закључак',
    remarks: 'напомена',
    'all welds are': 'svi( ispitani| pregledani)? zavari su',
    'all welds accepted': 'svi( ispitani| pregledani)? zavari zadovoljavaju, vsi( pregledani)? zvari ustrezajo',
    owner: 'investitor',
  },
  titles: {
    report: 'izvještaj, izveštaj, poročilo, zapisnik, извештај',
    'visual inspection':
      'vizualn* (ispitivanj*|pregled*|preskušanj*), vizueln* (kontrol*|pregled*), vizualn*, vizueln*, vizualn* (kontrol*|preiskav*), vizueln* ispitivanj*, визуелн*',
    radiography: 'radiografij*, радиографск*',
    ultrasonic: 'ultrazvok*, ултразвучн*',
    'magnetic particle':
      'magnet(n|sk)* (čestic*|delc*|kontrol*|ispitivanj*|preskušanj*|preiskav*), магнетним честицама',
    penetrant: 'пенетрантима',
    hardness: 'tvrdoć*, trdot*',
    PWHT: '(toplinsk|toplotn|termičk)* (obrad|obdelav)*',
  },
  cells: {
    accept: 'ispravno, ispravan, dob(ar|er), odgovara, u redu, v redu, prolazi',
    reject: 'neispravno, neispravan, loš, slab, ne odgovara, ne prolazi',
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
    accept:
      'prihvatljiv(o|a)?, prihvaćen(o|a)?, zadovoljava, ustreza, sprejemljiv(o|a)?, prihva(ć|t)a se, zadov., ustrez(en|no), sprejeto, задовољава, прихватљив(о)?, prihvatljivi',
    reject:
      'neprihvatljiv(o|a)?, ne zadovoljava, ne ustreza, odbijen(o|a)?, nesprejemljiv(o|a)?, ne prihva(ć|t)a se, ne( )?zadov., nezadovoljava, odbačen(o)?, neustrez(a|en|no), zavrnjen(o)?, škart, неприхватљив(о)?, није прихватљиво, nije prihvatljivo, не задовољава',
    repair: '(za )?popravak, popraviti, (za )?popravilo, (za )?popravk(a|u), popravek, поправка',
    'after repair': '(nakon|posle) (popravk(a|e)|sanacije), po popravilu, poslije popravka',
    'visual inspection': 'vizualn* (ispitivanj*|pregled*|preskušanj*)',
    except: 'osim, s iznimkom, izuzev, razen, z izjemo',
    repaired: 'popravljen(o)?',
    reshoot:
      'ponoviti (snimku|snimak|snimanje|posnetek|slikanje|film), nov(a|i)? (snimka|snimak|posnetek|film), ponovno snimanje',
  },
}
