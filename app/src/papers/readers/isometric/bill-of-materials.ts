// Reads the bill of materials of an isometric, and which pipe of it the line is made of.
import { nps } from '../../../trade/pipe-walls.ts'
import { specsIn } from '../../../trade/steel-names.ts'
import { lines } from '../labelled-values.ts'
import { scheduleIn, sizeIn } from '../pipe-callout.ts'

export interface BomItem {
  desc: string
  spec: string
  size: string
  schedule: string
  /** The line that it was read from. */
  line: string
}

/** Every line that names a material. */
export const billOfMaterials = (text: string): BomItem[] =>
  lines(text).flatMap(line => {
    const [spec] = specsIn(line)
    if (!spec) return []
    const schedule = scheduleIn(line) || (/\b(?:STD|XX?S)\b/i.exec(line)?.[0].toUpperCase() ?? '')
    return { desc: descriptionOf(line), spec, size: sizeIn(line).replace(/\s/, '-'), schedule, line: line.trim() }
  })

/** The first that fits. A pipe cap is a cap, and a pipe support no pipe. */
const DESCRIPTIONS: [string, RegExp][] = [
  ['Elbow', /\bELL|ELBOW/i],
  ['Tee', /\bTEE\b/i],
  ['Reducer', /\b(?:RED|REDUCER)\b/i],
  ['Flange', /\bFLANGE(?!D)|\b(?:WN|SO)\b|\bRFWN/i],
  ['Cap', /\bCAP\b/i],
  ['Olet', /OLET\b|\b[WST]OL\b/i],
  ['Coupling', /\bCPLG|COUPLING/i],
  ['Valve', /\bVALVE\b/i],
  ['Pipe', /\bPIPE\b(?!\s*(?:SUPPORT|CLAMP|SHOE|HANGER|GUIDE|SLEEVE|STRAP))/i],
]

export const descriptionOf = (line: string): string => DESCRIPTIONS.find(([, sign]) => sign.test(line))?.[0] ?? 'Item'

/** Bolts and structural steel. */
const NOT_OF_THE_LINE = /^A(?:36|193|194|307|320|325|354|449|453|500|540|563|572|992)\b/

/** The pipe of the line's size, else the first. The schedule of another size says nothing of the line's wall. */
export function pipeFor(size: string, bom: BomItem[]): Pick<BomItem, 'spec' | 'size' | 'schedule'> {
  const pipes = bom.filter(item => item.desc === 'Pipe')
  const items = pipes.length ? pipes : bom.filter(item => !NOT_OF_THE_LINE.test(item.spec))
  const [first] = items
  if (!first) return { spec: '', size: '', schedule: '' }
  const areAlike = items.every(item => !item.size && item.schedule === first.schedule)
  if (!size || areAlike) return first
  return items.find(item => isOfSize(item, size)) ?? { ...first, schedule: '' }
}

/** Without an inch mark a size is known only by its column, which stands behind the description. */
function isOfSize({ size, line }: BomItem, wanted: string): boolean {
  if (size) return nps(size) === nps(wanted)
  const cells = line.split(/\s{2,}/)
  const behind = cells.slice(cells.findIndex(cell => specsIn(cell).length > 0) + 1)
  return behind.some(cell => /^\d[\d /-]*$/.test(cell) && nps(cell) === nps(wanted))
}
