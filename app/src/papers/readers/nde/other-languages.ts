// Reports of other countries in the words that all others use, so that one reader does for all of them.
import { resultInEnglish } from '../../../trade/result-words.ts'
import type { LayoutLine, PageLayout } from '../document.ts'
import { cellsOf } from '../layout-tables.ts'
import { inEnglish } from '../sheets/headings.ts'

const IS_ABROAD = new RegExp(
  `pr(?:ü|ue)f|schwei(?:ß|ss)|(?<!\\p{L})(?:naht|(?:${[
    'informe|fecha|soldad\\p{L}+|soldagem|junta|soudure|soudeur|saldat\\p{L}+|giunto|rapporto|lasser|lasn\\p{L}+',
    'spoin\\p{L}+|złącz\\p{L}+|spaw\\p{L}+|kaynak\\p{L}*|muayene|svaru|zvaru|svářeč|varrat\\p{L}*|sudur\\p{L}+|îmbin\\p{L}+',
    'стык\\p{L}*|шв\\p{L}*|шов|сварн\\p{L}+|svets\\p{L}*|sveis\\p{L}*|svejs\\p{L}*|hitsi\\p{L}*|sauma\\p{L}*',
  ].join('|')})(?!\\p{L}))`,
  'iu',
)

/** What reports say beside the headings that they share with weld logs. */
const WORDS: [RegExp, string][] = [
  [/(?:(?:pr(?:ü|ue)f)?bericht|protokoll)(?:s-?)?[ -]?n(?:r|ummer)\b\.?/gi, 'Report No.'],
  [/pr(?:ü|ue)f(?:bericht|protokoll)/gi, 'Test Report'],
  [/pr(?:ü|ue)fdatum|(?:datum|tag) der pr(?:ü|ue)fung/gi, 'Exam Date'],
  [/\bpr(?:ü|ue)fer(?:in)?\b/gi, 'Examiner'],
  [/\bauftraggeber\b/gi, 'Client'],
  [/\bstufe (?=\d|I)/gi, 'Level '],
  [/\b(?:bewertung nach|bewertungsgruppe|zul(?:ä|ae)ssigkeit(?:sgrenze)?)/gi, 'Criteria'],
  [/\b(?:ohne befund|keine? (?:anzeigen?|befunde?))\b/gi, 'No indications'],
  [/\b(?:befunde?|anzeigen?)\b/gi, 'Indication'],
  [/\bgepr(?:ü|ue)ft(?: von)?\b/gi, 'Examined by'],
  [/\bja\b/gi, 'Yes'],
  [/\bnein\b/gi, 'No'],
  [/\blas(?:naad)?-? ?n(?:r|ummer)\b\.?/gi, 'Weld No.'],
  [/\blasser\b/gi, 'Welder'],
  [/\btekening(?:-? ?n(?:r|ummer)\b\.?)?/gi, 'Drawing No.'],
  [/\brapport-? ?n(?:r|ummer)\b\.?/gi, 'Report No.'],
  [/\bdatum onderzoek\b/gi, 'Exam Date'],
  [/\bbeoordeling\b/gi, 'Result'],
  [/\b(?:onderzoeker|gekeurd door)\b/gi, 'Examiner'],
  [/\bgoedgekeurd door\b/gi, 'Approved by'],
  [/\bpv ?n[°º]|\bn[°º]\s*(?:de |du |del )?(?:pv|informe|rapport|relat[oó]rio|reporte)\b/gi, 'Report No.'],
  [/\b(?:informe|reporte|rapporto?|relat[oó]rio|proc[eè]s-verbal) ?(?:n[°º.]+|nr\b\.?|n[uú]m\w*\.?)/gi, 'Report No.'],
  [/\b(?:informe|reporte|rapporto|relat[oó]rio|proc[eè]s-verbal)\b/gi, 'Report'],
  [
    /\b(?:fecha|data|date) (?:(?:del?|di|d[ao]|du) )?(?:la |l['’]|d['’])?(?:ensayo|examen|esame|inspe[cç]\w*|prova|controllo|contr[oô]le|essai)(?!\p{L})/giu,
    'Exam Date',
  ],
  [
    /(?<!\p{L})(?:(?:inspe\p{L}+|examen|exame|esame|contr[oô]le|controllo) vis(?:ual|uel|ivo)|visue(?:ll|el)\p{L}* (?:kontroll?e?|provning|pr(?:ü|ue)fung|inspectie|onderzoek)|bada\p{L}+ wizualn\p{L}+)(?!\p{L})/giu,
    'Visual Inspection',
  ],
  [/\b(?:registro|certificat?o) ?(?:n[°º.]+|nr\b\.?|n[uú]m\w*\.?)/gi, 'Report No.'],
  [/\bcliente\b/gi, 'Client'],
  [/(?<!\p{L})(?:op[eé]rateur|operatore|operador)(?!\p{L})/giu, 'Operator'],
  [/\b(?:nivel|niveau|livello|n[ií]vel) (?=\d|I)/gi, 'Level '],
]

/** "Bericht-Nr. / Report No." has become the same twice. */
const TWICE = /(?<!\p{L})(\p{L}[\p{L} ]*)\.? ?\/ ?\1(?!\p{L})/giu

/** Nothing when the report is in none of them. */
export function reportInEnglish(read: unknown, layout?: PageLayout | null): [string, PageLayout?] | undefined {
  const text = String(read ?? '')
  if (!IS_ABROAD.test(text)) return undefined
  const translated = (written: string) => {
    const words = WORDS.reduce((words, [german, english]) => words.replace(german, english), written)
    return inEnglish(resultInEnglish(words)).replace(TWICE, '$1')
  }
  const inLine = (line: LayoutLine): LayoutLine => ({
    ...line,
    text: translated(line.text),
    // Where they stood, before the words have another length.
    cells: cellsOf(line).map(cell => ({ ...cell, s: translated(cell.s) })),
  })
  return [translated(text), layout?.map(page => ({ ...page, lines: page.lines.map(inLine) }))]
}
