// The logs and registers that come as tables: what each import is called, where it goes, and what it says beforehand.
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import type { ImportField } from '../../../papers/readers/sheets/import-columns.ts'
import { CONTINUITY_LOG, WELD_LOG, WPQ_LOG, WPS_REGISTER } from '../../../papers/readers/sheets/import-fields.ts'
import { addContEntries } from '../../welding/window/continuity-log.ts'
import { syncLineClasses } from '../../welding/window/line-classes.ts'
import type { ImportTarget } from '../common/import-trial.ts'
import { applyContRows, applyWpqRows, applyWpsRows } from '../common/register-rows.ts'
import { applyWeldRows, type ImportedRow, type ImportResult } from '../common/weld-rows.ts'

/**
 * The import card compares kinds by identity, as in kind === IMPORT_KINDS.wps, so the objects in
 * IMPORT_KINDS have to be passed on as they are: a copy would lose the warning about a weld log in
 * the wrong place.
 */
export interface ImportKind {
  /** "weld log" */
  title: string
  /** The screen shown afterwards. */
  screen: string
  /**
   * A function because the answer for welds is the name of the current project, which changes
   * while the app runs.
   */
  target: () => string
  note: string
  fields: readonly ImportField[]
  /** The fields that name what a row is about. */
  names: readonly string[]
  /** Values that no column gives by itself. */
  others?: Readonly<Record<string, string>>
  /** The most alarming first, where a value that stands there is replaced. */
  watched: readonly string[]
  /**
   * Answers steps, not a finished result, so whoever calls it has to run them to the end before
   * there are counts to tell.
   */
  apply: (rows: readonly ImportedRow[], source: string, target: ImportTarget) => Steps<ImportResult>
  /** What follows in the project. Says so, and answers what changed. */
  follow?: () => { said: string; changed: object[] }
}

/**
 * Looks both lists up on each call, so nobody keeps those of an earlier state of the database.
 */
export const registers = () => ({ wps: db.wps, welders: db.welders, newId: uid })

/**
 * The order in watched is the order of the chips in lineGroups: a replaced ndeResult comes before
 * a replaced visual, and fields that are not listed follow. Each key in watched or names needs a
 * label from fields or others, because changedLines takes the label for granted.
 */
export const IMPORT_KINDS: Readonly<Record<'welds' | 'wps' | 'wpq' | 'continuity', ImportKind>> = {
  welds: {
    title: 'weld log',
    screen: 'welds',
    target: () => proj().name,
    note: 'Welds with the same drawing and weld number as an existing weld in this project are updated, not duplicated. Rows without a weld number are skipped.',
    fields: WELD_LOG,
    names: ['weldNo', 'drawing'],
    others: {
      isoRevInLog: 'Later revision, to be checked',
      exams: 'Additional NDE',
      crossing: 'Crossing',
      tieIn: 'Tie-in',
    },
    watched: ['ndeResult', 'visual', 'exams', 'welders', 'hold'],
    // Weld rows have no use for the source, so it is dropped here; only the continuity log passes
    // it on with changes to the target.
    apply: (rows, _source, target) => applyWeldRows(rows, target),
    // The project is named as changed only if line classes were added. With none, both the text
    // and the list are empty, so nothing is said or reported.
    follow() {
      const classes = syncLineClasses()
      return classes > 0 ? { said: newLineClasses(classes), changed: [proj()] } : { said: '', changed: [] }
    },
  },
  wps: {
    title: 'WPS register',
    screen: 'wps',
    target: () => 'the WPS register',
    note: 'A WPS with the same number as one already in the register is updated. Thicknesses like 3/4", 1/16 in. or 38 mm are converted to inches; "Unlimited" is kept.',
    fields: WPS_REGISTER,
    names: ['number'],
    watched: [],
    apply: applyWpsRows,
  },
  wpq: {
    title: 'WPQ log',
    screen: 'welders',
    target: () => 'the welder register',
    note: 'One row per welder per process (combo rows like "GTAW/SMAW" become one qualification per process). Welders are matched by stamp; a qualification for the same process and F-No is replaced when the test date is the same or newer.',
    fields: WPQ_LOG,
    names: ['stamp', 'process'],
    watched: ['qualDate'],
    apply: applyWpqRows,
  },
  continuity: {
    title: 'continuity log',
    screen: 'welders',
    target: () => 'the continuity log',
    note: 'One row per date a welder used a process — or one row per welder and process with a column per month (dates or X marks). Exact repeats are ignored. Welders and processes not in the register are added from the stamp, name and test date.',
    fields: CONTINUITY_LOG,
    names: ['stamp', 'process'],
    watched: ['qualDate', 'released'],
    // addContEntries lives in the window layer and is passed in with the target. The spread makes
    // a new object, so the target of the caller stays without it.
    apply: (rows, source, target) => applyContRows(rows, source, { ...target, addEntries: addContEntries }),
  },
}

/**
 * Begins with its own separator, to stand behind another message: 3 gives " · 3 new line classes
 * added to Project rules — set their NDE %". It is not called with 0, as follow() checks that
 * first.
 */
const newLineClasses = (count: number): string =>
  count === 1
    ? ' · 1 new line class added to Project rules — set its NDE %'
    : ` · ${count} new line classes added to Project rules — set their NDE %`
