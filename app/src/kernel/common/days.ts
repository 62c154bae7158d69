// Days and times by the clock and calendar of the user's own computer, as ISO text: "2026-05-01".
import type { Day } from './records.ts'

const two = (number: number): string => String(number).padStart(2, '0')

/** Today, or the day of the time given; empty when that is none. */
export const localDay = (time = new Date()): Day =>
  Number.isNaN(time.getTime())
    ? ''
    : `${String(time.getFullYear()).padStart(4, '0')}-${two(time.getMonth() + 1)}-${two(time.getDate())}`

/** When something happened, as people read it: "2026-05-01 14:30". What is no time stays as it is. */
export function localTime(iso: string): string {
  const time = new Date(iso)
  return localDay(time) ? `${localDay(time)} ${two(time.getHours())}:${two(time.getMinutes())}` : iso
}

/** "7.05" and "705" as "07:05"; nothing for what is no time, since that would count as midnight and hide hours. */
export function timeOfDay(typed = ''): string | undefined {
  if (!typed) return ''
  const [, hours = '', minutes = ''] = /^(\d{1,2})[:.h]?(\d\d)$/.exec(typed) ?? []
  return hours && Number(hours) < 24 && Number(minutes) < 60 ? `${hours.padStart(2, '0')}:${minutes}` : undefined
}

export const NO_TIME = 'Write the time as 14:30'
