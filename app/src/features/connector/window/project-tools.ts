// What assistants may ask about a project as a whole: its figures, and what its checks have found.

import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project, QcFlag } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db, inProject, proj } from '../../../base/kernel/window/database.ts'
import { allFlags, findingsOf } from '../../../base/kernel/window/flags.ts'
import { isClosed } from '../../quality/common/actions.ts'
import { offTarget } from '../../quality/common/kpis.ts'
import { qualityFigures } from '../../quality/window/quality-figures.ts'
import { summary } from '../../welding/common/evaluate.ts'
import { answered, oneOf, PROJECT, type Tool, text } from './tools.ts'

/** Most severe first. Those of the open project are known already. */
export const flagsOf = ({ id }: Project): QcFlag[] => (id === proj().id ? allFlags() : findingsOf(id))

/** Of a list's length: 100 unless the assistant asks for another number, and never more than 500. */
export const LIMIT = { type: 'number' } as const
/**
 * The limit arrives as text. "20" gives 20, "-5" gives 1 and "900" gives 500. A missing limit, "0"
 * and "abc" all give 100, because 0 and NaN are falsy.
 */
export const limited = <Item>(list: readonly Item[], limit?: string): Item[] =>
  list.slice(0, Math.min(500, Math.max(1, Number(limit) || 100)))

export const PROJECT_TOOLS: readonly Tool[] = [
  {
    name: 'list_projects',
    kind: 'read',
    title: 'List projects',
    description: 'All projects in Tolvex with client, site and weld counts.',
    // Leaves out the project that `call` hands over, since it answers for all of them. `open`
    // marks the one that a call without a project is about.
    run: () =>
      answered(
        db.projects.map(({ id, name, client, site }) => ({
          ...{ id, name, client, site },
          welds: ofProject(db.welds, id).length,
          open: id === proj().id,
        })),
      ),
  },
  {
    name: 'project_overview',
    kind: 'read',
    title: 'Project overview',
    description:
      'Weld progress, NDE and repair rate, flags by severity, open NCRs, client items and corrective actions, and KPIs off target for a project.',
    takes: { project: PROJECT },
    run(_, project) {
      const { id, name, client, site } = project
      // `Map.groupBy` keeps the order of first appearance, so the severities stay most severe
      // first. One without flags gets no entry at all: with two high and one info the result is `{
      // high: 2, info: 1 }`, without a zero for critical.
      const severities = Map.groupBy(flagsOf(project), ({ severity }) => severity)
      // Any status other than "Closed" counts as open. Corrective actions go through `isClosed`
      // below instead, the same test that `list_corrective_actions` uses, so the count here agrees
      // with the length of that list.
      const notClosed = (records: readonly { projectId: string; status: string }[]) =>
        ofProject(records, id).filter(({ status }) => status !== 'Closed').length
      // The quality figures are worked out through `inProject` for the project that was asked
      // about, which need not be the one open on the screen.
      return answered({
        ...{ project: name, client, site },
        welds: summary(db, id),
        flags: Object.fromEntries([...severities].map(([severity, found]) => [severity, found.length])),
        openNcrs: notClosed(db.ncrs),
        openClientItems: notClosed(db.client),
        openActions: ofProject(db.actions, id).filter(action => !isClosed(action)).length,
        kpisOffTarget: offTarget(inProject(id, qualityFigures)).map(({ label, value, unit, target }) => ({
          ...{ kpi: label, value, unit, target },
        })),
      })
    },
  },
  {
    name: 'list_flags',
    kind: 'read',
    title: 'List quality flags',
    description:
      'The problems Tolvex has found (welder not qualified, WPS out of range, NDE rejects, lapsed continuity, overdue items…), most severe first.',
    takes: { project: PROJECT, severity: oneOf('critical', 'high', 'medium', 'info'), category: text(), limit: LIMIT },
    run({ severity, category, limit }, project) {
      // Severity must match exactly, while category is compared by `nameKey`, as project names
      // are. A filter that wasn't given lets everything through.
      const found = flagsOf(project)
        .filter(flag => !severity || flag.severity === severity)
        .filter(flag => !category || nameKey(flag.category) === nameKey(category))
      // The limit is applied after the filters, so it counts matching flags: a limit of 10 with
      // severity high gives up to ten high ones, even if many critical ones come before them.
      return answered(
        limited(found, limit).map(flag => ({
          severity: flag.severity,
          category: flag.category,
          message: flag.message,
          weldNo: flag.weldNo,
        })),
      )
    },
  },
]
