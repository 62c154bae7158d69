// An import under review: what becomes of each row, and which column feeds what.
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { field, options } from '../../../base/page/fields.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { lineColumn } from '../../../papers/readers/sheets/import-columns.ts'
import { yearAbove } from '../../../papers/readers/sheets/table.ts'
import { weldName } from '../../welding/common/named-weld.ts'
import type { SortedDocument } from '../common/channels.ts'
import type { ImportLine, Trial } from '../common/import-trial.ts'
import { changedLines, type LineGroup } from './import-changes.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import {
  type ImportTable,
  otherLots,
  otherVisuals,
  otherWelders,
  SHORT_TYPES,
  TYPE_MEANINGS,
  wideOf,
} from './import-tables.ts'
import { otherProject } from './other-project.ts'
import { bound, type ReviewItem, reviewCard, reviewField } from './review-card.ts'

export interface Import extends ReviewItem<ImportTable['columns'], ImportLine> {
  kind: ImportKind
  sheets: ImportTable[]
  /** The one that is imported; its columns are the item's data. */
  sheet: ImportTable
  /** Works out the trial; it is another one after each change of the columns or the data. */
  work?: Steps<void>
  /** Of the data that the trial was made on. */
  revision?: number
  trial?: Trial
  /** Ends when the rows are in. */
  stored?: Promise<void>
  /** Whether the user changed which column feeds what. */
  isMatched?: true
  /** Whether blank cells and accepts of the log overrule results on record. */
  isLastWord: boolean
  /** Whether welds that look like others under their old numbers are others, as far as the user knows. */
  areOthers?: boolean
  /** By a line's name: whether the user ticked it, or took its tick away. */
  decided: Map<string, boolean>
  groups: LineGroup[]
  /** Key of the group that is shown. */
  group: string
}

/** Its welds would write their steels and revisions over those of the procedures. */
export const isWeldLogInstead = (kind: ImportKind, document: SortedDocument): boolean =>
  document.kind === 'weldlog' && (kind === IMPORT_KINDS.wps || kind === IMPORT_KINDS.wpq)

export function importCard(item: Import, at: number): Html {
  const { kind, sheets, sheet, groups, document } = item
  const shown = groups.find(({ key }) => key === item.group) ?? groups[0]
  item.rows = [...(shown?.lines ?? [])]
  const headings = [['', '— skip —'] as const, ...sheet.headers]
  return reviewCard(
    item,
    at,
    `Rows found: ${sheet.rows.length.toLocaleString('en')}`,
    becomes(item),
    html`${
      isWeldLogInstead(kind, document) &&
      html`<p class="problem">This looks like a weld log, not a ${kind.title}. Cancel, and import it in the weld log.</p>`
    }${
      sheets.length > 1 &&
      html`<div class="fields">${field(
        'Sheet',
        html`<select data-input="import-sheet">${options(
          sheets.map(({ name }, place) => [String(place), name] as const),
          String(sheets.indexOf(sheet)),
        )}</select>`,
      )}</div>`
    }
      ${kind === IMPORT_KINDS.welds && otherProject([document.file, ...sheet.above])}${notes(item).map(line => html`<p class="muted">${line}</p>`)}
      ${otherWelds(item)}
      ${lastWord(item)}
      ${shortTypes(item, at)}
      ${shown && shown.lines.length > 0 && changedLines(at, kind, groups, shown)}
      <h3>Match columns</h3>
      <div class="fields">${kind.fields.map(({ key, label }) => reviewField(item, at, key, label, { choices: headings }))}</div>
      <p class="muted">${kind.note}</p>`,
  )
}

function otherWelds({ trial, areOthers }: Import): Html | false {
  const unsure = trial?.lines.filter(({ isUnsure }) => isUnsure) ?? []
  if (unsure.length === 0 && !areOthers) return false
  const [is, one, it, was] =
    unsure.length === 1 ? ['Is weld', 'one', 'it', 'was'] : ['Are welds', 'ones', 'they', 'were']
  const names = inShort(unsure.map(({ after }) => weldName(after)))
  const question = `${is} ${names} still the same ${one}? On record ${it} ${was} made on another day, by others or of other pipe.`
  const choice = html`<select data-input="import-other-welds">${options(ANSWERS, String(areOthers ?? ''))}</select>`
  return html`${unsure.length > 0 && html`<p class="problem">${question}</p>`}
    <div class="fields">${field('What the log has by these numbers', choice)}</div>`
}

