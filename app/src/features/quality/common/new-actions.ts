// Actions typed line by line in a management review: "action | owner | due".
import { addDays } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'

interface NewAction {
  description: string
  owner: string
  due: Day
}

/** Without a readable date an action is due 30 days after the review. */
export const newActions = (text: string, day: Day): NewAction[] =>
  text
    .split('\n')
    .filter(line => /[^\s|]/.test(line))
    .map(line => {
      const [description = '', owner = '', due = ''] = line.split('|').map(part => part.trim())
      return { description, owner, due: normDate(due) || addDays(day, 30) }
    })
