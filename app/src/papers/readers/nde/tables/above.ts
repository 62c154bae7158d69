// What stands above a table: the drawing of its welds, and whether it lists those that were accepted.
import type { LayoutLine, PageLayout } from '../../document.ts'
import { cellsOf, type LayoutTable } from '../../layout-tables.ts'
import { verdictOfTitle } from '../lists-of-welds.ts'
import { detectMethod, type NdeMethod, withoutMethod } from '../methods.ts'
import { wordsInEnglish } from '../other-languages.ts'
import type { PlaceIndex } from '../places.ts'
import type { Verdict } from '../verdicts.ts'
import type { Log } from '../weld-log.ts'

export const textOf = (line: LayoutLine): string =>
  cellsOf(line)
    .map(cell => cell.s)
    .join('   ')

export function linesAbove({ page, lines: [first] }: LayoutTable, layout: PageLayout | null | undefined): LayoutLine[] {
  const lines = layout?.find(other => other.page === page)?.lines ?? []
  return lines.slice(0, Math.max(0, lines.indexOf(first!)))
}

/** Where the title of a table stands */
const linesNear = (table: LayoutTable, layout: PageLayout | null | undefined): LayoutLine[] =>
  linesAbove(table, layout).slice(-MOST_BETWEEN)
const MOST_BETWEEN = 4

/** What names the drawing: the nearest line first, then the first page. `rows`: the lines of tables. */
export function headingsOver(
  cols: LayoutTable['cols'],
  table: LayoutTable,
  layout: PageLayout | null | undefined,
  index: PlaceIndex,
  rows: ReadonlySet<LayoutLine>,
): string[] {
  const isPart = cols.length < table.cols.length || table.title !== undefined
  const named = (lines: readonly LayoutLine[]) =>
    lines.flatMap(line => {
      if (rows.has(line)) return []
      // Two tables side by side have their headings side by side.
      const [left, right] = [cols[0]!.x0, cols.at(-1)!.x1]
      const over = cellsOf(line).filter(cell => cell.x0 < right && cell.x1 > left)
      const own = isPart ? index.mentions(over.map(cell => cell.s).join('   ')) : []
      const mentions = withoutParts(own.length > 0 ? own : index.mentions(textOf(line)))
      const names = mentions.length > 0 ? mentions.map(mention => mention.text) : systemsIn(textOf(line), index)
      return names.length > 0 ? [names.join(', ')] : []
    })
  // "ISO : 2EP0117" on 2EP-0117
  const [, called = ''] = /^(?:iso\w*|drawing|dwg|line)\b\.? ?: ?(\S+)$/i.exec(wordsInEnglish(table.title ?? '')) ?? []
  // In the corner of a table that lists its welds across, "ISO: P-0416-8"-B3C sheet 1"
  const [corner = ''] = table.headers
  const mentioned =
    [table.title ?? '', corner]
      .map(text => index.mentions(text).map(mention => mention.text))
      .find(({ length }) => length > 0) ?? []
  const own = mentioned.length > 0 || !index.named(called).places.size ? mentioned : [called]
  const above = [...(own.length > 0 ? [own.join(', ')] : []), ...named(linesAbove(table, layout)).reverse()]
  const [sheet] = linesNear(table, layout).flatMap(line => SHEET.exec(wordsInEnglish(textOf(line)))?.[1] ?? [])
  if (sheet && above[0]) above[0] = `${above[0]} sheet ${sheet}`
  const front = layout?.[0]?.page === table.page ? [] : named(layout?.[0]?.lines ?? [])
  return [...new Set([...above, ...front])].slice(0, 6)
}

/** "Sheet: 2" alone above a table */
const SHEET = /^(?:sheet|sht)\b[ .:]*(\d{1,2})$/i

/** "Live steam LBA20" over BR001 and BR002, which the log of a power station has as LBA20BR001 and LBA20BR002 */
const systemsIn = (text: string, index: PlaceIndex): string[] =>
  (text.match(/(?<!\S)[A-Z]{3}\d{2}(?!\S)/g) ?? []).filter(code => index.named(code).places.size > 0)

