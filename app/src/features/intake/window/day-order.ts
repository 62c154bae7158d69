import type { Day } from '../../../base/kernel/common/records.ts'
import { monthsComeFirst } from '../../../base/page/own-typing.ts'
import { couldBeOther, daysComeFirst, tellDayOrder } from '../../../papers/readers/date-order.ts'
import type { ReadDocument } from '../../../papers/readers/document.ts'

/** Papers that come together are mostly of one office: how it writes days, and which of them could be others. */
export function dayOrder(documents: readonly Pick<ReadDocument, 'text'>[]) {
  const texts = documents.map(({ text }) => text ?? '')
  const isTold = tellDayOrder(texts)
  return {
    isDayFirst: daysComeFirst(texts, daysComeFirstHere()),
    doubts: <Key extends string>({ text }: Pick<ReadDocument, 'text'>, days: Record<Key, Day>): Map<string, string> => {
      const isOpen = (day: Day) => !isTold && !tellDayOrder([text ?? '']) && couldBeOther(text ?? '', day)
      const open = Object.entries<Day>(days).filter(([, day]) => day && isOpen(day))
      return new Map(open.map(([key]) => [key, 'day or month first?']))
    },
  }
}

/** In London people write 31/03/2026 themselves, and 31.03.2026 in Berlin. */
export const daysComeFirstHere = (language = navigator.language): boolean => !monthsComeFirst(language)
