// Reads the soak of a heat treatment: how hot, and for how long. What the procedure asks for stands beside it.
import type { Measured, MeasurementReader } from './measured.ts'

const SOAK = /\b(?:soak\w*|hold\w*|halte\w*|peak|treatment|treating|pwht|sr|hdt)\b/i
const TEMPERATURE = /temp\w*|°|\bdeg\b/i
/**
 * Matches units too, so "(min)" in a header marks a time.
 */
const TIME = /\btime\b|zeit|\bduration\b|\bperiod\b|\b(?:hrs?|hours?|min(?:ute)?s?)\b/i
/** Of the way to the soak and back. */
const OTHER =
  /\brate\b|gradient|geschwindigkeit|\b(?:un)?load\w*|\bstart\w*|\bend\b|pre-?heat|inter-?pass|\bambient|above|control|cool\w*|\bdate\b|\bno\b/i
const REQUIRED =
  /\b(?:req\w*|spec\w*|nominal|soll|as per|procedure|min(?:imum)?\.?$|max(?:imum)?\.?$|range|limits?|allow\w*)\b/i
/**
 * Its source is built into a longer pattern in inLine, which reads the first group as the text
 * that follows. Groups in here must stay non-capturing.
 */
const ACTUAL = /\b(?:actual\w*|ist|achieved|recorded|measured|obtained|observed)\b/i

/**
 * Tables are read by column, or by row where a column of actual values stands beside the
 * parameters; lines are read from the first cell that names the soak. Both leave out what was
 * required.
 */
export function heatCharts(): MeasurementReader {
  return {
    inRow(headers) {
      // Without its brackets "Holding time (min)" no longer ends in "min", which REQUIRED would
      // take for a minimum.
      const plain = headers.map(header => header.replace(/\([^)]*\)/g, ' ').trim())
      const column = (isOne: (header: string, index: number) => boolean) => {
        const all = headers
          .keys()
          .filter(index => isOne(headers[index]!, index) && !OTHER.test(plain[index]!))
          .toArray()
        const met = all.filter(index => !REQUIRED.test(plain[index]!))
        // A header that names the soak wins. Otherwise a column counts only if it is the sole
        // candidate; among several the answer is -1, and nothing is read.
        return met.find(index => SOAK.test(headers[index]!)) ?? (met.length === 1 ? met[0]! : -1)
      }
      // The time is looked for outside the brackets, so "Time at temp. (min)" is no temperature,
      // though it names one.
      const temp = column((header, index) => TEMPERATURE.test(header) && !TIME.test(plain[index]!))
      const hold = column((header, index) => index !== temp && TIME.test(header))
      // "Parameter   Required   Actual", with a row for each.
      const actual = headers.findIndex(header => ACTUAL.test(header))
      return cells => {
        const label = cells.slice(0, Math.max(actual, 0)).find(Boolean) ?? ''
        // Reached only when no column is itself a temperature or a time; then the first filled
        // cell before the actual value says what the row is.
        if (temp === -1 && hold === -1 && label) return said(label, cells[actual] ?? '')
        return {
          ...temperature(cells[temp] ?? '', headers[temp]),
          ...minutes(cells[hold] ?? '', headers[hold]),
        }
      }
    },
    inLine(cells) {
      const at = cells.findIndex(
        cell => SOAK.test(cell) && (TEMPERATURE.test(cell) || TIME.test(cell)) && !OTHER.test(labelOf(cell)),
      )
      if (at === -1) return {}
      const [, label = cells[at]!, value = ''] = /^([^:=]*?)\s*[:=]\s*(.*)$/.exec(cells[at]!) ?? []
      // The rest of the line is kept together, because the actual value can stand in a later
      // field: from "Soak Temp (Required)", "1250 - 1400 °F", "Soak Temp (Actual)", "1330 °F"
      // comes 1330 °F.
      const line = [value, ...cells.slice(at + 1)].filter(Boolean).join('   ')
      const [, met] = new RegExp(`${ACTUAL.source}\\W*(.*)`, 'i').exec(line) ?? []
      const own = met ?? (value || cells[at + 1] || '')
      // "1150 °F ± 25", "600 - 650 °C" and "60 min least" are what was asked for.
      return met === undefined && /±|\d\s*(?:-|–|to)\s*\d|\b(?:max|min(?=\W*(?:min|$)))/i.test(own)
        ? {}
        : said(label, own)
    },
  }
}

