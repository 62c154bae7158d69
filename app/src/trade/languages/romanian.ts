/*
 * Lists the Romanian months and the words of weld logs, titles and verdicts. Months are read by
 * their place, the rest becomes phrases for translator().
 */
import type { Language } from './language.ts'

/**
 * Groups may be nested: "(buletin|raport) (de (…|…) )?#" gives each noun with and without its
 * addition, so "Raport de control nr. 5" becomes "report no 5". "nu este admis" is found from "nu"
 * on and is `reject`, not `accept`. The months must stay twelve and in order, as the third is
 * taken for March.
 */
export const ROMANIAN: Language = {
  months:
    'ianuarie, februarie, martie, aprilie, mai, iunie, iulie, august, septembrie, octombrie, noiembrie, decembrie',
  fields: {
    'weld no': '# (îmbinare|îmbinării|sudură|sudurii)',
    weld: 'îmbinare( sudată)?, sudură',
    welder: 'sudor',
    'drawing no': '# desen, desen, izometrie',
    'test date': 'data (examinării|controlului|controlula)',
    penetrant: 'lichide penetrante',
    'magnetic particle': 'pulberi magnetice',
    ultrasonic: 'ultrasunete',
    result: 'rezultat(ul)?',
    'report no': '(buletin|raport) (de (examinare|control|încercare|încercări) )?#',
    remarks: 'observații',
    'outside diameter': 'diametru exterior, diametru exterior țeavă',
    diameter: 'diametru',
    thickness: 'grosime',
    'wall thickness': 'grosime perete',
    'weld date': 'data (sudării|sudurii)',
    'heat no': 'șarja, șarjă, # șarjă, # șarjei',
    visual: 'examinare vizuală, examen vizual, vizual',
    radiography: 'radiografi(e|ere)',
    hardness: 'duritate',
    'welder name': 'numele sudorului',
    'welder stamp': 'poanson(ul)?( sudor| sudorului)?',
    'welding process': 'procedeu(l)? de sudare',
    'deposited thickness': 'grosime depusă',
  },
  titles: {
    'visual inspection': 'examinare vizuală',
    report: 'buletin',
    'welder qualification record': 'calificare a sudorului, calificare sudor',
  },
  results: {
    accept: 'admis(ă|e)?',
    reject: 'respins(ă|e)?, neadmis*, nu (este |sunt |a fost )?admi*',
  },
}
