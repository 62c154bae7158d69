// Proposes which column of a spreadsheet feeds which field of an import.
import { remember } from '../../../base/kernel/common/remember.ts'
import { DRAWING, inEnglish, loose, norm, parted } from './headings.ts'
import { plainHeading, withoutShortWords } from './plain-heading.ts'

export interface ImportField {
  key: string
  label: string
  /** Headings that may stand for the field, the most likely first. */
  synonyms: readonly string[]
}

/** Dates of hire or birth and social security numbers are never imported. */
const isPrivate = (header: string): boolean =>
  /hire|birth|social|(?<![a-z])ss[n#]/i.test(header) || /SS[N#]/.test(header)

/** European lists number their rows so: "Lp." is no penetrant test in Poland. */
const isItem = (header: string, headers: readonly string[]): boolean =>
  (/^pos\.?$/i.test(header) && headers.some(other => /\bposition/i.test(other))) ||
  (/^l\.?p\.?$/i.test(header) && header === headers[0])

const STEELWORK = /\b(?:(?:piece|ship(?:ping)?|assembly|member) ?mark|plate|member|beam)\b/i

/** The leg of a fillet weld is no size of pipe; nor is any weld size in a log of steelwork. */
const isLeg = (header: string, headers: readonly string[]): boolean =>
  /\b(?:fillet|leg|throat)\b.*\bsize\b/i.test(header) ||
  (/^(?:weld )?size\b/i.test(header) && headers.some(other => STEELWORK.test(withoutShortWords(other))))

function heading(text: string) {
  const english = withoutShortWords(inEnglish(parted(text)))
  const plain = plainHeading(english)
  return { text, english, norm: norm(text), loose: loose(english), plain: loose(plain), words: `${english} | ${plain}` }
}
type Heading = ReturnType<typeof heading>

/** "Spec" is not in "Inspector", but "last weld" is in "Last welded". */
const asWords = remember((text: string) => {
  const words = text.toLowerCase().match(/[a-z0-9]+/g) ?? []
  const ending = words.join() === 'weld' ? 's?' : '(?:s|ed)?'
  return new RegExp(`(?<![a-z0-9])${words.join('[^a-z0-9|]*')}${ending}(?![a-z0-9])`, 'i')
})

/** A heading that only contains a field's name must not speak of another examination. */
const EXAMINATIONS = [
  /visual|\bvt\b/i,
  /radiogra|\brt\b|x-?ray/i,
  /ultraso|\butt?\b/i,
  /penetrant|\b[ld]?pt\b|\b[ld]pi\b/i,
  /magnetic|\bmt\b|\bmpi\b/i,
  /phased|\bpaut\b/i,
  /\bpmi\b/i,
  /hardness/i,
  /\bpwht\b|heat treat/i,
  /\bnd[et]\b/i,
  /fit[ -]?up/i,
]
/** Of one examination the date, the report, the inspector and the result are different columns. */
const DETAILS = [/\bdate\b/i, /\breport|\brpt\b|\bchart\b|\bclearance\b/i, /\bby\b/i]

/** Neither are the tests, parts and days of other work those of a weld: "Hydro result", "Flange class", "Due date". */
const OTHER_WORK = [
  /hydro|\bleak|pressure|pneumatic|\bncr\b/i,
  /paint|coating|\bdft\b|insulation|ferrite/i,
  /valve|flange|\bbolt|gasket|\bfilm\b/i,
  /electrode|filler|consumable/i,
  /\b(?:due|expir\w*|planned|scheduled?|forecast|target)\b/i,
  // What a welder was tested with is less than he is qualified for.
  /\btest(?:ed)? (?:position|thickness|thk|dia|pipe)|\b(?:position|thickness|thk|dia\w*) (?:test(?:ed)?|welded)\b/i,
  /\bcert(?:ificate)?s?\b/i,
  // "Material Heat No."
  /\bheat(?! ?treat)/i,
  // Who repaired it is not who made it.
  /\brepair (?:weld|stamp)/i,
  /\b(?:releas\w*|request\w*|rfi|updated?|received|issued?|submitted|modified|entered)\b/i,
]

/** Words that name a column only together with what they are of: a "Punch date" tells of no weld. */
const OPEN_WORD = /^(?:weld|joint|date|result|report|type|size|class|spec|name|revision|hold|plan)$/
const PLAIN_WORD =
  /^(?:[a-z]|of|the|an?d?|or|in|on|id|no|numbers?|actual|final|first|last|full|employee|weld(?:ing|ed)?|joint|field|shop|root|cap|comp(?:let\w*)?|finish\w*|fab\w*|piping|pipe|line|nom\w*|run|header|sch\w*|inch(?:es)?|d+|m+|y+)$/

function tellsOfOther({ words }: Heading, synonym: Heading, synonyms: readonly Heading[]): boolean {
  if (!OPEN_WORD.test(synonym.loose)) return false
  const own = new Set(synonyms.flatMap(({ english }) => wordsOf(english)))
  return wordsOf(words).some(word => !own.has(word) && !PLAIN_WORD.test(word))
}

const wordsOf = (text: string): string[] => text.toLowerCase().match(/[a-z]+/g) ?? []

/** The smallest thickness that is qualified is no largest. */
const LIMITS = [/\bmin\b/i, /\bmax\b/i]

function isOfAnother({ english }: Heading, synonyms: readonly Heading[]): boolean {
  const isStranger = (name: RegExp) => name.test(english) && !synonyms.some(synonym => name.test(synonym.text))
  return (
    LIMITS.some(isStranger) ||
    OTHER_WORK.some(isStranger) ||
    EXAMINATIONS.some(isStranger) ||
    (EXAMINATIONS.some(name => name.test(english)) && DETAILS.some(isStranger))
  )
}

const isExamination = ({ text }: Heading): boolean => EXAMINATIONS.some(name => name.test(text))

/** Equal headings are shared out first, those that only contain a synonym last: "Cap Welder" is no weld. */
const PASSES: ((header: Heading, synonym: Heading, synonyms: readonly Heading[]) => boolean)[] = [
  (header, synonym) => header.norm === synonym.norm,
  // "X-Ray #" is the number of a report, no result.
  (header, synonym) => header.loose === synonym.loose && !(/#$/.test(header.text) && isExamination(synonym)),
  (header, synonym) => header.plain === synonym.loose,
  (header, synonym, synonyms) =>
    (synonym.loose.length >= 4 || /^[pf]no$/.test(synonym.loose)) &&
    asWords(synonym.english).test(header.words) &&
    !isOfAnother(header, synonyms) &&
    !tellsOfOther(header, synonym, synonyms),
]

/** A line has several isometrics, each with welds of the same numbers. */
const LINE = /^line(?: ?(?:no|number|#)\b.*)?$/i
const isLine = (text: string) => LINE.test(text) && !DRAWING.test(text)

/** The line's own number, which also names its class. */
export const lineColumn = (headers: readonly string[]): string | undefined => headers.find(isLine)

/** "Root", "Hot pass", "Fill/Cap", "Fill & cap welder"; on large pipe two weld at once: "Root 1", "Cap (R)". */
const PASS_NAME =
  /^(?:root|hot|fill(?:er)?|cap|cover|final)(?: ?(?:[/&+,]|and) ?(?:hot|fill(?:er)?|cap|cover|final))*(?: ?pass(?:es)?)?(?: ?(?:welder|stamp))?(?:[ -]?\(?(?:\d|[LR]|left|right)\)?)*$/i

/** "Soldador Welder" is "welder Welder". */
const saysItTwice = (header: string): boolean =>
  /(?<!\p{L})(\p{L}{3,})(?!\p{L}).*(?<!\p{L})\1(?!\p{L})/iu.test(inEnglish(header))

/** One of three words may be the English one, unless it says little by itself: "Muayene Test Date". */
function secondHalves(header: string): string[] {
  const [, translation] = header.split(' / ')
  if (translation) return [translation]
  const words = header.replace(/ ?\([^)]*\)$/, '').split(' ')
  const half = words.slice(Math.floor(words.length / 2)).join(' ')
  const last = words.length === 3 && !OPEN_WORD.test(loose(words[2])) ? [words[2]!] : []
  return words.length > 1 ? [half, ...last] : []
}

const WALL = /^(?:wall)?(?:thk|thickness)$|^w(?:all|t)$/

interface Wanted {
  key: string
  synonyms: Heading[]
}

function isInTwoLanguages(headers: readonly string[]): boolean {
  const translated = headers.filter(header => header.includes(' / '))
  return headers.filter(saysItTwice).length > (translated.length > 2 ? 0 : 1)
}

/** "Sold. Weld" and "Et Kal. / Thk." are not all in the dictionary. What is matched is `free` no more. */
function matchTranslations(wanted: readonly Wanted[], free: Heading[], guessed: Record<string, string>): void {
  for (const header of [...free]) {
    const names = secondHalves(header.text).map(heading)
    const field = wanted.find(
      ({ key, synonyms }) =>
        guessed[key] === undefined && synonyms.some(synonym => names.some(name => name.plain === synonym.loose)),
    )
    if (field) guessed[field.key] = free.splice(free.indexOf(header), 1)[0]!.text
  }
}

/** From a field's key to its heading; fields without one are absent. */
export function guessColumns(fields: readonly ImportField[], headers: readonly string[]): Record<string, string> {
  const wanted = fields.map(({ key, synonyms }): Wanted => ({ key, synonyms: synonyms.map(heading) }))
  const free = headers
    // "RT %" is how much is to be examined, no result.
    .filter(
      header => !isPrivate(header) && !isLeg(header, headers) && !isItem(header, headers) && !header.includes('%'),
    )
    .map(heading)
  const guessed: Record<string, string> = {}
  const isOther = otherMeanings(headers, free)
  for (const fits of PASSES) {
    for (const { key, synonyms } of wanted) {
      if (guessed[key] !== undefined) continue
      const column = synonyms
        .map(synonym => free.findIndex(header => fits(header, synonym, synonyms) && !isOther(header, synonyms)))
        .find(at => at >= 0)
      if (column !== undefined) guessed[key] = free.splice(column, 1)[0]!.text
    }
  }
  if (isInTwoLanguages(headers)) matchTranslations(wanted, free, guessed)
  matchStandIns(wanted, free, guessed, headers.some(isDrawing))
  return guessed
}

const isDrawing = (text: string): boolean => DRAWING.test(text)

/** What a heading has the name of, the columns beside it may tell to be something else. */
function otherMeanings(headers: readonly string[], free: readonly Heading[]) {
  const hasDrawing = headers.some(isDrawing)
  // "WPS | Rev" in a weld log
  const isOfWps = ({ text }: Heading) =>
    /^rev/i.test(text) && /\bWPS\b|procedure/i.test(headers[headers.indexOf(text) - 1] ?? '')
  // Line pipe and heavy walls have no schedule.
  const hasWall = free.some(({ plain }) => WALL.test(plain))
  return (header: Heading, synonyms: readonly Heading[]): boolean =>
    (hasWall && /^sch(?:ed\w*)?$/.test(header.plain)) ||
    (hasDrawing && isLine(header.text) && synonyms.some(({ text }) => isDrawing(text))) ||
    (isOfWps(header) && synonyms.some(({ norm }) => norm === 'isorev'))
}

/** Columns that stand in for those that a log does not have. */
function matchStandIns(
  wanted: readonly Wanted[],
  free: readonly Heading[],
  guessed: Record<string, string>,
  hasDrawing: boolean,
): void {
  // Where a log has no isometrics, the welds of each line are numbered from 1.
  const drawing = wanted.find(({ synonyms }) => synonyms.some(({ text }) => isDrawing(text)))
  const line = free.find(({ text, plain }) => isLine(text) || /^line(?:no)?$/.test(plain))
  if (drawing && line && !hasDrawing) guessed[drawing.key] ??= line.text
  // Where no column is called the welder's, his stamp stands under the names of the passes.
  const welders = wanted.find(({ synonyms }) => synonyms.some(({ norm }) => norm === 'rootwelder'))
  const root = free.find(header => PASS_NAME.test(header.english))
  if (welders && root) guessed[welders.key] ??= root.text
  // A list that doesn't say what positions a test qualifies for has at least that of the test.
  const tested = free.find(({ plain }) => /^(?:test(?:ed)?positions?|positions?tested)$/.test(plain))
  if (tested && wanted.some(({ key }) => key === 'wpqNo')) guessed.positions ??= tested.text
  // "Heat ahead" and "Heat behind": the second is that of the other part.
  const [heat, ...others] = free.filter(
    ({ words }) => /\bheat\b(?! ?(?:treat|input))/i.test(words) && !/filler|electrode|\b(?:rod|wire)\b/i.test(words),
  )
  const hasOther = wanted.some(({ key }) => key === 'heat2') && guessed.heat1 && !guessed.heat2
  if (hasOther && heat && others.length === 0) guessed.heat2 = heat.text
}

/**
 * Tubes are inspected from inside, too: "VT inside", "Endoscopy". `withResult`: a column that only says so tells of
 * these inspections. "VT" beside "Visual" may be anything, such as the report.
 */
export const visualColumns = (headers: readonly string[], withResult: boolean): string[] =>
  headers.filter(text => {
    const { plain } = heading(text)
    return (plain === 'visual' && loose(text) !== plain) || (withResult && plain === 'result')
  })

const PASS = /root|hot|fill|cap|cover|2nd|second|final|side|\b(?:[1-4]|[RF]\/[HFC])$/i

/** Besides the column of the welder, those that name the welders of further passes. */
export const extraWelderColumns = (headers: readonly string[], mapped?: string): string[] =>
  headers.filter(text => {
    const [header, first] = [text, mapped ?? ''].map(inEnglish) as [string, string]
    return (
      mapped &&
      text !== mapped &&
      (/welder|stamp|stencil/i.test(header) || (PASS_NAME.test(header) && PASS_NAME.test(first))) &&
      (PASS.test(header) || PASS.test(first) || isNextOf(header, first)) &&
      !/name|date|qual|cert|repair/i.test(header) &&
      // That of the electrode, where another column names who welded the fill.
      !(/^filler$/i.test(header) && headers.some(other => other !== text && /fill/i.test(other)))
    )
  })

/** "Welder 1" and "Welder 2" */
const isNextOf = (header: string, mapped: string): boolean =>
  /\d$/.test(header) && header.replace(/\d$/, '') === mapped.replace(/\d$/, '')

/** The welders that several cells name, each once: "A12/B7/C3". The register tells what a blank between them means. */
export function joinStamps(values: readonly unknown[]): string {
  const stamps = values
    .flatMap(value =>
      String(value ?? '')
        .replace(/\bn\/a\b/gi, '')
        .split(/[/,;&+\n]|\band\b/i),
    )
    .map(stamp => stamp.replace(/\s+/g, ' ').trim().toUpperCase())
    .filter(stamp => !/^(?:|NA|-|NONE)$/.test(stamp))
  return [...new Set(stamps)].join('/')
}
