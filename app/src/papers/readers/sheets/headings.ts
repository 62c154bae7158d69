// How the headings of a spreadsheet are compared: "Weld #", "weld#" and "WELD  #" are one.
import { ABROAD } from './headings-abroad.ts'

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
  [/\b(?:pr(?:ü|ue)f(?:ungs)?datum|gepr(?:ü|ue)ft am)\b/gi, 'test date'],
  [/\b(?:zertifikat|zeugnis|bescheinigung|pr(?:ü|ue)fung)s?-? ?n(?:r|ummer)\b\.?/gi, 'cert no'],
  [/\bWPQR\b/gi, 'PQR'],
  [/schwei(?:ß|ss)er(?![a-zß])/gi, 'welder'],
  [/wandst(?:ä|ae)rke|wanddicke/gi, 'wall thickness'],
  [/(?:schwei(?:ß|ss))?zusatz(?:werkstoffe?|materialien|material)?/gi, 'filler '],
  [/werkstoffgruppen?/gi, 'material group'],
  [/werkst(?:off|(?:ü|ue)ck)dicke/gi, 'thickness'],
  [/grundwerkstoffe?/gi, 'base material'],
  [/werkstoff/gi, 'material'],
  [/\bwurzel(?:lage)?\b/gi, 'root'],
  [/f(?:ü|ue)lllagen?\b/gi, 'fill'],
  [/\bdecklagen?\b/gi, 'cap'],
  [/\b(?:geltungsbereich|range qualified) ?[st]\b/gi, 'qualified thickness'],
  [/\b(?:geltungsbereich|range qualified) ?da?\b/gi, 'qualified diameter'],
  [/\bgeltungsbereich\b/gi, 'qualified'],
  [/\bletzte (?:schwei(?:ß|ss)ung|verwendung|t(?:ä|ae)tigkeit)\b/gi, 'last used'],
  [/\b(?:projekt|auftrag)\b/gi, 'project'],
  [/\bgeschwei(?:ß|ss)t\b(?: am\b)?/gi, 'date welded'],
  [/schwei(?:ß|ss)en\b/gi, 'weld'],
  [/\bdatum\b/gi, 'date'],
  [/sichtpr(?:ü|ue)fung/gi, 'visual'],
  [/durchstrahlung(?:spr(?:ü|ue)fung)?/gi, 'radiography'],
  [/ultraschall(?:pr(?:ü|ue)fung)?/gi, 'ultrasonic'],
  [/(?:farb)?eindring(?:pr(?:ü|ue)fung)?/gi, 'penetrant'],
  [/magnetpulver(?:pr(?:ü|ue)fung)?/gi, 'magnetic particle'],
  [/h(?:ä|ae)rte(?:pr(?:ü|ue)fung)?/gi, 'hardness'],
  [/w(?:ä|ae)rmebehandlung|\bWBH\b/gi, 'heat treatment'],
  [/(?:schmelzen?|\bchargen?(?=-? ?(?:n(?:r|o|ummer)\b|#)))(?:-? ?n(?:r|o|ummer)\b\.?)?/gi, 'heat no'],
  [/\brohr\b/gi, 'pipe'],
  [/formst(?:ü|ue)ck/gi, 'fitting'],
  [/ergebnis(?:se)?|\b(?:bewertung|beurteilung|befund)\b/gi, 'result'],
  [/(?:pr(?:ü|ue)f)?bericht(?:s-?)?(?: ?n(?:r|ummer)\b\.?)?/gi, 'report no'],
  [/bemerkung(?:en)?/gi, 'remarks'],
  [/\bdicke(?: s\/t)? (von|ab|min|bis|max)\b\.?/gi, 'thickness $1'],
  [/(?<=thickness )(?:von|ab)\b/gi, 'min'],
  [/(?<=thickness )bis\b/gi, 'max'],
  [/\bdicke\b/gi, 'thickness'],
  [/\bn(?:r|ummer)\b\.?/gi, 'no'],
  // In every language.
  [/[øØ⌀]( ?mm)?/g, 'dia$1'],
  [/^[st](?= ?[([]?mm[)\]]?$)/i, 'thickness'],
  [/^da(?= ?[([]?mm[)\]]?$)/i, 'outside diameter'],
]

const ANY_ABROAD = new RegExp(`(?<!\\p{L})(?:${ABROAD.map(([words]) => `(${words})`).join('|')})(?!\\p{L})`, 'giu')

const inEnglishFromAbroad = (text: string): string =>
  text.replace(ANY_ABROAD, (_, ...found) => ABROAD[found.findIndex(Boolean)]![1])

/** Exports of other programs have "WelderStamp" and "last_weld_date". */
export const parted = (heading: string): string =>
  /^\w+$/.test(heading) ? heading.replace(/(?<=[a-z]{2})(?=[A-Z][a-z])|_/g, ' ') : heading

export const inEnglish = (text: string): string =>
  GERMAN.reduce((english, [german, word]) => english.replace(german, word), inEnglishFromAbroad(text))
