// Tells the product form from a description: "ELBOW 90 LR A234 WPB" is a fitting.
import { fold } from '../cell-kinds.ts'
import type { ProductForm } from './certificate.ts'

export const formOf = (description: unknown): ProductForm => namedForm(description) || forgedForm(description)

/** What a description says itself; a forging of A105 can be anything. */
export function namedForm(description: unknown): ProductForm {
  const text = fold(description).toUpperCase()
  return FORMS.find(([, words]) => words.test(text))?.[0] ?? ''
}

const forgedForm = (description: unknown): ProductForm =>
  /\bS?A ?(?:105|182|350|694)N?\b/i.test(fold(description)) ? 'Fitting' : ''

/** The first that fits counts: a blind flange of A105 is a flange, a pipe nipple a fitting. */
const FORMS: [ProductForm, RegExp][] = [
  ['Other', /\bWIDE FLANGE|\bBEAMS?\b|\b(?:GATE|GLOBE|CHECK|BALL|BUTTERFLY|NEEDLE|PLUG) VALVES?\b|\bA ?21[67]\b/],
  [
    'Flange',
    /\bFLANGE(?! TEST)|FLANSCH|FLÄNS|\bFLENS|FLANGIA|\bBRID(?:AS?|ES?)\b|KOŁNIERZ|PŘÍRUB|ФЛАН[ЕЦ]|\b(?:BLIND|FLG|WN|(?:WN|SO|BL|SW)(?:RF|FF|RTJ)|RF(?:WN|SO|BL|SW))\b|\bSO ?FLG/,
  ],
  [
    'Fitting',
    /\b(?:ELBOW|ELL|TEE|REDUCER|CAP|FITTING|OLET|WELDOLET|SOCKOLET|THREDOLET|COUPLING|SWAGE|NIPPLE|(?:ROHR)?BOGEN|CODO|CURVA|GOMITO|COUDE|KOLANO|T-STÜCK|REDUZIERUNG|UNION|PLUG|BUSHING|STUB ?END|LATERAL|CROSS)S?\b/,
  ],
  ['Fitting', /\bWP(?:[BCL]|\d)|\bA ?(?:234|403|420|815|860)\b|\bB16\.(?:9|11)\b/],
  [
    'Plate',
    /\bPLATES?\b|GROBBLECH|BLECHE?\b|LAMIER[AE]|CHAPA|BLACH[AY]|PLECHY?\b|LEVHA|(?<!\p{L})TÔLES?\b|\bA ?(?:204|285|299|302|387|515|516|537)\b/u,
  ],
  [
    'Other',
    /\b(?:BAR|BOLT|STUD|NUT|SCREW|WASHER|ESPÁRRAGO|TIRANT[EI]|TUERCA)S?\b|BOLZEN|SCHRAUBE|MUTTERN?\b|\bA ?(?:193|194|320|325|490)\b/,
  ],
  [
    'Pipe',
    /\b(?:PIPES?|TUBES?|TUBING|TUBULAR|TUB[OI]S?|RUR[AY])\b|ROHRE?\b|R[ØÖ]R\b|TRUBK|ТРУБ|\bA ?(?:106|53|333|312|335|358|671|672|691|789|790|928)\b|\bAPI ?5L/,
  ],
]
