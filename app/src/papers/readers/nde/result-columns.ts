// Tells which columns of a result table hold the weld, its drawing and its result.
import { withoutAccents } from '../../../base/kernel/common/text.ts'

/** Places among the headers; -1 for a column that the table lacks. */
export interface ResultColumns {
  /** Columns to be ticked. */
  accepts: number[]
  rejects: number[]
  retakes: number[]
  /** Columns that hold a result in words, and those that may hold it or say what was seen. */
  results: number[]
  evaluations: number[]
  /** Some tick with a slash, which others put into each empty cell. */
  isSlashTick?: boolean
  /** Results of the examination that follows a repair. */
  afterRepair: number[]
  /** The number of the repair that was examined: R1, or 1. */
  repair: number
  /** Why it was examined: "Fresh", "Repair". */
  stage?: number
  /** Which examination of the weld it was: "R1". */
  shot?: number
  weld?: number
  /** Each has the results of another examination: "VT   PT   RT". */
  areOfMethods: boolean
  /** Columns in which a result may hide when the others hold none. */
  remarks: number[]
  /** What was fine before the weld was judged: the film, its density, the surface. */
  conditions: number[]
  /** The film, side or length that a row is about. */
  view: number
  /** Each film has a result of its own, so one without is still to be judged. */
  isForEachView?: boolean
}

