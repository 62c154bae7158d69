// Certificates of mills, and those of people.
import { namesAbroad } from '../../../trade/languages/in-english.ts'
import { count, follows, type Paper } from './paper.ts'

const MILL_TEST =
  /MILL TEST|MATERIAL TEST REPORT|MATERIAL CERTIFICATION|INSPECTION CERTIFICATE|QUALITY CERTIFICATE|EN\s*10204/
const HEAT = new RegExp(
  String.raw`\b(?:(?:HEAT|MELT)\b|(?:CAST|FURNACE) (?:NO|NUMBER|#))|^CAST {2}|(?<!\p{L})(?:${namesAbroad('heat')})(?:N[RO]|NUMMER|NANALYSE)?(?!\p{L})|炉号|溶番|鋼番`,
  'imu',
)

export const isOfHeat = (text: string): boolean => MILL_TEST.test(text) && HEAT.test(text)

/** A leaflet on certificates names no heat, and gives no figures. */
export const isMillTest = (text: string): boolean =>
  /MILL TEST (?:REPORT|CERTIFICATE)(?!S? \p{L}+ )/u.test(text) ||
  ((MILL_TEST.test(text) || STEEL_TESTS.every(test => test.test(text))) &&
    HEAT.test(text) &&
    count(text, FIGURE) >= 4) ||
  (FILLER_LOT.every(word => word.test(text)) && count(text, FIGURE) >= 4)

/** What a mill that writes no more than "Test report" on top tells of its steel. */
const STEEL_TESTS = [/\b(?:LADLE|HEAT|CHECK|PRODUCT|CHEMICAL) ANALYSIS\b/, /\bYIELD\b/, /\bTENSILE\b/]

/** The certificate of a lot of electrodes also tells of the radiograph of their test weld. */
const FILLER_LOT = [
  /\bAWS ?A ?5\.\d|\bSFA[- ]?5\.|\bE(?:R|C)?\d{2,4}\w*-\w+/,
  /\b(?:LOT|BATCH|HEAT) ?(?:NO\b|NUMBER|NR\b|#|:)/,
  /\bMN\b|\bMANGANESE\b/,
  /\bSI\b|\bSILICON\b/,
]

const FIGURE = /(?<![\d.,])(?:0?[.,]\d{2,4}|(?!(?:19|20)\d\d\b|10204)\d{3,6})(?![\d.,])/g

/** Also a mill's own list, without a title. */
export const namesHeats = ({ text, lines }: Paper): boolean =>
  isMillTest(text) ||
  (/\bMTR\b/.test(text) && HEAT.test(text)) ||
  ((/HEAT/.test(text) || HEAT.test(text)) &&
    (/YIELD|TENSILE/.test(text) || lines.some(line => follows(line, /\bC\b/, /\bMN\b/))))

/** A person's certificate or card is as short, but is of no steel. */
export const isPersonCertificate = ({ text }: Paper): boolean =>
  text.length < 2500 &&
  !MILL_TEST.test(text) &&
  /CERTIF(?:Y|IED|ICATE|ICATION)/.test(text) &&
  /INSPECTOR|LEVEL\s*(?:I{1,3}|[123])\b|TECHNICIAN|ISO 9712|\b(?:AWS|API)\b|NACE|AMPP|AMERICAN CONCRETE|SNT-TC-1A/.test(
    text,
  )
