// How many welds a specification wants examined, by which method, of which joints and line classes.
import type { NdeExtent } from '../records.ts'
import type { Passage } from '../requirements.ts'
import { openingOf } from '../text/blocks.ts'
import { jointsIn, lineClassesIn, methodsIn, serviceIn } from './nde-words.ts'
import { isWithoutWelds, type Percentage, percentages } from './percentages.ts'
import { extentsOfRow, type Scope } from './table-extents.ts'

export function extentsOf(passage: Passage): NdeExtent[] {
  const { row, title } = passage.paragraph
  if (OTHER_LANGUAGE.test(passage.words) || isOfQualification(`${passage.req.section} ${title}`)) return []
  return row
    ? extentsOfRow(row.columns, passage.paragraph.above).flatMap(({ percentage, scope }) =>
        extents(passage, percentage, scope),
      )
    : extentsOfSentence(passage)
}

/** How welders' test pieces are examined says nothing of the welds of the piping. */
const isOfQualification = (headings: string): boolean =>
  /qualification/i.test(headings) && !/examin|inspect|radiograph|\bND[ET]\b/i.test(headings)

/** Beside it stands the English text. */
const OTHER_LANGUAGE = /\b(?:de (?:las?|los|la)|del|des soudures|della|delle|der|und)\b/

/** What the words of a percentage do not say, the sentence says before the first one, or the lead of its list. */
function extentsOfSentence(passage: Passage): NdeExtent[] {
  const { req, words, paragraph } = passage
  const lead = openingOf(paragraph)
  const welds = words.slice(0, Math.max(0, words.search(/(?<!\d)\d{1,3}\s?(?:%|per)/i)))
  const opening = `${lead} ${welds}`
  const ofAll = {
    method: methodsIn(words) || methodsIn(lead) || methodOfTitle(words, paragraph.title),
    lineClasses: lineClassesIn(opening).length ? lineClassesIn(opening) : lineClassesIn(paragraph.title),
    joints: jointsIn(opening),
    service: serviceIn(opening),
    random: /random/i.test(req.text),
  }
  return percentages(words).flatMap((percentage, at, all) => {
    if (isVisual(percentage.words) || (at === 0 && OF_VISUAL.test(welds))) return []
    const method = methodBeside(percentage.words) || methodsIn(percentage.words) || ofAll.method
    // "100% of butt welds, and 100% of socket welds by MT or PT": the method is that of the sockets alone.
    const isOfOthers =
      !methodsIn(percentage.words) &&
      !/RT|UT/.test(method) &&
      jointsIn(percentage.words) === 'butt' &&
      all.some(other => other !== percentage && methodsIn(other.words) === method)
    // "Technicians pass a practical examination with 80%"
    const isUnnamed = method === 'NDE' && !/\b(?:weld|joint|seam)/i.test(`${opening} ${percentage.words}`)
    if (!method || isOfOthers || isUnnamed) return []
    const lineClasses = lineClassesIn(percentage.words)
    // "Closing welds shall be tested 100% by RT and 100% by PT"
    const scoped = isWithoutWelds(percentage.words)
      ? { ...percentage, words: `${welds}${percentage.words}` }
      : percentage
    return extents(passage, scoped, {
      ...ofAll,
      method,
      lineClasses: lineClasses.length ? lineClasses : ofAll.lineClasses,
      joints: jointsIn(percentage.words) || ofAll.joints || jointsBehind(all, at),
      service: serviceIn(percentage.words) || ofAll.service,
    })
  })
}

/** "Branches that cannot be radiographed: 100% MT" */
const methodBeside = (words: string): string => methodsIn(/%(.*)/.exec(words)?.[1] ?? '')

/** "100% volumetric and 100% surface examination of butt welds" */
const jointsBehind = (all: readonly Percentage[], at: number): string =>
  isWithoutWelds(all[at]!.words.replace(/^[^%]*?(?=\d+\s?%)/, '')) &&
  all.slice(at + 1).some(({ words }) => jointsIn(words) === 'butt')
    ? 'butt'
    : ''

/** "100% VT and 10% RT" sets one extent. */
const isVisual = (words: string): boolean => /\bVT\b|visual/i.test(words) && !methodsIn(words)

/** "All welds shall be visually examined (100%) before any other NDE." */
const OF_VISUAL = /\bvisual[^,;(]{0,40}\($/i

/** "6.3 Radiography" above "10% of butt welds shall be examined." */
const methodOfTitle = (words: string, title: string): string =>
  /\bexamin|\btest|\binspect/i.test(words) && !/\bvisual/i.test(words) ? methodsIn(title) : ''

/** One for each line class named. */
function extents({ req }: Passage, { pct, words }: Percentage, { lineClasses, ...scope }: Scope): NdeExtent[] {
  const { clause, page, text } = req
  return (lineClasses.length ? lineClasses : ['']).map(lineClass => ({
    pct,
    ...scope,
    lineClass,
    clause,
    page,
    text,
    words,
  }))
}
