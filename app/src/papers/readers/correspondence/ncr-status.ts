// Reads how far a nonconformance report has come: its own status, and what the client said to the disposition.
import { type Choices, checkBoxes, choiceIn, isUnmarkedPrint } from './choices.ts'

export type NcrStatus = 'Open' | 'Awaiting client' | 'Dispositioned' | 'Closed'
export type ClientApproval = 'Not required' | 'Requested' | 'Approved' | 'Rejected'

// "To be closed" and "to be approved" tell what is still to come.
const STATUSES: Choices<NcrStatus> = [
  [
    'Closed',
    /(?<!\bbe )\b(?:closed|completed?|chius[oa]|cerrad[oa]|fechad[oa]|encerrad[oa]|(?:ab)?geschlossen|zamkni\S+)\b/,
  ],
  ['Awaiting client', /await\w*|pending client|submitted/],
  ['Dispositioned', /dispositioned|(?<!\bbe )\bapproved/],
  ['Open', /(?:re-?)?open(?:ed)?/],
]

const APPROVALS: Choices<ClientApproval> = [
  ['Not required', /not\s*required|\bn[/.]a\b/],
  ['Rejected', /reject\w*/],
  ['Approved', /(?<!\bbe )\b(?:approved|accepted|concur\w*)/],
  ['Requested', /required|submitted|requested|pending|awaiting/],
]

/** Any wording of its own means that a report is still open; empty when the form names no status. */
export function statusOf(value = ''): NcrStatus | '' {
  const stated = chosenText(value, STATUSES).split(/\s{2}|\t/, 1)[0] ?? ''
  if (!/[a-z]{3}/i.test(stated)) return ''
  const isOpen = /^(?:re-?)?open/i.test(stated) // "Open, repair complete"
  return choiceIn(stated, isOpen ? STATUSES.slice(1) : STATUSES) || 'Open'
}

export const isReopened = (status: string): boolean => /\bre-?opened\b/i.test(status)

export const clientApprovalOf = (value = ''): ClientApproval | '' => choiceIn(chosenText(value, APPROVALS), APPROVALS)

/** The ticked option where there are boxes, side by side or one below the other; else the first line. */
function chosenText(value: string, choices: Choices<string>): string {
  const lines = value.split('\n')
  const end = lines.findIndex(line => !checkBoxes(line, choices).found)
  const { found, ticked } = checkBoxes(lines.slice(0, end < 0 ? undefined : end).join('\n'), choices)
  if (found) return ticked[0] ?? ''
  const line = lines[0] ?? ''
  return isUnmarkedPrint(line, choices) ? '' : line
}
