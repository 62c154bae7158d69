import type { Language } from './language.ts'

/** Lithuanian, Latvian and Estonian. */
export const BALTIC: Language = {
  months:
    'sausio janvāris janvārī jaanuar, vasario februāris februārī veebruar, kovo marts martā märts, balandžio aprīlis aprīlī aprill, gegužės maijs maijā mai, birželio jūnijs jūnijā juuni, liepos jūlijs jūlijā juuli, rugpjūčio augusts augustā august, rugsėjo septembris septembrī september, spalio oktobris oktobrī oktoober, lapkričio novembris novembrī november, gruodžio decembris decembrī detsember',
  fields: {
    'weld no': 'siūlės #, suvirinimo siūlės #, šuves #, metinājuma #, keevisõmbluse #, õmbluse #',
    weld: 'siūlė, suvirinimo siūlė, šuve, metinājums, keevisõmblus, õmblus',
    welder: 'suvirintojas, metinātājs, keevitaja',
    'drawing no': 'brėžinys, brėžinio #, rasējums, rasējuma #, joonis, joonise #',
    'test date': '(bandymo|tikrinimo) data, pārbaudes datums, katsetamise kuupäev, kuupäev',
    'valid until': 'galioja iki, derīgs līdz, kehtib kuni',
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
    client: 'užsakovas, pasūtītājs, tellija, klients, klientas',
    examiner:
      'bandymą atliko, tikrino, pārbaudi veica, kontrollija, kontrollis, pārbaudīja, defektoskopists, defektoskopuotojas',
    film: 'nuotrauka, uzņēmums, filmi #',
    indication:
      'defektai, defekti, defektid, indikacijos, trūkumai, defekto tipas, indikācijas, defekta veids, indikatsioonid, vead',
    'no indications':
      'defektų nerasta, bez defektiem, defekte ei ole, nėra, nav, be (defektų|indikacijų), nerasta, defektų (neaptikta|nėra), bez (indikācijām|piezīmēm), defektideta, defekte ei leitud, defektid puuduvad, puuduvad',
    level: 'lygis, līmenis, tase',
    'report no':
      '(protokolo|ataskait(a|os)|akt(as|o|s)|pārskat(s|a)|ziņojuma|protokola|aruan(ne|de)|raporti) #, išvad(a|os) #',
    date: 'datums',
    'test date': '(testēšanas|kontroles) datums',
    'weld no':
      '(jungties|sandūros|savienojuma|keevis(e)?|keevisliite) #, siūlės žymuo, šuves apzīmējums, (keevisõmbluse|keevisliite|õmbluse) tähis',
    weld: '(suvirint(a|oji) )?jungtis, sandūra, (metinātais )?savienojums, keevis, keevisliide',
    'line no': '(linijos|līnijas|liini) #',
    'drawing no': '(izometrijos|izometrijas) #, isomeetria( #)?',
    sheet: 'lapas, lapa, leht',
    'sheet no': '(lapo|lapas|lapa|lehe) #',
    result:
      'išvada, vertinimas, rezultatai, atitiktis, novērtējums, slēdziens, atzinums, secinājums, rezultāti, otsus, järeldus, hinnangud, hindamine, tulemused',
    remarks: 'pastaba, piezīme, märkus',
    'all welds accepted':
      'visos( suvirinimo)?( patikrintos)? siūlės (atitinka|tinkamos), visas šuves atbilst, visi( metinātie)? savienojumi atbilst, kõik( kontrollitud)? (keevis)?õmblused vastavad',
    'prepared by': 'teostas, atliko',
  },
  titles: {
    report: 'protokolas, protokols, protokoll',
    'visual inspection':
      'vizualin* (apžiūr*|tikrinim*), vizuāl* pārbaud*, visuaal* kontroll*, vizualin* kontrol*, vizualin*, vizuāl*, visuaal*, apžiūrimojo tikrinimo',
    radiography: 'rentgen-',
    'magnetic particle':
      'magnetini* (dalel*|tikrinim*), magnetinėmis dalelėmis, magnētisk* (daļiņu|pulvera|pārbaud*|kontrol*), magnetosakeste',
    penetrant: 'skvarb*, penetratsioon-, värvikontrolli',
    hardness: 'kietumo, cietības, kõvadus-, kõvaduse',
    PWHT: 'termini* (apdorojim*|apdirbim*), termisk* apstrād*, termoapstrād*, termotöötlus*, termilise töötluse',
  },
  cells: {
    accept: 'der, gera(s)?, hea, korras, lubatud, atit., atb.',
    reject: 'remontas, remonts, remont, mitte lubatud, ei ole lubatud',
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
    accept:
      'tinkam(a|as|i), atitinka, atbilst, vastab, sobib, tinka, priimt(a|as|ina|inas), pieņem(ams|ts), derīg(s|a), atbilstoš(s|a), aktsepteerit(ud|av), heaks kiidetud',
    reject:
      'netinkam(a|as|i), neatitinka, neatbilst, neder, ei vasta, ei sobi, netinka, nepriimt(a|as|ina|inas), brok(as|uota), atmesta, nepieņem(ams|ts), noraidīts, nederīg(s|a), neatbilstoš(s|a), brāķis, praak, mittevastav, mitteaktsepteeritav, tagasi lükatud',
    repair: 'taisyti, remontuoti, labot, parandada, taisytin(a|as), jālabo, labojams, jāremontē, parandamisele',
    'after repair':
      'po remonto, pēc remonta, pärast parandust, po taisymo, pēc labošanas, (peale|pärast) (parandust|remonti)',
    except: 'išskyrus, izņemot, välja arvatud',
    repaired: 'pataisyta',
  },
}
