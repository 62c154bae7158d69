// How programs of this computer write a text that is not Unicode, as Excel does with CSV: in the code page that
// Windows is set to, elsewhere in the one that Windows has for the user's language.
import { execFileSync } from 'node:child_process'

const WESTERN = 'windows-1252'
/** Each with its number in Windows, and the scripts or the languages in Latin letters that it is for. */
const CODE_PAGES: readonly [encoding: string, number: number, writes: string][] = [
  ['windows-874', 874, 'Thai'],
  ['shift_jis', 932, 'Jpan'],
  ['gb18030', 936, 'Hans'],
  ['euc-kr', 949, 'Kore'],
  ['big5', 950, 'Hant'],
  ['windows-1250', 1250, 'bs cs hr hu pl ro sk sl sq sr'],
  ['windows-1251', 1251, 'Cyrl'],
  [WESTERN, 1252, ''],
  ['windows-1253', 1253, 'Grek'],
  ['windows-1254', 1254, 'az tr'],
  ['windows-1255', 1255, 'Hebr'],
  ['windows-1256', 1256, 'Arab'],
  ['windows-1257', 1257, 'et lt lv'],
  ['windows-1258', 1258, 'vi'],
]

let known: string | undefined

export function localEncoding(): string {
  known ??= (process.platform === 'win32' && setInWindows()) || usualFor(Intl.DateTimeFormat().resolvedOptions().locale)
  return known
}

function setInWindows(): string | undefined {
  const place = String.raw`HKLM\SYSTEM\CurrentControlSet\Control\Nls\CodePage`
  try {
    const answer = execFileSync('reg', ['query', place, '/v', 'ACP'], { encoding: 'latin1', windowsHide: true })
    const number = Number(/ACP\s+REG_SZ\s+(\d+)/.exec(answer)?.[1])
    // 65001, Unicode, is not among them: such a text comes from a computer that is set otherwise.
    return CODE_PAGES.find(page => page[1] === number)?.[0]
  } catch {
    // A company can forbid the question.
    return undefined
  }
}

export function usualFor(locale: string): string {
  const { script, language } = new Intl.Locale(locale).maximize()
  const writes = script === 'Latn' ? language : script!
  return CODE_PAGES.find(page => page[2].split(' ').includes(writes))?.[0] ?? WESTERN
}
