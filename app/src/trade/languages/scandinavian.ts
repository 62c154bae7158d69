import type { Language } from './language.ts'

/** Swedish, Norwegian and Danish. */
export const SCANDINAVIAN: Language = {
  months:
    'januari januar, februari februar, mars marts, april, maj mai, juni, juli, augusti august, september, oktober okt, november, december desember des',
  fields: {
    'weld no': '(svets|svetsfog|fog|sveis|sveise|svejse|svejsesøm|søm) #',
    weld: 'svejs., svetsfog, svets, sveis, svejsning, svetsskarv',
    welder: 'svetsare, sveiser, svejser',
    'drawing no': '(ritning|tegning)(s)?( #)?, tegn.( #)?, ritn.( #)?',
    'test date': '(provnings|kontrol|kontroll|prøve)(datum|dato), (dato|datum) prøve, provdatum',
    visual: 'visuell( kontroll| provning)?, visuel kontrol',
    penetrant: 'penetrantprovning, penetrantkontrol(l)?',
    'magnetic particle': 'magnetpulver(provning|kontrol|kontroll|prøvning)?',
    radiography: 'radiografering(s)?-, röntgen, røntgen, radiografisk *',
    ultrasonic: 'ultraljud(s)?-, ultralyd(s)?-',
    result: 'resultat, bedömning, vurdering, bedømmelse',
    'report no': 'rapport #, protokoll( #)?',
    remarks: 'anmärkning(ar)?, merknad(er)?, bemærkninger, kommentar(er)?',
    date: 'dato',
    'joint type': '(svets|sveise|svejse)(typ|type), (fog|fuge)(typ|type)',
    'line class': '(rör|rør)klas(s|se)',
    'weld date': 'svetsdatum, sveisedato, svejsedato, (dato|datum) (sveist|svetsad|svejst|sveiset)',
    thickness: 'godstjocklek, tjocklek, godstykk*, tykkelse',
    dimension: 'rördimension, rørdimension, dimensjon(er)?, dimension(er)?',
    'heat no': '(charge|smält|smelte) #',
    sheet: 'blad, ark',
    'shop/field': 'verksted/felt, verkstad/fält, værksted/montage',
    name: 'namn, navn',
    'welder stamp': '(svetsar|sveiser|svejser)(märke|merke|mærke), (sveiser|svetsar|svejser) #',
    isometric: 'isometri',
    'valid until': 'gyldig til, giltig till',
    process: 'prosess, svetsmetod, sveisemetode',
    'cert no': '(sertifikat|certifikat) #, intyg #',
    'qualified thickness': '(godkjent|godkänd|godkendt) (tykkelse|tjocklek)',
    'qualified diameter': '(godkjent|godkänd|godkendt) diameter',
    positions: 'posisjoner, (sveise|svets)position*',
    material: 'materiale',
    'outside diameter':
      'ytterdiameter, utvendig diameter, udvendig diameter, rörets ytterdiameter, utvendig rørdiameter',
    'wall thickness': 'väggtjocklek, veggtykkelse, vægtykkelse',
    'welder name': 'svetsarens namn, sveisers navn, svejserens navn',
    'welding process': 'sveiseprosess, svejseproces',
    'deposited thickness': 'svetsgodstjocklek, avsatt tykkelse',
    revision: 'revisjon',
    position: 'svetsläge, sveisestilling, svejseposition',
    preheat: 'förhöjd arbetstemperatur, forvarmetemperatur, forvarming, forvarmning',
    'interpass temperature': 'mellansträngstemperatur, mellomstrengstemperatur, mellemstrengstemperatur',
    PWHT: 'värmebehandling( efter svetsning)?, varmebehandling( etter sveising| efter svejsning)?',
  },
  titles: {
    'welder qualification record': 'svetsarprövningsintyg, sveisersertifikat, svejsecertifikat',
    'list of welders': '(svetsar|svejser|sveiser)(lista|liste)',
    report: '-rapport, -protokoll, -protokol',
    'visual inspection': 'visuell (kontroll|provning), visuel (svejse)?kontrol, visuel(l)?, syning(s)?-',
    'welding procedure specification': 'svetsdatablad, sveiseprosedyrespesifikasjon, svejseprocedurespecifikation',
    radiography: 'røntgen-, radiografi(rapport|protokoll)',
    penetrant: 'kapillar(farve)?prøvning',
    hardness: 'hårdhet(s)?-, hårdhed(s)?-, hardhet(s)?-',
    PWHT: '(värme|varme)behandling(s)?-, avspänningsglödgning, avspenningsgløding, afspændingsglødning, glödgning(s)?-',
  },
  mills: {
    yield: 'sträckgräns',
    tensile: 'brottgräns',
    elongation: 'förlängning',
    description: 'beskrivelse, beskrivning',
    grade: 'kvalitet',
    manufacturer: 'produsent, tillverkare, producent',
  },
  forms: {
    none: 'ingen',
  },
  reports: {
    'other welds':
      '(øvrige|andre|resterende) (kontrollerte |undersøkte |prøvede |undersøgte )?(sveiser|sveisene|svejsninger|sømme), (övriga|andra|resterande) (kontrollerade |provade )?(svetsar|fogar)',
    'all welds': '(samtliga|alla)( kontrollerade)? svetsar, alle( kontrollerte)? (sveiser|svejsninger|svejsesømme)',
    result:
      'utlåtande, konklusjon, konklusion, utvärdering, evaluering, omdöme, slutsats, godkendelse, godkjenning, bedömn., vurd., slutbedömning',
    indication:
      'indikation(er)?, indikasjon(er)?, fejl(type)?, feil(type)?, feltyp, fel, felbeskrivning, fejlbeskrivelse, avvik(else|elser)?, afvigelse(r)?, defekter, diskontinuitet(er)?',
    'no indications':
      'fri for (indikasjoner|indikationer|feil|fejl), (ingen|inga) (indikationer|indikasjoner|fejl|feil|fel|anmerkning|anmerkninger|anmärkning|anmärkningar|defekter), (utan|uten|uden) (anmärkning|anmerkning|anm.|feil|fejl|fel), ingen, inga, (utan|uden) (indikation|indikationer|defekter), uten indikasjoner, uden (anmærkninger|bemærkninger), felfri(a)?, feilfri, fejlfri, inget att anmärka',
    operator: 'operatør, operatör',
    examiner:
      'kontrollant, kontrollør, kontrollör, utført av, utfört av, udført af, provat av, provare, provningen utförd av, inspektør, prøvet (av|af)',
    client: 'kunde, beställare, oppdragsgiver, rekvirent, uppdragsgivare, kund, bestiller, ordregiver',
    level: 'nivå, niveau',
    'test date':
      '(inspeksjons|inspektions|undersøkelses|undersøgelses|prøvnings)dato, provningsdag, (utført|udført|utfört) (den|dato|datum)',
    'weld no':
      'svets(ens )?( )?beteckning, fogbeteckning, svetsidentitet, sveiseidentifikasjon, sveisemerke, (skjøt|sveiseskjøt|samling|svejsesamling) #',
    weld: 'sveisefuge, sveiseskjøt, svejsesøm(me)?, svejsesamling, svetsförband, svejsninger',
    'drawing no': '(ritn.|tegn.|isometri) #',
    'line no': '(linje|rørlinje|rörledning|ledning(s)?) #',
    line: 'rørlinje',
    remarks: 'anm., anmerkning(er)?, anmærkning(er)?, bemærkning',
    'all welds are':
      '(alla|samtliga)( provade| kontrollerade)? svetsar är, (alle|samtlige)( kontrollerte)? sveiser er, (alle|samtlige)( undersøgte)? svejsninger er',
    'all welds accepted': '(alla|samtliga) svetsar godkända, alle sveiser godkjent, alle svejsninger godkendt',
    owner: 'bygherre',
  },
  cells: {
    accept: 'i orden, UA, u.a., i.a.b., godtas, t(æ|ä|e)t(t)?',
    reject: '(u|o)t(æ|ä|e)t(t)?, lekkasje, läckage, lækage',
  },
  work: {
    'pressure test': 'trykkprøv*, trykktest*, trykprøv*, trycktest*, tryckprov*, provtryckning(ar)?',
    'leak test': 'lekkasjetest*, tæthedsprøv*, täthetsprov*, läckagetest*',
    weld: 'sveising, sveisearbeid*, svejsning, svejsearbejde*, svetsning, svetsarbete*',
    erection: '(rør|rör|stål)(montasje|montage)',
    fabrication: 'prefabrikering, prefabrikation',
    'heat treatment': 'varmebehandling, värmebehandling',
    painting: 'maling, målning, överflatebehandling, overflatebehandling, ytbehandling',
    blasting: 'sandblås*, sandblæs*, blästring',
    flange: 'flens(er)?, fläns(ar)?',
    NDE: 'oförstörande provning, OFP',
    radiography: 'radiografering, röntgen*, røntgen*',
    'mechanical completion': 'mekanisk (ferdigstillelse|ferdigstilling|færdiggørelse|färdigställande)',
    handover: 'overlevering, överlämning',
    commissioning: 'idriftsettelse, idriftsættelse, idrifttagning, driftsättning',
  },
  results: {
    not: 'ikke, inte',
    // "EJ" alone are somebody's initials.
    'not accept':
      'ej godk*, (ej|icke) (godk*|godtag*|accepterad|acceptabel|acceptabelt), uppfyller (ej|inte) kraven, (opfylder|oppfyller) ikke (det |de )?(stillede )?krav(et|ene)?',
    accept:
      'godk., godkänd, godkänt, godkjent, godkendt, akseptert, accepterad, accepteret, godtatt, tilfredsstillende, tillfredsställande, godkj., godkända, godkjente, godkendte, godtagbar(a|t)?, akseptab(el|elt|le), aksepteres, acceptabelt, accepteres, uppfyller krave(t|n), uppfyllt, opfylder krave(t|ne), oppfyller krave(t|ne), (er )?i orden, godk',
    reject:
      'avslag, underkänd, underkänt, underkjent, underkendt, avvist, forkastet, kassert, kasserad, kasseret, afvist, kasseres, underk.',
    repair: 'reparation, reparasjon, reparere, reparera, repareres, repareras, åtgärdas, utbedres, udbedres, omsvejses',
    repaired: 'reparert, reparerad, repareret, omsvetsad, omsveiset, omsvejset',
    'after repair':
      '(efter|etter) (reparation|reparasjon), rep. (efter|etter), (efter|etter) (omsvetsning|omsvejsning|omsveising), (efter|etter) (lagning|utbedring|udbedring|rep.)',
    reshoot:
      '(omtagning|omfotad|omfotografering|ny film|omskyting|omskydning|nytt opptak|ny optagelse|tas om|omtag), ny (exponering|eksponering), omröntgas, omexponering, omfotograferes, omtages, omtak, (tag|ta) om film, film tages om, nytt bilde',
    except: 'utom, förutom, med undantag, unntatt, med unntak, bortsett fra, undtagen, bortset fra, med undtagelse',
  },
}
