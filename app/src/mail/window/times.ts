// When an e-mail was sent, on the user's own clock.

const two = (number: number): string => String(number).padStart(2, '0')

/** "2026-05-04 10:12"; a text that is no date stays as it is. */
export function mailTime(date: string): string {
  const time = new Date(date)
  if (Number.isNaN(time.getTime())) return date
  const day = [time.getFullYear(), two(time.getMonth() + 1), two(time.getDate())].join('-')
  return `${day} ${two(time.getHours())}:${two(time.getMinutes())}`
}
