// Mends what scanning does to words in capitals: "QUALlFlCATlON REC0RD", "lNSPECTION", "RAD1OGRAPHY".

const SIGNS: Record<string, string> = { 0: 'O', 1: 'I', l: 'I' }

/** For telling words apart, not for numbers: those of welds and heats may mix digits and capitals. */
export const withoutScanErrors = (text: string): string =>
  text.replace(/(?<=[A-Z])[0l](?=[A-Z])|(?<=[A-Z]{2})1(?=[A-Z]{2})|(?<!\w)[0l](?=[A-Z]{4})/g, sign => SIGNS[sign]!)

/** In a column of "E2" and "E3", "El" is E1: where the others have digits, letters that look like them are some. */
export function withLikeDigits(rows: readonly string[][]): string[][] {
  const names = rows.map(row => row.map(cell => /^([A-Z]{1,4}-?)\d+$/.exec(cell)?.[1]))
  const prefixes = (names[0] ?? []).map((_, column) => new Set(names.map(row => row[column]).filter(Boolean)))
  return rows.map(row =>
    row.map((cell, column) => {
      const [, prefix = '', number = ''] = /^([A-Z]{1,4}?-?)([\dlIO|]+)$/.exec(cell) ?? []
      return prefixes[column]?.has(prefix) ? prefix + number.replace(/[lI|]/g, '1').replaceAll('O', '0') : cell
    }),
  )
}
