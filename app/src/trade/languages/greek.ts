/*
 * Lists the Greek words of weld logs, titles and verdicts, which are compared without accents and
 * capitals.
 */
import type { Language } from './language.ts'

/**
 * "μη αποδεκτή" is found from "μη" on, so the `accept` within it is never reached. Cases are
 * spelled out as endings: "αποδεκτ(ή|ό|ός|ές|ά)" gives five phrases.
 */
export const GREEK: Language = {
  fields: {
    'weld no': '# (συγκόλλησης|ραφής)',
    weld: 'συγκόλληση, ραφή',
    welder: 'συγκολλητής',
    'drawing no': 'σχέδιο, # σχεδίου, ισομετρικό',
    'test date': 'ημερομηνία (ελέγχου|δοκιμής)',
    date: 'ημερομηνία, ημερ/νία',
    diameter: 'διάμετρος',
    thickness: 'πάχος',
    material: 'υλικό',
    result: 'αποτέλεσμα',
    'report no': '# έκθεσης, # αναφοράς',
    remarks: 'παρατηρήσεις',
    visual: 'οπτικ(ός|ού) (έλεγχος|ελέγχου)',
    penetrant: 'διεισδυτικ(ά|ών) υγρ(ά|ών)',
    'magnetic particle': 'μαγνητικ(ά|ών) σωματιδί(α|ων)',
    radiography: 'ραδιογραφικ(ός|ού), ραδιογραφία',
    ultrasonic: 'υπερήχων, υπέρηχοι',
  },
  titles: { report: 'έκθεση, αναφορά' },
  results: {
    accept: 'αποδεκτ(ή|ό|ός|ές|ά)',
    'not accept': 'μη αποδεκτ(ή|ό|ός|ές|ά)',
    reject: 'απορρίπτεται, απορρίφθηκε',
    repair: 'επισκευή, προς επισκευή',
  },
}
