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
    'visual inspection': 'visuell (kontroll|provning), visuel (svejse)?kontrol',
    'welding procedure specification': 'svetsdatablad, sveiseprosedyrespesifikasjon, svejseprocedurespecifikation',
  },
  mills: {
    yield: 'sträckgräns',
    tensile: 'brottgräns',
    elongation: 'förlängning',
  },
  forms: {
    none: 'ingen',
  },
  reports: {
    result:
      'utlåtande, konklusjon, konklusion, utvärdering, evaluering, omdöme, slutsats, godkendelse, godkjenning, bedömn., vurd.',
    indication: 'indikation(er)?, indikasjon(er)?, fejl(type)?, feil(type)?, feltyp',
    'no indications':
      '(ingen|inga) (indikationer|indikasjoner|fejl|feil|fel|anmerkning|anmerkninger|anmärkning|anmärkningar|defekter), (utan|uten|uden) (anmärkning|anmerkning|anm.|feil|fejl|fel), ingen, inga',
    examiner: 'kontrollant, kontrollør, kontrollör, utført av, utfört av, udført af, provat av',
    client: 'kunde, beställare, oppdragsgiver, rekvirent, uppdragsgivare',
    level: 'nivå, niveau',
  },
  results: {
    not: 'ikke, inte',
    // "EJ" alone are somebody's initials.
    'not accept': 'ej godk*',
    accept:
      'godkänd, godkänt, godkjent, godkendt, akseptert, accepterad, accepteret, godtatt, tilfredsstillende, tillfredsställande',
    reject:
      'underkänd, underkänt, underkjent, underkendt, avvist, forkastet, ej accepterad, kassert, kasserad, kasseret',
    repair: 'reparation, reparasjon, reparere, reparera, repareres, repareras',
    repaired: 'reparert, reparerad, repareret',
    'after repair': '(efter|etter) (reparation|reparasjon)',
  },
}
