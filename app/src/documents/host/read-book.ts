// Reads the sheets of a workbook as a person sees them: every value as its displayed text, keyed by its heading.
import { readFileSync } from 'node:fs'
import { read, utils } from '@e965/xlsx'

export interface ReadSheet {
  name: string
  rows: Record<string, string>[]
}

export function readBook(file: string): ReadSheet[] {
  const bytes = readFileSync(file)
  const { SheetNames, Sheets } = /\.csv$/i.test(file)
    ? read(`\ufeff${new TextDecoder().decode(bytes)}`, { type: 'string', raw: true })
    : read(bytes, { cellDates: true })
  return SheetNames.map(name => ({
    name,
    rows: utils.sheet_to_json<Record<string, string>>(Sheets[name]!, { raw: false, defval: '', dateNF: 'yyyy-mm-dd' }),
  }))
}
