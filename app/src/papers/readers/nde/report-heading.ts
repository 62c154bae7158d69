// Reads what an NDE report tells of itself: its method, number, revision and day, and who examined.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { LayoutPage, PageLayout } from '../document.ts'
import { type Field, placesOf, readForm } from '../forms/fields.ts'
import { vocabulary } from '../forms/vocabulary.ts'
import { labelled, lines, NUMBERED } from '../labelled-values.ts'
import type { LayoutTable } from '../layout-tables.ts'
import { examDate, onlyDate, onlyDateOnTop } from './exam-date.ts'
import { detectMethod, methodInTitle, type NdeMethod } from './methods.ts'
import { headingInEnglish, reportInEnglish } from './other-languages.ts'
import { belowTitle, numberLabelled, numberOnTop } from './report-number.ts'
import { reportRevision } from './report-revision.ts'
import { weldColumn } from './result-columns.ts'
import { methodOfResults } from './tables/examinations.ts'
import { technicianOf } from './technician.ts'
import { valuesBelow } from './values-below.ts'

export interface ReportHeading {
  method: NdeMethod | ''
  reportNo: string
  revision: string
  date: Day
  technician: string
  /** As written: I, II, III, 1, 2 or 3. */
  level: string
  procedure: string
  client: string
}

/** `tables`: those of the report. */
export function reportHeading(
  text: string,
  layout: PageLayout,
  tables: readonly LayoutTable[],
  isDayFirst: boolean,
): ReportHeading {
  const [english, pages = layout] = reportInEnglish(text, layout) ?? []
  const own = readHeading(text, layout, tables, isDayFirst, english === undefined)
  if (english === undefined) return withUnlabelled(own, [text], layout, isDayFirst)
  const translated = readHeading(english, pages, tables, isDayFirst, true)
  const values = Object.fromEntries(
    Object.entries(translated).map(([key, value]) => [key, value || own[key as keyof ReportHeading]]),
  ) as unknown as ReportHeading
  return withUnlabelled(
    {
      ...values,
      // "Temperatur: RT" is no radiograph.
      method: methodInTitle(text) || values.method,
      technician: own.technician || values.technician,
      // "147-РК" has no translation.
      reportNo: text.includes(values.reportNo) ? values.reportNo : own.reportNo,
    },
    [text, english],
    pages,
    isDayFirst,
  )
}

/** With the number and the day that have no label beside them. */
function withUnlabelled(
  heading: ReportHeading,
  texts: readonly string[],
  layout: readonly LayoutPage[],
  isDayFirst: boolean,
): ReportHeading {
  if (heading.reportNo && heading.date) return heading
  const below = valuesBelow([...layout])
  const reportNo =
    heading.reportNo ||
    (texts.map(belowTitle).find(Boolean) ?? '') ||
    numberLabelled(below) ||
    (/\d{3}/.exec(belowTitle(below))?.input ?? '') ||
    (texts.map(numberOnTop).find(Boolean) ?? '')
  return {
    ...heading,
    reportNo,
    revision: heading.revision || reportRevision(texts.at(-1), reportNo),
    // Some have it at the foot alone: "Place, date" over "Aichdorf, 15 November 2023".
    date:
      heading.date ||
      examDate([below], isDayFirst) ||
      examDate([valuesBelow([...layout], Infinity)], isDayFirst) ||
      onlyDate(texts.at(-1)!, isDayFirst),
  }
}

/** `isEnglish`: it has no translation either. */
function readHeading(
  text: string,
  layout: PageLayout,
  tables: readonly LayoutTable[],
  isDayFirst: boolean,
  isEnglish: boolean,
): ReportHeading {
  const fields = fieldsIn(text)
  const below = valuesBelow(layout)
  // "Report No." over its number tells more than "Repair of our report 30855" further down.
  const numberBelow = /^report (?:no|number)\b.*/im.exec(below)?.[0] ?? ''
  const reportNo = numberLabelled(`${text}\n${numberBelow}`) || (/\d{2}/.exec(numberLabelled(fields))?.input ?? '')
  const ofResults = tables
    .map(({ headers }) => headers.map(headingInEnglish))
    .map(headers => (weldColumn(headers) === -1 ? '' : methodOfResults(headers)))
    .find(Boolean)
  return {
    // A remark on a radiograph to follow makes none of "VT Result".
    method: methodInTitle(text) || ofResults || detectMethod(text),
    reportNo,
    revision: reportRevision(text, reportNo) || reportRevision(fields, reportNo),
    date: examDate([text, fields, below], isDayFirst) || (isEnglish ? onlyDateOnTop(text, isDayFirst) : ''),
    technician: technicianOf(layout.flatMap(page => page.lines)),
    level: /\blevel\s*(III|II|I|[123])\b/i.exec(text)?.[1] ?? '',
    procedure: labelled(text, /\bproc(?:edure)?\b\.?\s*(?:no\b|number\b|#)?/i, NUMBERED),
    client: labelled(text, /\b(?:client|customer|owner)\b/i, COMPANY),
  }
}

const COMPANY = /^[\p{L}\d&.,'’-]+(?: [\p{L}\d&.,'’-]+)*/u

const HEADING_LINES = 25
const HEADING_WORDS = vocabulary(
  {
    report: 'record',
    test: 'exam examination inspection',
    date: '',
    no: 'number',
    drawing: 'dwg iso',
    job: 'project contract',
    procedure: '',
    page: 'sheet',
    rev: 'revision',
    client: 'customer contractor',
    location: '',
    technician: 'examiner inspector',
    code: '',
    material: '',
    of: '',
  },
  { small: 'of', noSubject: 'no' },
)

/** The values that stand below their labels, "Report No.   Date" over "RT-12   05-Dec-2023", each on a line with its own. */
function fieldsIn(text: string): string {
  const form = readForm(lines(text).slice(0, HEADING_LINES), HEADING_WORDS)
  const isHeading = ({ values, line }: Field) => !values.length && form.lines[line]!.length > 1
  return form.fields
    .flatMap((field, at) => (isHeading(field) ? [`${field.words.join(' ')}: ${placesOf(form, at)[0] ?? ''}`] : []))
    .join('\n')
}