const labelOf = (cell: string): string => cell.split(/[:=]/, 1)[0]!

function said(label: string, value: string): Measured {
  if (OTHER.test(label) || !SOAK.test(label)) return {}
  // "Soak: 1150 °F for 1 hour 5 minutes. Heating rate …", "Soak temp / time"
  if (TIME.test(label) === TEMPERATURE.test(label)) {
    // A label that names both or neither leaves it to the value: degrees up to the first C or F,
    // then the time up to a full stop or semicolon. That keeps a heating rate in the next sentence
    // out of the minutes.
    const [, degrees = '', time = ''] = /^(.*?\d\s*°?\s*[CF]\b)(.*?)(?:[.;] |$)/i.exec(value) ?? []
    return { ...temperature(degrees), ...(time && minutes(time)) }
  }
  return TIME.test(label) && !/temp/i.test(label) ? minutes(value, label) : temperature(value, label)
}

/** No soak in °C is as hot as the coolest in °F. */
const HOTTEST_CELSIUS = 850
const COOLEST = 450

/**
 * The unit beside the number comes first, then that of the header, then the size: a bare 1150 is
 * °F, a bare 715 is °C. One number outside 450 to 2200 discards the value.
 */
function temperature(value: string, header = ''): Pick<Measured, 'temp'> {
  const [, written] = /°\s*([CF])\b|\d\s*([CF])\b/i.exec(value) ?? []
  const degrees = (value.replace(/(\d),(?=\d{3})/g, '$1').match(/\d{3,4}(?:\.\d+)?/g) ?? []).map(Number)
  const [least, most] = [Math.min(...degrees), Math.max(...degrees)]
  // The empty case needs its own test: the least of no numbers is Infinity, which passes both
  // limits.
  if (degrees.length === 0 || least < COOLEST || most > 2200) return {}
  const unit = written ?? /(?:°|deg\.?|\()\s*([CF])\b/i.exec(header)?.[1] ?? (least > HOTTEST_CELSIUS ? 'F' : 'C')
  return { temp: `${least === most ? least : `${least}–${most}`} °${unit.toUpperCase()}` }
}

function minutes(value: string, header = ''): Pick<Measured, 'hold'> {
  const text = value.replace(',', '.')
  const [, clockHours, clockMinutes] = /^\s*(\d{1,2}):(\d\d)/.exec(text) ?? []
  const hours = clockHours ?? /(\d+(?:\.\d+)?)\s*h/i.exec(text)?.[1]
  // Minutes come from "1:30", from "10 min", or from two digits behind the hours, as in "1h30".
  const rest =
    clockMinutes ?? /(\d+(?:\.\d+)?)\s*(?:m|['’′])/i.exec(text)?.[1] ?? (hours && /h\w*\W*(\d\d)\b/i.exec(text)?.[1])
  const [alone] = /\d+(?:\.\d+)?/.exec(text) ?? []
  const isInHours = /\bh(?:ou)?rs?\b|\bh\b/i.test(header)
  const isInMinutes = /\bmin/i.test(header)
  // Nothing soaks for two minutes, or for sixty hours.
  const ofOne = isInHours && !isInMinutes ? 60 : isInMinutes || Number(alone) >= 15 ? 1 : Number(alone) <= 8 ? 60 : 0
  // "1 hr 10 min" is 60 + 10 = 70. A lone number takes the unit of its header, so 2.0 under "(Hr)"
  // is 120; without one, 60 is minutes, 2 is hours, and 10 is left out as it could be either.
  const total = hours || rest ? Number(hours ?? 0) * 60 + Number(rest ?? 0) : Number(alone ?? 0) * ofOne
  return total > 0 ? { hold: String(Math.round(total)) } : {}
}
