// Reads which alloy a material identification found, and which one the report asks for.
import type { MeasurementReader } from './measured.ts'

/**
 * A bare "Material" or "Mat'l grade" also names the alloy asked for, but only as the whole label.
 */
const SPECIFIED =
  /\b(?:specif\w*|spec|req\w*|nominal|design\w*|ordered|expected|soll|as per)\b|^(?:base )?(?:material|mat['’]?l)\b\.?(?: (?:grade|spec\w*|type))?$/i
const FOUND = /\b(?:found|identif\w*|actual|detected|observed|verified|analy[sz]ed|measured|confirmed|ist)\b/i
const ALLOY = /\b(?:alloy|grade|material|mat['’]?l|match)\b/i
const OTHER = /\b(?:no|number|qual\w*|%|result|cert\w*|heat|class|drawing|dwg|iso|line|weld|joint)\b|accept|reject/i

/** Not "Yes", "OK" or a figure: "316L", "1.25Cr-0.5Mo", "Carbon steel". */
const isAlloy = (text: string): boolean =>
  (/\d/.test(text) && !/^\d{0,2}(?:[.,]\d{0,3})?\s*%?$/.test(text)) ||
  /steel|inconel|monel|hastelloy|duplex/i.test(text)

export function alloysFound(): MeasurementReader {
  return {
    inRow(headers, weld) {
      const all = headers
        .keys()
        .filter(index => index !== weld && !OTHER.test(headers[index]!))
        .toArray()
      // A heading with words of both kinds counts as found. Without a match the index is -1, which
      // reads as an empty cell and adds no field.
      const specified = all.find(index => SPECIFIED.test(headers[index]!) && !FOUND.test(headers[index]!)) ?? -1
      const others = all.filter(index => index !== specified)
      // Every heading is tried for `FOUND` before any for `ALLOY`: of "Material", "Alloy",
      // "Actual", the first is specified and "Actual" is found. Index 0 is valid, hence the
      // comparison with `undefined`.
      const found =
        [FOUND, ALLOY]
          .map(name => others.find(index => name.test(headers[index]!)))
          .find(index => index !== undefined) ?? -1
      return cells => {
        const [alloy = '', asked = ''] = [cells[found], cells[specified]]
        return { ...(isAlloy(alloy) && { readings: alloy }), ...(isAlloy(asked) && { specified: asked }) }
      }
    },
    inLine(cells) {
      for (const [at, cell] of cells.entries()) {
        // "Material: 316L" is split at the colon; a cell without one is itself the label, and the
        // next cell its value.
        const [, label = cell, value = cells[at + 1] ?? ''] = /^([^:=]*?)\s*[:=]\s*(.+)$/.exec(cell) ?? []
        if (!ALLOY.test(label) || !isAlloy(value)) continue
        // The first match ends the search, and a label without a word of finding counts as
        // specified.
        return FOUND.test(label) ? { readings: value } : { specified: value }
      }
      return {}
    },
  }
}
