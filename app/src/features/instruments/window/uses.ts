// The records that were made with each instrument, in all projects: what has to be looked at again when it turns out
// to have measured wrong.
import { listed, nameKey, plainOrder } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { leaveDialog } from '../../../base/page/dialogs.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import type { EquipmentRecord, InstrumentUse } from '../common/records.ts'

/** Each feature adds its own. */
export const INSTRUMENT_USES: (() => InstrumentUse[])[] = []

export const allUses = (): InstrumentUse[] => INSTRUMENT_USES.flatMap(uses => uses())

const byNumber = () =>
  memoData('uses of instruments', () =>
    Map.groupBy(
      allUses().sort((a, b) => plainOrder(b.date, a.date)),
      ({ equip }) => nameKey(equip),
    ),
  )

/** Newest first, those without a day last. */
export const usesOf = ({ number }: EquipmentRecord): readonly InstrumentUse[] =>
  (number && byNumber().get(nameKey(number))) || []

const examUses = (): InstrumentUse[] =>
  db.welds.flatMap(({ id, projectId, weldNo, exams = [] }) =>
    exams.flatMap(({ method, equip, date, report }) =>
      listed(equip).map(one => ({
        equip: one,
        kind: method,
        ref: `Weld ${weldNo}${report && ` · ${report}`}`,
        date: date ?? '',
        projectId,
        opens: ['open-weld', id] as const,
        weld: { id, weldNo },
      })),
    ),
  )

/** Those of the open project lead to their record. */
export const usesTable = (uses: readonly InstrumentUse[]): Html =>
  html`<div class="table-box"><table><thead><tr><th>Date</th><th>Record</th><th>Item</th><th>Project</th></tr></thead>
    <tbody>${uses.map(
      use =>
        html`<tr><td>${use.date}</td><td>${use.kind}</td><td>${recordLink(use)}</td><td>${projectName(use.projectId)}</td></tr>`,
    )}</tbody></table></div>`

const recordLink = ({ ref, projectId, opens: [action, id] }: InstrumentUse): Value =>
  projectId === db.currentProjectId
    ? html`<button type="button" class="link" data-act="open-use" data-v="${action}" data-id="${id}">${ref}</button>`
    : ref

export const projectName = (id: string): Value => db.projects.find(project => project.id === id)?.name

export function installUses(): void {
  INSTRUMENT_USES.push(examUses)
  EXT.actions['open-use'] = (link, event) => leaveDialog(() => void EXT.actions[link.dataset.v ?? '']?.(link, event))
}