const ANSWERS = [
  ['', 'Not known: leave them'],
  ['false', 'The same, corrected'],
  ['true', 'Others: keep both'],
] as const

function lastWord({ trial, isLastWord }: Import): Html | false {
  const count = trial?.stays ?? 0
  if (count === 0 && !isLastWord) return false
  return html`<label class="tick"><input type="checkbox" data-input="import-last-word" ${isLastWord && html`checked`}>${
    isLastWord
      ? 'The log also empties and overrules results on record'
      : `${plural(count, 'result')} on record ${count === 1 ? 'stays' : 'stay'}, though the log leaves ${count === 1 ? 'it' : 'them'} blank or accepts a reject without a later report. Tick to take what the log says.`
  }</label>`
}

function shortTypes({ sheet: { columns } }: Import, at: number): Html | false {
  const meaning = columns[SHORT_TYPES]
  if (meaning === undefined) return false
  const choice = html`<select ${bound(at, SHORT_TYPES)} ${!meaning && html`class="needs-value"`}>${options(TYPE_MEANINGS, meaning)}</select>`
  return html`<div class="fields">${field(`SW and FW under “${columns.jointType}” are`, choice)}</div>`
}

function becomes({ trial, work }: Import): Value {
  if (!trial || work) return html`<span aria-busy="true">Comparing with what is there now…</span>`
  const changed = trial.lines.filter(({ differs }) => differs.length > 0)
  const added = changed.filter(({ before }) => !before).length
  const counts = [[added, 'new'] as const, [changed.length - added, 'changed'] as const]
  const said = counts.flatMap(([count, what]) => (count > 0 ? `${count.toLocaleString('en')} ${what}` : []))
  return [...(said.length > 0 ? said : ['nothing changes']), ...trial.kept].join(', ')
}

function notes({ kind, sheet, trial }: Import): string[] {
  const { headerRow, twoRowHeader, above, headers, columns } = sheet
  const { renumbered = 0, repeated = 0, undated = [] } = trial ?? {}
  const { months, procs } = wideOf(kind, headers)
  const wide = months.length > 0 ? months.map(({ h }) => h) : procs
  const others = otherWelders(kind, sheet)
  const year = yearAbove(above)
  const used = new Set([
    ...Object.values(columns),
    ...wide,
    ...others,
    ...otherVisuals(kind, sheet),
    ...otherLots(kind, sheet),
    lineColumn(headers),
  ])
  // Those without a heading are called by their place.
  const unused = headers.filter(heading => !used.has(heading) && !/^Column \d+$/.test(heading))
  return [
    headerRow > 0 &&
      `Header found on row ${headerRow + 1}${twoRowHeader ? ' (two header rows joined)' : ''} — the title rows above it are ignored.`,
    wide.length > 0 &&
      `${plural(wide.length, `${months.length > 0 ? 'month' : 'process'} column`)} found: ${wide.slice(0, 12).join(', ')}. Each date in them is recorded as a day the welder used the process.${
        months.length > 0
          ? ` An X or check mark counts as the last day of that month${year ? ` of ${year}` : ''}; a tilde or blank is skipped.`
          : ''
      } Leave "Date used" on skip.`,
    renumbered > 0 && `Numbered anew, with all their results: ${plural(renumbered, 'weld')}. See “Weld no.”.`,
    // Welds of several drawings have the same numbers: without that column the last one would stand for all.
    repeated > 0 &&
      `${plural(repeated, 'row')} repeat${repeated === 1 ? 's' : ''} a weld that stands above: the last row of each holds.${
        columns.drawing ? '' : ' Match the column of the drawings if there is one.'
      }`,
    undated.length > 0 && `No date could be read from ${inShort(undated.map(text => `“${text}”`))}.`,
    others.length > 0 && `Stamps from ${others.join(', ')} are added to the welder stamps too.`,
    unused.length > 0 && `Columns that are not used: ${unused.join(', ')}`,
  ].filter(line => line !== false)
}
