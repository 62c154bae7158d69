// Where a weld is, as the remarks of its row tell it.
import { wordsInEnglish } from '../other-languages.ts'
import type { PlaceIndex } from '../places.ts'
import type { Log } from '../weld-log.ts'

/** "Dwg. FV-117-04" among the remarks of a weld, where the heading names another one for all */
export const drawingTold = (cells: readonly string[], index: PlaceIndex): string =>
  cells
    .flatMap(
      cell => /^(?:drawing|dwg|iso)\b\.?(?: no\b\.?)? ?:? ?(\S*\d{2}\S*)$/i.exec(wordsInEnglish(cell))?.[1] ?? [],
    )
    .find(name => index.named(name).places.size > 0) ?? ''

/** "AS-016, repaired area 400-520" beside a weld that the drawing of the heading lacks */
export const placesTold = (cells: readonly string[], tokens: readonly string[], { index, has }: Log): string[] =>
  cells
    .flatMap(cell => index.mentions(cell).map(mention => mention.text))
    .filter(place => /\d{3}/.test(place) && tokens.every(token => has(token, [place])))
    .slice(0, 1)

/** "Sht 2, repair at 18-20" among the remarks */
export const sheetTold = (cells: readonly string[]): string =>
  cells.flatMap(cell => /^(?:sheet|sht|sh)\b\.? ?0*(\d{1,2})(?=[,;.]|$)/i.exec(cell)?.[1] ?? [])[0] ?? ''
