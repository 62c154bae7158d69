// How the headings of a spreadsheet are compared: "Weld #", "weld#" and "WELD  #" are one.

export const norm = (text: unknown): string =>
  String(text ?? '')
    .toLowerCase()
    .replace(/[^a-z0-9#]/g, '')

export const loose = (text: unknown): string => norm(text).replaceAll('#', '')

/** Of the column that names the drawing. */
export const DRAWING = /drawing|\bdwg\b|\biso\b|isometri[ck]/i

/** German logs and registers name their columns so. */
const GERMAN: [RegExp, string][] = [
  [/(?:zeichnung|isometrie)(?:s-?)?(?:-? ?n(?:r|ummer)\b\.?)?/gi, 'drawing no'],
  [/\bblatt(?:-? ?n(?:r|ummer)\b\.?)?/gi, 'sheet'],
  [/rohrklasse/gi, 'line class'],
  [/nahtart/gi, 'joint type'],
  [/nennweite/gi, 'DN'],
  [/(?:rohr)?abmessung(?:en)?/gi, 'size'],
  [/(?:rohr)?au(?:ß|ss)endurchmesser/gi, 'outside diameter'],
  [/(?:rohr)?durchmesser/gi, 'diameter'],
  [/\b(?:schwei(?:ß|ss))?naht-? ?n(?:r|ummer)\b\.?/gi, 'weld no'],
  [/\b(?:schwei(?:ß|ss))?naht\b/gi, 'weld'],
  [/schwei(?:ß|ss)datum/gi, 'weld date'],
  [/\b(?:schwei(?:ß|ss))?positionen\b/gi, 'positions'],
  [/pr(?:ü|ue)fverfahren/gi, 'nde method'],
  [/(?:schwei(?:ß|ss))?(?:prozess|verfahren)\b/gi, 'process'],
  [/(?:schwei(?:ß|ss)er)?(?:stempel|(?:kenn)?zeichen)\b/gi, 'stamp'],
  [/\bfirma\b/gi, 'company'],
  [/\bpr(?:ü|ue)f(?:ungs)?datum\b/gi, 'test date'],
  [/\b(?:zertifikat|bescheinigung|pr(?:ü|ue)fung)s?-? ?n(?:r|ummer)\b\.?/gi, 'cert no'],
  [/\bWPQR\b/gi, 'PQR'],
  [/schwei(?:ß|ss)er(?![a-zß])/gi, 'welder'],
  [/wandst(?:ä|ae)rke|wanddicke/gi, 'wall thickness'],
  [/werkstoff/gi, 'material'],
  [/schwei(?:ß|ss)en\b/gi, 'weld'],
  [/\bdatum\b/gi, 'date'],
  [/sichtpr(?:ü|ue)fung/gi, 'visual'],
  [/durchstrahlung(?:spr(?:ü|ue)fung)?/gi, 'radiography'],
  [/ultraschall(?:pr(?:ü|ue)fung)?/gi, 'ultrasonic'],
  [/(?:farb)?eindring(?:pr(?:ü|ue)fung)?/gi, 'penetrant'],
  [/magnetpulver(?:pr(?:ü|ue)fung)?/gi, 'magnetic particle'],
  [/h(?:ä|ae)rte(?:pr(?:ü|ue)fung)?/gi, 'hardness'],
  [/w(?:ä|ae)rmebehandlung/gi, 'heat treatment'],
  [/schmelzen?(?:-? ?n(?:r|ummer)\b\.?)?/gi, 'heat no'],
  [/\brohr\b/gi, 'pipe'],
  [/formst(?:ü|ue)ck/gi, 'fitting'],
  [/ergebnis(?:se)?|\b(?:bewertung|beurteilung)\b/gi, 'result'],
  [/(?:pr(?:ü|ue)f)?bericht(?:s-?)?(?: ?n(?:r|ummer)\b\.?)?/gi, 'report no'],
  [/bemerkung(?:en)?/gi, 'remarks'],
  [/\bdicke\b/gi, 'thickness'],
  [/\bn(?:r|ummer)\b\.?/gi, 'no'],
  // In every language.
  [/[øØ⌀]( ?mm)?/g, 'dia$1'],
  [/^[st](?= ?[([]?mm[)\]]?$)/i, 'thickness'],
  [/^da(?= ?[([]?mm[)\]]?$)/i, 'outside diameter'],
]

/** Spanish, Portuguese, French and Italian ones. Whoever is looked for first stands above: "fecha de soldadura". */
const ROMANCE: [words: string, english: string][] = [
  ['(?:fecha|data|date) (?:de |da |di |du )?(?:la )?(?:solda(?:dura|gem)?|soudage|soudure|saldatura)', 'weld date'],
  ['tipo de (?:junta|soldadura|solda)|type de (?:joint|soudure)|tipo (?:di )?giunto', 'joint type'],
  [
    '(?:n[°ºo.]*|n[uú]m(?:ero)?\\.?) ?(?:de |da |di )?(?:la )?(?:soldadura|junta|solda|soudure|saldatura|giunto)',
    'weld no',
  ],
  ['soldadura|solda|soudure|saldatura|junta|giunto', 'weld'],
  ['solda(?:dor(?:es)?)|soudeurs?|saldatore', 'welder'],
  ['estampa|poin[cç]on|sinete|punzone', 'stamp'],
  ['isom[eé]tric[oa]|isom[eé]trique', 'isometric'],
  ['plano|dibujo|desenho|disegno', 'drawing'],
  ['hoja|folha|feuille|foglio', 'sheet'],
  ['di[aá]metro|diam[eè]tre', 'diameter'],
  ['c[eé]d(?:ula|ule|\\.)', 'sch'],
  ['diam\\.(?= NPS)', ''],
  ['espesor|espessura|[eé]paisseur|spessore', 'thickness'],
  ['mat[eé]riau|mati[eè]re|materiale', 'material'],
  ['colada|corrida|coul[eé]e|colata', 'heat no'],
  ['(?:inspecci[oó]n|inspe[cç][aã]o|examen|esame|contr[oô]le) visu[ae]l|visuel(?:le)?|visivo', 'visual'],
  ['l[ií]quidos? penetrantes?|ressuage|liquidi penetranti', 'penetrant'],
  ['part[ií]culas magn[eé]ticas|magn[eé]toscopie|magnetoscopia', 'magnetic particle'],
  ['radio(?= RT)', ''],
  ['radiograf[ií]a|radiographie', 'radiography'],
  ['ultrasonidos?|ultrassom|ultrasons|ultrasuoni', 'ultrasonic'],
  ['dureza|duret[eé]|durezza', 'hardness'],
  ['tratt?am(?:i?ento) t[eé]rmico|traitement thermique', 'heat treatment'],
  ['resultado|r[eé]sultat|risultato', 'result'],
  ['(?:n[°ºo.]* ?)?(?:de |du )?(?:reporte|informe|rapport|relat[oó]rio)', 'report no'],
  ['proceso|processo|proc[eé]d[eé]', 'process'],
  ['DMOS|PMS|procedimiento', 'WPS'],
  ['fecha', 'date'],
  ['observaciones|observa[cç][oõ]es|remarques', 'remarks'],
]

const POLISH: [words: string, english: string][] = [
  ['(?:nr|numer) (?:spoiny|złącza|spawu)', 'weld no'],
  ['spoin[ay]|złącz[ea]', 'weld'],
  ['(?:nr|numer) (?:rysunku|izometrii|izometryka)|rysunek|izometri[ak]', 'drawing no'],
  ['data (?:spawania|wykonania)', 'weld date'],
  ['(?:znak |nr |stempel )?spawacza?', 'welder'],
  ['(?:nr )?(?:wytopu|wytop)', 'heat no'],
  ['średnica', 'diameter'],
  ['grubość', 'thickness'],
  ['materiał', 'material'],
  ['wynik|ocena', 'result'],
  ['(?:nr )?(?:protokołu|raportu|protokół|raport)', 'report no'],
  ['uwagi', 'remarks'],
]

const OTHERS = [...POLISH, ...ROMANCE]
const ANY_OTHER = new RegExp(`(?<!\\p{L})(?:${OTHERS.map(([words]) => `(${words})`).join('|')})(?!\\p{L})`, 'giu')

const inEnglishFromOthers = (text: string): string =>
  text.replace(ANY_OTHER, (_, ...found) => OTHERS[found.findIndex(Boolean)]![1])

export const inEnglish = (text: string): string =>
  GERMAN.reduce((english, [german, word]) => english.replace(german, word), inEnglishFromOthers(text))
