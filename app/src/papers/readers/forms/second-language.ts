// Forms for two languages name each field twice: "Stamp / Poinçon". The readers know it by its English name. In forms
// of one other language they know the labels below, and the words that logs of that language use.
import { inEnglish } from '../sheets/headings.ts'
import { isLabel } from './label-words.ts'
import { cols } from './lines.ts'

const TWICE = /^([^\d:/]{3,60}?) ?\/ ?([^\d:/]{3,60}?)(:?)$/u

/** Words that every form in English has. */
const ENGLISH = /\bweld(?:er|ing|ed)?\b|\bthickness\b/i

/** French, Spanish, Italian and German labels of more than a word. */
const LABELS: readonly (readonly [written: string, english: string])[] = [
  [
    'nom (?:et pr[eé]nom )?du soudeur|soudeur \\(nom\\)|nombre del soldador|nome (?:del )?saldatore|name des schwei(?:ß|ss)ers',
    'welder name',
  ],
  ['(?:identification|rep[eè]re|poin[cç]on|symbole) du soudeur|(?:clave|estampa) del soldador', 'welder stamp'],
  [
    '(?:n[°ºo.]*|num[eé]ro) (?:de |du )?(?:certificat|proc[eè]s-verbal|PV|qualification)|(?:n[°ºo.]*|n[uú]mero) (?:de |del )?certificado',
    'certificate no',
  ],
  ['r[eé]f[eé]rence (?:du |de la )?(?:DMOS|MOS)|DMOS (?:utilis[eé]|de r[eé]f[eé]rence)', 'WPS no'],
  ['PV[- ]QMOS|QMOS|PQMOS|RCP', 'PQR'],
  ['EPS', 'WPS'],
  ['r[eé]vision|indice(?: de r[eé]vision)?|revisi[oó]n|revisione', 'revision'],
  ['positions? de soudage|position(?:es|i)? de soldadura|posizion[ei] di saldatura|posici[oó]n(?:es)?', 'position'],
  ['m[eé]tal de base|mat[eé]riau de base|metal base|materiale base|grundwerkstoff', 'base metal'],
  [
    "(?:m[eé]tal|mat[eé]riau|produit) d['’]apport|metal de aporte|materiale d['’]apporto|(?:schwei(?:ß|ss))?zusatz(?:werkstoff)?",
    'filler metal',
  ],
  ['[eé]paisseur d[eé]pos[eé]e|espesor depositado|spessore depositato', 'deposited thickness'],
  ['diam[eè]tre ext[eé]rieur(?: du tube)?|di[aá]metro exterior|diametro esterno', 'outside diameter'],
  ['(?:temp[eé]rature de )?pr[eé]chauffage|precalentamiento|preriscaldo|vorw[aä]rm(?:ung|temperatur)', 'preheat'],
  ['temp[eé]rature entre passes|temperatura entre pas(?:os|adas)|zwischenlagentemperatur', 'interpass temperature'],
  [
    'traitement thermique apr[eè]s soudage|tratamiento t[eé]rmico(?: post[- ]?soldadura)?|w[aä]rmenachbehandlung',
    'PWHT',
  ],
  ['sans|n[eé]ant|aucun|sin|ninguno|nessuno|ohne|keine', 'none'],
]
const ANY_LABEL = new RegExp(`(?<!\\p{L})(?:${LABELS.map(([written]) => `(${written})`).join('|')})(?!\\p{L})`, 'giu')

/** Numbers and codes stay: AR-DMOS-017 is called so. */
const formInEnglish = (line: string): string =>
  line
    .split(/(\S*\d\S*)/)
    .map((part, at) =>
      at % 2 === 1 ? part : inEnglish(part.replace(ANY_LABEL, (_, ...found) => LABELS[found.findIndex(Boolean)]![1])),
    )
    .join('')

/** "Welder / John Smith" alone is a label with its value; only where several are named so, the form has two languages. */
export function withoutSecondLanguage(lines: string[]): string[] {
  if (!lines.some(line => ENGLISH.test(line))) return lines.map(formInEnglish)
  const english = (cell: string): string => {
    const [, first = '', second = '', colon = ''] = TWICE.exec(cell) ?? []
    return first && isLabel(first) && !isLabel(second) ? first + colon : cell
  }
  const named = lines.flatMap(cols).filter(cell => english(cell) !== cell)
  return named.length < LEAST ? lines : lines.map(line => cols(line).map(english).join('   '))
}

const LEAST = 3
