// Days and numbers typed as their user is used to: 30.12.2026, 12/30/2026 or 2,5. By themselves the browser's fields
// would make the year 3012 of such a day, and 25 of such a number.
import { typeInto } from './dom.ts'

const isOfType = (target: unknown, type: string): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.type === type

export function installOwnTyping(): void {
  let typed = ''
  const restart = () => {
    typed = ''
  }
  const takeDay = (field: HTMLInputElement): boolean => {
    const day = dayTyped(typed, navigator.language)
    if (day) typeInto(field, day)
    return Boolean(day)
  }

  document.addEventListener('focusin', restart)
  document.addEventListener('mousedown', restart)
  document.addEventListener(
    'keydown',
    event => {
      if (!isOfType(event.target, 'date') || event.key === 'Shift') return
      if (/^[\d.,/-]$/.test(event.key)) {
        // Many number pads have a comma and no point.
        typed += event.key.replace(',', '.')
        // With two digits the year may still be on its way.
        if (/\d{4}$/.test(typed) && takeDay(event.target)) event.preventDefault()
        return
      }
      takeDay(event.target)
      restart()
    },
    { capture: true },
  )
  document.addEventListener('focusout', ({ target }) => isOfType(target, 'date') && takeDay(target))

  document.addEventListener('beforeinput', event => {
    if (!isOfType(event.target, 'number') || !event.data?.includes(',')) return
    event.preventDefault()
    document.execCommand('insertText', false, event.data.replace(',', '.'))
  })
}

/** ISO text; nothing for a day that the field reads rightly by itself, and for what is none. */
function dayTyped(typed: string, language: string): string | undefined {
  // "26-12-30" begins with its year.
  const parts = /^(\d\d?)([./-])(\d\d?)\2(\d{4}|(?<!-)\d\d)$/.exec(typed) ?? /^(\d\d)()(\d\d)(20\d\d)$/.exec(typed)
  if (!parts) return undefined
  const [, first = '', sign, second = '', year = ''] = parts
  const isMonthFirst = Number(first) <= 12 && (Number(second) > 12 || (sign !== '.' && monthsComeFirst(language)))
  const [month, day] = isMonthFirst ? [first, second] : [second, first]
  const written = [year.padStart(4, '20'), month.padStart(2, '0'), day.padStart(2, '0')].join('-')
  return isRealDay(written) ? written : undefined
}

export const monthsComeFirst = (language: string): boolean => {
  const order = new Intl.DateTimeFormat(language).formatToParts().map(({ type }) => type)
  return order.indexOf('month') < order.indexOf('day')
}

/** A date field holds no other. */
const isRealDay = (day: string): boolean =>
  Object.assign(document.createElement('input'), { type: 'date', value: day }).value === day
