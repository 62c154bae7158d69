// Actions typed line by line in a management review: "action | owner | due".
import type { Day } from '../../kernel/common/records.ts'
import { normDate } from '../../readers/forms/dates.ts'
import { addDays } from '../../welding/common/days.ts'

interface NewAction {
  description: string
  owner: string
  due: Day
}

/** Without a readable date an action is due 30 days after the review. */
export const newActions = (text: string, day: Day): NewAction[] =>
  text
    .split('\n')
    .filter(line => line.trim())
    .map(line => {
      const [description = '', owner = '', due = ''] = line.split('|').map(part => part.trim())
      return { description, owner, due: normDate(due) || addDays(day, 30) }
    })
