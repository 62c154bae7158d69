// Draws isometrics in many house styles, with their joints, for `npm run score-isometrics`:
//   node tools/draw-isometrics.ts FOLDER [SHEETS OF EACH STYLE]
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { drawnSheet } from '../app/src/papers/isometrics/testing/drawn-sheet.ts'
import { HOUSE_STYLES } from '../app/src/papers/isometrics/testing/house-styles.ts'

const [folder, sheets = '4'] = process.argv.slice(2)
if (!folder) {
  console.error('node tools/draw-isometrics.ts FOLDER [SHEETS OF EACH STYLE]')
  process.exit(2)
}
mkdirSync(folder, { recursive: true })
for (const style of HOUSE_STYLES) {
  for (let seed = 1; seed <= Number(sheets); seed++) {
    const { bytes, ...facts } = await drawnSheet(style, seed)
    const file = join(folder, `${style.name}-${seed}`)
    writeFileSync(`${file}.pdf`, bytes)
    writeFileSync(`${file}.json`, JSON.stringify(facts, null, 1))
  }
}
