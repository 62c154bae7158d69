// What welding forms of other languages call their fields. Their other words are read as those of logs.
import { inEnglish } from '../sheets/headings.ts'

/** German, French, Spanish, Portuguese, Italian and Polish, without accents. What is looked for first stands above. */
const LABELS: readonly (readonly [english: string, written: string])[] = [
  [
    'date of birth',
    'geburts(?:datum|tag)(?: und -?ort)?|date (?:et lieu )?de naissance|fecha (?:y lugar )?de nacimiento|data (?:e (?:luogo|local) )?(?:di nascita|de nascimento)|data (?:i miejsce )?urodzenia',
  ],
  [
    'valid until',
    "gultig bis|(?:date de )?(?:fin de )?validite(?: jusqu['’]au)?|valable jusqu['’]au|valido (?:hasta|ate|fino al)|(?:fecha|data) (?:de|di) (?:vencimiento|vencimento|scadenza)|wazne do|data waznosci",
  ],
  [
    'date of issue',
    "ausstellungsdatum|date (?:de delivrance|d['’]emission)|fecha de (?:emision|expedicion)|data (?:de emissao|di emissione|wystawienia|wydania)",
  ],
  ['date of welding', 'datum der schwei(?:ß|ss)ung|date de soudage|data spawania'],
  [
    'date of test',
    "datum der prufung|date d['’](?:essai|epreuve|examen|execution)|date de (?:qualification|l['’]essai)|fecha de (?:la )?(?:prueba|calificacion|ensayo|ejecucion)|data (?:del(?:la)? |do )?(?:prova|esame|teste)|data egzaminu",
  ],
  [
    'welder name',
    'name (?:des )?schwei(?:ß|ss)ers|nom (?:et prenom )?du soudeur|nombre (?:y apellido )?del soldador|nome (?:do soldador|(?:del )?saldatore)|imie i nazwisko(?: spawacza)?',
  ],
  [
    'welder stamp',
    '(?:identification|repere|poincon|symbole|matricule) du soudeur|(?:clave|estampa|cuno|identificacion) del soldador|(?:sinete|punzone) (?:do soldador|(?:del )?saldatore)|(?:znak|numer|nr) spawacza',
  ],
  [
    'certificate no',
    'beleg-?nr\\.?|(?:no\\.?|numero|nr\\.?|numer) (?:du |de |del |di |do )?(?:certificat|certificado|certificato|proces-verbal|PV|registro|swiadectwa|protokolu)|certifica(?:t|do|to) (?:no|nr|n)\\.?',
  ],
  ['WPS no', 'reference (?:du |de la )?D?MOS|D?MOS (?:utilise|de reference)|EPS (?:no\\.?|seguid[ao])|EPS'],
  ['PQR', '(?:PV[- ])?QMOS|RCP|RQPS|RQP'],
  ['revision', 'revision|indice(?: de revision)?|revisione|revisao|rewizja|anderung'],
  [
    'welding process',
    'procede\\(?s?\\)? de soudage|procesos? de soldadura|processo? (?:di saldatura|de soldagem)|(?:metoda|proces) spawania',
  ],
  [
    'position',
    'schwei(?:ß|ss)positione?n?|positions? de soudage|posicion(?:es)?(?: de soldadura)?|posizion[ei](?: di saldatura)?|posicao(?: de soldagem)?|pozycj[ae](?: spawania)?',
  ],
  [
    'deposited thickness',
    'schwei(?:ß|ss)gutdicke|epaisseur (?:du metal )?deposee?|espesor (?:del? (?:metal )?)?(?:depositado|deposito)|spessore depositato|espessura depositada|grubosc stopiwa',
  ],
  [
    'base metal thickness',
    'werkstuckdicke|(?:epaisseur|espesor|spessore|espessura|grubosc) (?:du |del? |di )?(?:metal (?:de )?base|materiale? base|materialu)',
  ],
  [
    'thickness range',
    "dickenbereich|gamme d['’]epaisseurs?|rango de espesor(?:es)?|campo di spessor[ei]|faixa de espessura|zakres grubosci",
  ],
  [
    'base metal',
    'grundwerkstoff|(?:metal|materiau) de base|metal base|materiale? base|material (?:podstawowy|rodzimy)',
  ],
  [
    'filler metal',
    "(?:schwei(?:ß|ss))?zusatz(?:werkstoff)?|(?:metal|materiau|produit) d['’]apport|(?:metal|material) de (?:aporte|adicao)|materiale d['’]apporto|(?:spoiwo|material dodatkowy)",
  ],
  [
    'outside diameter',
    'rohrau(?:ß|ss)endurchmesser|diametre exterieur(?: du tube)?|diametro (?:exterior(?: del tubo)?|externo|esterno(?: del tubo)?)|srednica zewnetrzna',
  ],
  ['pipe diameter', 'rohrdurchmesser|diametre du tube|diametro (?:del? |do )?(?:tubo|tuberia)|srednica rury'],
  [
    'interpass temperature',
    'zwischenlagentemperatur|temperature entre passes|temperatura (?:entre (?:pas(?:os|adas|es))|interpass|miedzysciegowa)',
  ],
  [
    'PWHT',
    'warmenachbehandlung|traitement thermique apres soudage|tratamiento termico(?: post-?(?: ?soldadura)?)?|trattamento termico(?: dopo saldatura)?|obrobka cieplna(?: po spawaniu)?',
  ],
  [
    'preheat',
    'vorwarm(?:ung|temperatur)|(?:temperature de )?prechauffage|(?:temperatura de )?precalentamiento|preriscaldo|preaquecimento|podgrzewanie|temperatura podgrzewania',
  ],
  ['diameter', 'diametro|diametre|srednica'],
  ['F-No', 'numero F|no\\.? F|F numero'],
  [
    'range qualified',
    'geltungsbereich|domaine de validite|rango calificado|campo di validita|faixa qualificada|zakres uprawnien',
  ],
  ['uphill', 'steigend|montante|ascend[ae]nte'],
  ['downhill', 'fallend|descend[ae]nte|discendente'],
  ['progression', 'progresion|progressione?|progressao'],
  ['coupon thickness', 'espesor del cupon|epaisseur du coupon'],
  ['tensile test', 'zugversuch|essai de traction|(?:ensayo|probeta) de traccion|prova di trazione|proba rozciagania'],
  ['width', 'breite|largeur|ancho|larghezza|largura|szerokosc'],
  ['area', 'area|querschnitt|sezione|przekroj'],
  ['load', 'hochstkraft|bruchlast|charge de rupture|carga|carico|sila'],
  ['tensile strength', 'zugfestigkeit|resistance (?:a la )?traction|resistencia|resistenza|wytrzymalosc'],
  ['result', 'wynik|esito'],
  ['min', 'minim[oae]|minimale?|mindestens'],
  ['max', 'maxim[oa]|maximale?|hochstens'],
  ['none', 'ohne|keine|sans|neant|aucun|sin|ninguno|nessuno|nenhum|brak'],
  ['and over', 'und (?:gro(?:ß|ss)er|daruber)|et plus|en adelante|y mayor(?:es)?|e oltre|e acima|i wiecej'],
]
/**
 * Each entry of LABELS becomes one capture group, in the same order, so the number of the group
 * that matched leads back to its English label. Groups inside an entry must therefore be
 * non-capturing: one plain bracket would shift every entry after it. At one place in the text the
 * first alternative that fits wins, which is why "diametro del tubo" becomes "pipe diameter" and
 * not "diameter" with the rest left over. The letter checks on both sides keep a short entry such
 * as "sin" from matching inside a longer word.
 */