/** "JOB 18-2204 U4   DWG BFW-2210" names one drawing. */
function withoutParts<T extends { text: string; isPart: boolean }>(mentions: readonly T[]): readonly T[] {
  const whole = mentions.filter(({ isPart }) => !isPart)
  return whole.length > 0 ? whole : mentions
}

/** "B. JOINTS FOR REPAIR" */
export function titleOver(table: LayoutTable, layout: PageLayout | null | undefined): Verdict {
  const above = linesNear(table, layout).filter(line => cellsOf(line).length === 1)
  return above.map(line => verdictOfTitle(wordsInEnglish(textOf(line)))).findLast(Boolean) ?? ''
}

/** "RE-EXAMINATION AFTER REPAIR" */
export const isAgain = (table: LayoutTable, layout: PageLayout | null | undefined): boolean =>
  linesNear(table, layout).some(
    line => cellsOf(line).length === 1 && /\bafter repairs?\W*$/i.test(wordsInEnglish(textOf(line))),
  )

/** "2. ULTRASONIC TESTING", which heads the tables below it. `rows`: the lines of tables. */
export function methodOver(
  table: LayoutTable,
  layout: PageLayout | null | undefined,
  rows: ReadonlySet<LayoutLine>,
): NdeMethod | '' {
  const above = linesAbove(table, layout)
  return (
    above
      .slice(above.findLastIndex(line => rows.has(line)) + 1)
      .map(line => cellsOf(line).map(cell => cell.s))
      .map(([title = '', extent = '', other]) =>
        // "SECTION B – ULTRASONIC   Procedure UT-11 Rev. 8"
        !other && /^(?:section|part) [A-Z\d]\b/i.test(title)
          ? wordsInEnglish(title)
          : !extent || (!other && (/\d ?%$/.test(extent) || /^\d{1,2}[.)] /.test(title)))
            ? wordsInEnglish(`${title} ${extent}`.trim())
            : '',
      )
      .map(text => {
        // No method has a name for it, and it is no hardness.
        if (OF_FERRITE.test(text)) return 'Other'
        return TITLE_OF_TESTS.test(withoutMethod(text)) ? detectMethod(text) : methodBegun(text)
      })
      .findLast(Boolean) ?? ''
  )
}

/** "2. Ferrite / Ferrit" */
const OF_FERRITE = /^(?:(?:\d|[A-Z]|part \w)[.):]? ?)?(?:delta )?ferrite?\b(?!.*\d ?%)/i

/** "2. Magnetic particle AS 1171, AC yoke, procedure 03. Acceptance class 1." */
function methodBegun(text: string): NdeMethod | '' {
  const [, begin = ''] = /^\d{1,2}[.)] ?(\S+(?: \S+){2})/.exec(text) ?? []
  const words = begin.split(' ')
  const names = words.map((_, at) => words.slice(0, at + 1).join(' '))
  const name = names.find(one => detectMethod(one) && !withoutMethod(one))
  return name ? detectMethod(name) : ''
}

const TITLE_OF_TESTS =
  /^(?:(?:\d|[A-Z]|I{1,3}|part [A-Z\d]|section [A-Z\d])[.):]? ?(?:\p{L}+ ?(?=[–-] ))?)?(?:test\w*|exam\w*|inspection|r[eé]sul\p{L}*(?: (?:of|de|du|des|di|del|der|the|l['’]|dell['’]\p{L}*))*)?(?:[ :,–-]*(?:\p{L}+ ){0,2}\d{1,3} ?%)?(?: ?[–-](?: .*)?)?$/iu

/** The drawings that a page names */
export const placesIn = (lines: readonly LayoutLine[], log: Log): string[] =>
  lines.flatMap(line => log.index.mentions(textOf(line)).map(mention => mention.text)).slice(0, 3)