// Each list goes from the surest name to the vaguest: an item number is the weld's only when nothing else is.
const WELD = [
  /\b(?:weld|joint|seam)s?\s*(?:no|nos|numbers?|#|id|ident\w*)\b|\b(?:weld|joint)\s*#/i,
  /^(?:weld|wld|joint|jn?t|wn|w\/n|seam)s?\b|^(?:butt|fw) ?(?:no|#)|^id$/i,
  /\b(?:weld|joint|seam)s?$/i,
  /^(?:component|part|test piece)\s*(?:id|no|number|ident\w*)\b|^ident\w*(?:\s*(?:no|number)\b)?/i,
  /^item\b/i,
]
const NOT_WELD =
  /\b(?:qty|quantity|total|count|(?:no|number)\b\.? of)\b|welds? (?:shot|made|x-?rayed|completed|today)|type|size|length|thk|thick|process|date|prep|welder|config|condition|metal|heat|result|accept|reject|wps|marked|legible/i
/** A column of defects may name their standard: "Imperfections to ISO 6520-1". */
const DRAWING = [
  /drawing|dwg|\bdrg\b|^sketch\b|\biso\b(?!(?: ?\/ ?TR)? ?\d{4,5}\b)|isometric/i,
  // Of steelwork. "Line" numbers the rows of its reports.
  /^(?:piece|pc|assembly|ship(?:ping)?|member)\b\.? ?(?:mark|mk)\b/i,
  /line\s*(?:no|number|\/)|^line$/i,
  /^(?:piece|assembly|member)$/i,
]
const RESULT =
  /\bres\.?$|^complian|result|outcome|film reading$|disposition|\bdisp\.?$|^disp\b|verdict|decision|judge?ment|acc(?:ept\w*)?\.?\s*(?:\(\w\)\s*)?(?:(?:\/|or|&)?\s*rej|(?:\/|or)\s*rep)|\b[ap]\s*\/\s*[rf]\b|pass\s*\/\s*fail|\bok\s*\/\s*(?:n|rep)|\bsat\s*\/\s*unsat|\bs\s*\/\s*u\b|accept\w*\s*\(?\s*y|accept\w* ?\/ ?(?:not|non|un)/i
const EVALUATION = /final|overall|eval|status|interp|assessment|conclusion|^acceptance$|^(?:first|initial|1st) \w+$/i
/** Nor is the result of another test: of the line, of the paint, or of the weld before its repair. */
const NO_RESULT =
  /\bresults? (?:details?|descriptions?|comments?|remarks?)|prev|earlier|\bwps\b|procedure|material|drawing|hydro|leak|pressure|pneumatic|paint|coating|date|\bby\b|report|criteria|standard|code|level|location|type$|\(mm\)$|\bno\b\.?$/i
const FIRST_RESULT = /^(?:initial|original|first|1st) (?:result|status)$/i
export const AFTER_REPAIR =
  /\btested again$|^new result|\brepair(?:ed)? ?(?:\/|&|and) ?re-?(?:test|exam|insp)|^re-?test\w* (?:sat|acc|ok|pass)|^re-?(?:insp|exam|check)\w*\.?(?: result)?$|\bafter rep(?:air)?\b|\brepair(?: no\.?)? ?\d?(?: [RUMPV]T)? result|\bresult of repair/i

const ACCEPT =
  /(?:^|\s)(?:acc|accep|accept|accepted|acceptable|acceptance|approved|qualified|acc?ptd?|sat|satisfactory|pass|passed|ok|good|bon(?:ne)?|match(?:es)?|fulfil+ed|met|conform\w*|compl(?:y|ies|iant))\.?(?: (?:y|yes|oui|si|sim|ja|tak|ano))?$|^(?:accept|conform|compl)\w* (?:to|per|with)\b|^(?:meets|satisfies|fulfils) .{0,20}(?:criteria|requirements?|limits?|standard|code)$|^(?:with)?in (?:the )?(?:limits?|tolerance|spec\w*)$/i
const REJECT =
  /(?:^|\s)(?:rej|reject|rejected|rejectable|rejection|re?jc?t|(?:dis|not )approved|ng|unsat|unsatisfactory|fail|failed|rep|rpr|repair|cut(?:[ -]?out)?|unacceptable|bad)\.?$|\bneeds? (?:work|rework|repair)$|\brepair req\W?d$|\b(?:not|non|un)[ -]?(?:acc|conf|compl|sat|ok|meet)\w*(?: \w+)?\.?$|(?:accept|approv|qualif|conform|compl|satisf|fulfil)\w* (?:n|no|non|nao|nein|nee|nej|nie|ne)$/i
const RETAKE = /^(?:.* )?r\/?s$|\b(?:re-?sho+t|re-?take|re-?scan|re-?x-?ray|re-?expose|re-?radiograph|re-?test)\b/i

/** What a tick in the column says. In two languages, "Conforme / Acceptable", both parts say one thing. */
function ticks(header: string): 'accept' | 'reject' | undefined {
  const parts = header
    .replace(/^c(?:\/|\. ?)o\.?$/i, 'cut out')
    .replace(/\bu\/(?=cut)/i, 'under')
    .replace(/[?:*]|\(?\b(?:y(?:es)?|s[ií]m?|oui|ja|da|tak|ano) ?\/ ?n\p{L}{0,3}\b\)?/giu, '')
    .trim()
    .split(/\s?(?:\/|\bor\b)\s?/i)
  const meanings = new Set(
    parts.flatMap(part => {
      // "Accept   Not accept" may have run together, but "Ikke godkjent" over "Not accepted" says one thing twice.
      const rest = part.replace(REJECT, '').trim()
      return [
        ...(REJECT.test(part) ? ['reject' as const] : []),
        ...(ACCEPT.test(rest) && !REJECT.test(rest) ? ['accept' as const] : []),
      ]
    }),
  )
  return meanings.size === 1 ? [...meanings][0] : undefined
}

/** Two narrow columns beside each other. */
const LETTERS = [
  ['a', 'r'],
  ['acc', 'rej'],
  ['s', 'u'],
  ['p', 'f'],
  ['ok', 'ng'],
  ['c', 'nc'],
  ['ok', 'nok'],
  ['ok', 'iok'],
  ['pos', 'neg'],
  ['ap', 'rp'],
  ['a', 'na'],
  ['e', 'ne'],
  ['v', 'n'],
  ['v', 'nv'],
  ['z', 'nz'],
  ['m', 'nm'],
  ['g', 'eg'],
  ['g', 'ig'],
  ['k', 'r'],
]

const REPAIR = [/^(?:rep(?:air)?s?|rpr)\b\.?(?: ?(?:no|number|cycle|stage|status|count)\b\.?| ?#)?$/i]
const REMARKS =
  /\bresults? (?:details?|desc)|remark|comment|note|\bobs(?:erv|\.)|indication|defect|flaw|discontinuit|finding|imperfection/i
const CONDITION =
  /^n\.?\/?a\.?$|quali|kwali|calidad|\biqi\b|density|sensitivity|penetrameter|surface|superfic|oberfl|criteria|standard|prepar|vorbereit|fit-?up/i
const VIEW = [
  /\b(?:film|view|exposure|shot|section|seg(?:ment)?|area|station|zone|interval|marker|scan)s?\b/i,
  /\b(?:location|position|side|from|part|ident\w*)\b/i,
]
const NOT_VIEW =
  /size|density|type|brand|class|sensitivity|length|welding|process|\bno\.? of\b|qty|result|defect|indication/i

/** "Weld-film" over "S10-AB" */
const OF_FILMS = /[-–/&+ ](?:films?|views?|shots?|exposures?)(?: no\b\.?| ?#)?$/i

function viewColumn(headers: readonly string[], mayBe: (index: number) => boolean): number | undefined {
  const view = columnFor(headers, VIEW, (header, index) => mayBe(index) && !NOT_VIEW.test(header))
  return view === -1 ? undefined : view
}

const METHOD = /^(VT|PT|MT|RT|UT|PAUT|PMI|HT|PWHT)(?: (?:results?|status|acc.*))?$/i

/** "Weld No. / Type" and "Iso / Joint No." name the weld too. */
export const weldColumn = (headers: readonly string[]): number =>
  isForm(headers) || isSummary(headers) ? -1 : columnOfWelds(headers)

/** "Summary   Joints   Films   Rejected" */
const isSummary = ([first = '']: readonly string[]): boolean => /^(?:summary|totals?)\b/i.test(first)

/** "Item:   Fillet welds   Sheet:   1 of 1" */
const isForm = (headers: readonly string[]): boolean => headers.filter(header => /:$/.test(header.trim())).length > 1

const columnOfWelds = (headers: readonly string[]): number =>
  WELD.map(name =>
    headers.findIndex(
      header =>
        // "Heat / ID", and "Item: fillet welds" of a form
        !/: \S/.test(header) &&
        // "Weld ID" over "Sht.   Weld"
        !/^weld\b[^/]* (?:sheet|sht|iso|dwg|drawing|line|spool)\.?$/i.test(header) &&
        !/^heat\b(?!.*\b(?:weld|joint))/i.test(header) &&
        header.split(/(?<!^w)\s?\/\s?/i).some(part => name.test(part.trim()) && !NOT_WELD.test(part)),
    ),
  ).find(column => column !== -1) ?? -1

export function drawingColumn(headers: readonly string[], weld: number): number {
  // "Line No   Iso Sht"
  const named = columnFor(headers, DRAWING, (header, index) => index !== weld && !SHEET.test(header))
  return named === -1 ? columnFor(headers, DRAWING, (_, index) => index !== weld) : named
}

const SHEET = /(?:^|[\s/])(?:sheet|sht|sh|folio)\b\.?(?: ?(?:no\b\.?|#))?(?: (?:iso|dwg|drawing)\w*\.?)?$/i

/** Of the drawing: "Sheet", "Foglio / Sheet". In Czech and Slovak it is a "List", which elsewhere in a text is English. */
export const sheetColumn = (headers: readonly string[]): number =>
  columnFor(headers, [SHEET, /^list$/i], header => !/size|thick|metal|data/i.test(header))

/** Of the parts that the shop makes of a drawing. */
export const spoolColumn = (headers: readonly string[], drawing: number): number =>
  columnFor(headers, [/^(?:pipe )?spool\b/i], (header, index) => index !== drawing && !/weld|joint/i.test(header))

export function resultColumns(written: readonly string[], weld: number): ResultColumns {
  // "Résultat"
  const headers = written.map(withoutAccents)
  const where = (fits: (header: string, index: number) => boolean) =>
    headers.flatMap((header, index) => (index !== weld && fits(header.trim(), index) ? [index] : []))
  const pairs = where((header, index) => isPair(header, headers[index + 1]))
  const hasFirst = headers.some(header => FIRST_RESULT.test(header.trim()))
  const afterRepair = where(
    header => AFTER_REPAIR.test(header) || (hasFirst && /^final (?:result|status)$/i.test(header)),
  )
  const rejects = [
    ...pairs.map(index => index + 1),
    ...where((header, index) => ticks(header) === 'reject' && !afterRepair.includes(index)),
  ]
  const retakes = where((header, index) => RETAKE.test(header) && !afterRepair.includes(index))
  const accepts = [
    ...pairs,
    // Without a column for rejects, "Pass" counts the runs of the weld.
    ...where(
      (header, index) =>
        ticks(header) === 'accept' &&
        !afterRepair.includes(index) &&
        !/welds|fit-?up|before weld/i.test(header) &&
        (rejects.length > 0 || !/^pass$/i.test(header)),
    ),
  ]
  const marked = new Set([...accepts, ...rejects, ...retakes, ...afterRepair])
  const ticked = [...accepts, ...rejects].map(index => headers[index]!)
  const named = where((header, index) => !marked.has(index) && RESULT.test(header) && !NO_RESULT.test(header))
  const final = named.filter(index => /^(?:final|overall)\b/i.test(headers[index]!.trim()))
  // Beside "Final result", "Film result A" tells what each film shows.
  const results = final.length > 0 ? final : named
  const evaluations = where(
    (header, index) =>
      !marked.has(index) &&
      !results.includes(index) &&
      (named.includes(index) || (EVALUATION.test(withoutGroup(header, ticked)) && !NO_RESULT.test(header))),
  )
  // Beside what each film shows, the status of the joint is its result.
  const status = evaluations.find(index => /\b(?:status|final)\b/i.test(headers[index]!))
  if (!results.length && status !== undefined && evaluations.length > 1) {
    results.push(status)
    evaluations.splice(evaluations.indexOf(status), 1)
  }
  // "VT" alone holds what came of it.
  const ofMethod = where(header => METHOD.test(header))
  if (!marked.size && !results.length && !evaluations.length && ofMethod.length === 1) results.push(...ofMethod)
  const stated = new Set([...marked, ...results, ...evaluations])
  return {
    accepts: [...new Set(accepts)],
    rejects: [...new Set(rejects)],
    retakes,
    results,
    evaluations,
    afterRepair,
    repair: columnFor(headers, REPAIR),
    shot: columnFor(headers, [/^(?:type of )?shot\b|^type\b|\bstage$/i]),
    areOfMethods: areOfMethods(results.length > 0 ? results.map(index => headers[index]!) : headers),
    remarks: where((header, index) => !stated.has(index) && REMARKS.test(header)),
    conditions: where((header, index) => !stated.has(index) && CONDITION.test(header)),
    view:
      viewColumn(headers, index => index !== weld && !stated.has(index)) ??
      (OF_FILMS.test(headers[weld] ?? '') ? weld : -1),
  }
}

/** "Cap height" of "Final visual" over "Cap height   Undercut   Acc   Rej": what the ticks share with it tells of neither. */
function withoutGroup(header: string, ticked: readonly string[]): string {
  const words = header.split(' ')
  const shared = ticked.map(other => other.split(' ').findIndex((word, at) => word !== words[at]))
  return words.slice(Math.max(0, ...shared)).join(' ')
}

const areOfMethods = (headers: readonly string[]): boolean =>
  new Set(headers.map(header => METHOD.exec(header.trim())?.[1]).filter(Boolean)).size > 1

function isPair(header: string, next = ''): boolean {
  // "No relevant indications   Relevant indications"
  if (
    /^no (?=.*\b(?:indication|defect|discontinuit))/i.test(header) &&
    header.slice(3).toLowerCase() === next.toLowerCase()
  )
    return true
  const [yes = '', no = ''] = [header, next].map(text => text.toLowerCase().replace(/\.$/, '').split(' ').at(-1))
  return LETTERS.some(([a, r]) => yes === a && no === r)
}

export const hasResults = (columns: ResultColumns): boolean => statedColumns(columns).length > 0

/** Those that state a result. */
export const statedColumns = ({
  accepts,
  rejects,
  retakes,
  results,
  evaluations,
  afterRepair,
}: ResultColumns): number[] => [accepts, rejects, retakes, results, evaluations, afterRepair].flat()

/** Parts a row into its blocks: narrow tables are printed two or three times across the page, with the same headers. */
export function blocksOf(headers: readonly string[]): <Cell>(row: readonly Cell[]) => Cell[][] {
  const labels = headers.map(header => header.toLowerCase())
  const widths = labels.keys().filter(at => at > 1 && labels.length % at === 0)
  const width = widths.find(width => labels.every((label, at) => label === labels[at % width])) ?? labels.length
  return row => Array.from({ length: labels.length / width }, (_, at) => row.slice(at * width, (at + 1) * width))
}

/** The place of the first header that fits the first pattern that any header fits; -1 without one. */
export function columnFor(
  headers: readonly string[],
  patterns: readonly RegExp[],
  mayBe: (header: string, index: number) => boolean = () => true,
): number {
  for (const pattern of patterns) {
    const found = headers.findIndex((header, index) => pattern.test(header.trim()) && mayBe(header, index))
    if (found !== -1) return found
  }
  return -1
}