const ANY_LABEL = new RegExp(`(?<!\\p{L})(?:${LABELS.map(([, written]) => `(${written})`).join('|')})(?!\\p{L})`, 'giu')

/** As many letters as before. */
const withoutAccents = (text: string): string =>
  text.replace(/[^\x20-\x7f]/g, letter => (letter === 'ł' ? 'l' : letter.normalize('NFD').charAt(0)))

/** Words that are names of people, too. */
const ANSWERS = ['uphill', 'downhill', 'none', 'width', 'area', 'load']

/** "Fabien Montante", but not "Vertical Ascendente" */
const isSurname = (before: string, written: string): boolean =>
  /(?<!\p{L})(?!Vertical|VERTICAL)\p{Lu}\p{L}+ $/u.test(before) && /^\p{Lu}\p{L}+$/u.test(written)

/** Whole labels; the words of others stay. */
export function labelsInEnglish(text: string): string {
  // End of the last match, as an offset into the original text. Take "Nom du soudeur: Fabien
  // Montante": the first match covers 0 to 14, the second 23 to 31, and the text between them is
  // copied as it stands.
  let at = 0
  // Matching runs on the copy without accents, while all copying is done from the original. That
  // works because both have the same length, so an index in one holds in the other. The text has
  // to come with composed letters, as formInEnglish provides by NFC: a separate accent mark would
  // stay in the copy and break up the label. The callback moves the offset on, so it relies on
  // matches coming from left to right.
  const parts = Array.from(withoutAccents(text).matchAll(ANY_LABEL), ({ 0: written, index, ...found }) => {
    const before = text.slice(at, index)
    at = index + written.length
    // The whole match was taken out as key 0, so the first value left is group 1 and belongs to
    // LABELS[0]. The slice drops the match's other properties, of which the input string would
    // also count as found. For "Nom du soudeur" the first filled value is at 5, the entry "welder
    // name".
    const english = LABELS[Object.values(found).slice(0, LABELS.length).findIndex(Boolean)]![0]
    // Only the text since the previous match is looked at, so a word that follows a translated
    // label directly is not taken for a surname. Labels of several words, such as "charge de
    // rupture", cannot be one either, since isSurname wants a single capitalised word.
    const isName = ANSWERS.includes(english) && isSurname(before, written)
    // A name is cut from the original because the matched copy has lost its accents: "José Néant"
    // would otherwise come back as "José Neant". A label takes the spelling of LABELS whatever its
    // case was, so "GRUNDWERKSTOFF" gives "base metal".
    return before + (isName ? text.slice(index, at) : english)
  })
  // Adds what follows the last match. With no match the offset is still 0 and the text comes back
  // unchanged, accents included.
  return parts.join('') + text.slice(at)
}

/** Numbers and codes stay: AR-DMOS-017 is called so. */
export const formInEnglish = (line: string): string =>
  line
    .normalize('NFC')
    .split(/((?<!\S)(?=[^\s\d]*\d)\S+)/)
    .map((part, at) => (at % 2 === 1 ? part : inEnglish(labelsInEnglish(part))))
    .join('')
    // "1 a 4"
    .replace(/(?<=\d) [aàá] (?=\d)/g, ' to ')
