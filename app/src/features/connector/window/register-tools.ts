// What assistants may ask about the registers of the quality system.
import { today } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { isClosed, isOverdue } from '../../quality/common/actions.ts'
import { isLateAnswer } from '../../quality/common/client-items.ts'
import { answered, oneOf, PROJECT, type Tool, text } from './tools.ts'

/**
 * Every tool here narrows a register to the chosen project, filters by status, and copies out
 * named fields. A field added to a record therefore stays unknown to assistants until it is listed
 * here too. The lists aren't cut to a limit, unlike that of `list_flags`.
 */
export const REGISTER_TOOLS: readonly Tool[] = [
  {
    name: 'list_ncrs',
    kind: 'read',
    title: 'List NCRs',
    description: 'Nonconformance reports with disposition, client approval and status.',
    takes: { project: PROJECT, status: oneOf('open', 'all') },
    // Everything but "all" means not closed, so a missing status gives the open NCRs, the same
    // ones that `project_overview` counts in `openNcrs`. The dates go out under clearer names:
    // `date` as `raised` and `due` as `closeBy`.
    run: ({ status }, { id }) =>
      answered(
        ofProject(db.ncrs, id)
          .filter(ncr => status === 'all' || ncr.status !== 'Closed')
          .map(ncr => ({
            ref: ncr.ref,
            raised: ncr.date,
            title: ncr.title,
            weldNo: ncr.weldNo,
            location: ncr.location,
            requirement: ncr.requirement,
            description: ncr.description,
            disposition: ncr.disposition,
            clientApproval: ncr.clientApproval,
            closeBy: ncr.due,
            status: ncr.status,
          })),
      ),
  },
  {
    name: 'list_client_items',
    kind: 'read',
    title: 'List RFIs and client items',
    description: 'RFIs, submittals, comments, instructions and complaints with due dates and responses.',
    takes: {
      project: PROJECT,
      type: text('RFI, Submittal, Comment, Instruction, Complaint…'),
      status: oneOf('open', 'overdue', 'all'),
    },
    // Both filters must pass. The type is compared whole, so "rfi" can find RFIs but "Comm" finds
    // no comments. Overdue is left to `isLateAnswer` with today's date; a missing status falls
    // through to the items not closed.
    run: ({ type, status }, { id }) =>
      answered(
        ofProject(db.client, id)
          .filter(item => !type || nameKey(item.type) === nameKey(type))
          .filter(
            item => status === 'all' || (status === 'overdue' ? isLateAnswer(item, today()) : item.status !== 'Closed'),
          )
          .map(item => ({
            ref: item.ref,
            type: item.type,
            subject: item.subject,
            from: item.from,
            date: item.date,
            due: item.due,
            details: item.details,
            response: item.response,
            answered: item.responded,
            status: item.status,
          })),
      ),
  },
  {
    name: 'list_corrective_actions',
    kind: 'read',
    title: 'List corrective actions',
    description: 'Corrective and preventive actions and lessons learned, with owner, due date and status.',
    takes: { project: PROJECT, status: oneOf('open', 'overdue', 'all') },
    // Has the same three cases as client items, but asks `isOverdue` and `isClosed`, which hold
    // the rules for actions. The record's `description` goes out as `issue`, which keeps it apart
    // from `action`, the remedy.
    run: ({ status }, { id }) =>
      answered(
        ofProject(db.actions, id)
          .filter(action => status === 'all' || (status === 'overdue' ? isOverdue(action, today()) : !isClosed(action)))
          .map(action => ({
            ref: action.ref,
            kind: action.kind,
            source: action.source,
            sourceRef: action.sourceRef,
            issue: action.description,
            rootCause: action.rootCause,
            action: action.action,
            owner: action.owner,
            due: action.due,
            status: action.status,
          })),
      ),
  },
  {
    name: 'list_hold_points',
    kind: 'read',
    title: 'List hold points',
    description: 'ITP hold and witness points that were notified or released in the field.',
    takes: { project: PROJECT, status: oneOf('notified', 'released', 'all') },
    // The default is notified, so without a status the assistant gets the points still waiting for
    // release and not the released ones.
    run({ status = 'notified' }, { id }) {
      // Turns the argument into the spelling that the records use. For "all" this value goes
      // unused, because the filter lets every hold through before it compares.
      const wanted = status === 'released' ? 'Released' : 'Notified'
      return answered(
        ofProject(db.holds, id)
          .filter(hold => status === 'all' || hold.status === wanted)
          .map(hold => {
            // A hold keeps only the ids of its ITP and row, so the readable names are looked up
            // here. If the ITP is gone, both `itp` and `activity` are empty; if just the row is
            // gone, only `activity` is. The hold itself is listed either way.
            const itp = db.itps.find(one => one.id === hold.itpId)
            return {
              itp: itp ? `${itp.docNo} Rev ${itp.rev}` : '',
              activity: itp?.rows.find(row => row.id === hold.rowId)?.activity ?? '',
              location: hold.location,
              planned: hold.planned,
              notified: hold.notified,
              status: hold.status,
              releasedBy: hold.releasedBy,
              released: hold.releasedDate,
            }
          }),
      )
    },
  },
]
