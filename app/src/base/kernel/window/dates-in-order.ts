// One of two dates is mistyped where what follows stands before what it follows.
import { askConfirm } from '../../page/dialogs.ts'
import { isBackwards } from '../common/days.ts'
import type { Day } from '../common/records.ts'

/** Asks, unless both stood there before. Answers as the check of an editor does. */
export async function datesInOrder<First extends string, Next extends string>(
  now: Record<First | Next, Day>,
  before: Record<First | Next, Day> | undefined,
  [first, next]: [First, Next],
  wrong: string,
): Promise<Partial<Record<Next, string>> | undefined> {
  const isNew = before?.[first] !== now[first] || before[next] !== now[next]
  if (!isNew || !isBackwards(now[first], now[next]) || (await askConfirm(`${wrong}. Save anyway?`))) return undefined
  return { [next]: wrong } as Record<Next, string>
}
