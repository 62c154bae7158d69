// Decides which shop spool each weld belongs to. A field weld begins the spool that comes after it.
import type { BomItem, CutPiece } from '../../../papers/isometrics/common/records.ts'
import type { WeldMapDrawing, WeldMapJoint, WeldMapProject, WeldMapSettings } from './records.ts'
import { type NumberedRow, numbered, pad } from './weld-numbers.ts'

export const isField = (kind: string | undefined): boolean => kind === 'FW' || kind === 'FFW'

const spoolName = (
  { spoolPrefix, spoolDigits }: Pick<WeldMapSettings, 'spoolPrefix' | 'spoolDigits'>,
  n: number,
): string => (spoolPrefix || 'SP-') + pad(n, Number(spoolDigits) || 3)

/**
 * Numbers the spools across the package and writes them to the joints: to those of all sheets, or of `onlyIds`.
 * What somebody typed stays. Answers how many spools were written.
 */
export function autoSpool(
  { settings, drawings }: Pick<WeldMapProject, 'settings' | 'drawings'>,
  { onlyIds }: { onlyIds?: string[] } = {},
): number {
  const written = new Set<string>()
  let n = (Number(settings.spoolStart) || 1) - 1
  // A field weld that ends a sheet goes with the first spool of the next sheet of its line.
  let carry: WeldMapDrawing | undefined
  for (const drawing of drawings.filter(({ excluded }) => !excluded)) {
    let open = false
    let hasShop = false
    let openedByField = false
    for (const joint of drawing.joints.filter(joint => !joint.deleted && !(joint.spoolManual && joint.spool))) {
      if (!open) {
        if (!carry || joint.spoolBreak || areApart(carry, drawing)) n++
        carry = undefined
        open = true
      } else if (joint.spoolBreak || (isField(joint.kind) && hasShop)) {
        n++
        hasShop = false
        openedByField = !joint.spoolBreak
      }
      if (!isField(joint.kind)) hasShop = true
      if (onlyIds && !onlyIds.includes(drawing.id)) continue
      joint.spool = spoolName(settings, n)
      written.add(joint.spool)
    }
    carry = open && openedByField && !hasShop ? drawing : undefined
  }
  return written.size
}

/** Whether sheets name lines, and none in common. */
function areApart(one: WeldMapDrawing, other: WeldMapDrawing): boolean {
  const [names, others] = [one, other].map(({ line = '', lineBySize = {} }) =>
    [line, ...Object.values(lineBySize)].map(withoutSizeAndClass).filter(Boolean),
  ) as [string[], string[]]
  return names.length > 0 && others.length > 0 && !names.some(name => others.includes(name))
}

/** P-1001 of 6"-P-1001-A1A: both may change along a line. The class stands behind the number, which is the longest. */
function withoutSizeAndClass(line: string): string {
  const inInches = line.replace(/(?:\d+[\s-]+)?\d+(?:[./]\d+)?\s*["”″]/, '')
  const name = inInches === line ? line.replace(/^(?:DN\s*)?\d{1,3}(?=[\s-])/i, '') : inInches
  const parts = name
    .toUpperCase()
    .split(/[\s-]+/)
    .filter(Boolean)
  const digits = parts.map(part => part.replace(/\D/g, '').length)
  return parts.slice(0, digits.lastIndexOf(Math.max(...digits)) + 1).join('-')
}

/** Numbers the spools anew. What somebody has assigned to a spool of a sheet goes by its new name. */
export function spoolAgain(project: Pick<WeldMapProject, 'settings' | 'drawings'>): number {
  const joints = project.drawings.flatMap<WeldMapJoint>(({ joints }) => joints)
  const before = new Map(joints.map(joint => [joint, joint.spool]))
  const count = autoSpool(project)
  for (const { joints, bomSpool = {}, cutSpool = {} } of project.drawings)
    for (const assigned of [bomSpool, cutSpool])
      for (const [item, spool] of Object.entries(assigned)) {
        const its = joints.filter(joint => !joint.deleted && !isField(joint.kind) && before.get(joint) === spool)
        const [name, other] = new Set(its.map(joint => joint.spool))
        if (name && !other) assigned[item] = name
        else delete assigned[item]
      }
  return count
}

export function clearSpools({ drawings }: Pick<WeldMapProject, 'drawings'>): void {
  for (const joint of drawings.flatMap<WeldMapJoint>(({ joints }) => joints)) {
    delete joint.spool
    delete joint.spoolManual
  }
}

export interface Spool {
  spool: string
  /** In the order of their first weld. */
  drawingIds: string[]
  rows: NumberedRow[]
  /** Ascending. */
  sizes: number[]
  shop: NumberedRow[]
  field: NumberedRow[]
  line: string
  system: string
  material: string
}

/** In the order of the package. */
export function spoolList(project: Pick<WeldMapProject, 'settings' | 'drawings'>, rows = numbered(project)): Spool[] {
  const groups = Map.groupBy(
    rows.filter(({ spool }) => spool),
    ({ spool }) => spool,
  )
  return [...groups].map(([spool, rows]) => {
    const first = (name: 'line' | 'system' | 'material') => rows.find(row => row[name])?.[name] ?? ''
    return {
      spool,
      drawingIds: [...new Set(rows.map(({ drawingId }) => drawingId))],
      rows,
      sizes: sizesOf(rows),
      shop: rows.filter(({ kind }) => !isField(kind)),
      field: rows.filter(({ kind }) => isField(kind)),
      line: first('line'),
      system: first('system'),
      material: first('material'),
    }
  })
}

/** Each size once, ascending. */
export const sizesOf = (rows: Pick<NumberedRow, 'size'>[]): number[] =>
  [...new Set(rows.map(({ size }) => size))].filter(size => size !== '').sort((a, b) => a - b)

/** What is on the sheet's list but assigned to none of its spools has to be confirmed on each. */
export type ToConfirm<Item> = Item & { confirm: boolean }

/** Items of the bill of materials that a spool needs from a sheet. */
export const materialsFor = (drawing: WeldMapDrawing, spool: string, spoolsOnSheet: string[]): ToConfirm<BomItem>[] =>
  itemsFor(drawing.bom, ({ mark }) => drawing.bomSpool?.[mark], spool, spoolsOnSheet)

/** Cut pipe pieces that a spool needs from a sheet. */
export const cutsFor = (drawing: WeldMapDrawing, spool: string, spoolsOnSheet: string[]): ToConfirm<CutPiece>[] =>
  itemsFor(drawing.cuts, ({ piece }) => drawing.cutSpool?.[piece], spool, spoolsOnSheet)

function itemsFor<Item>(
  items: Item[] = [],
  assignedTo: (item: Item) => string | undefined,
  spool: string,
  spoolsOnSheet: string[],
): ToConfirm<Item>[] {
  return items.flatMap(item => {
    const assigned = assignedTo(item)
    // The spool may have another name by now: then nobody has assigned the item.
    const isAssigned = assigned !== undefined && spoolsOnSheet.includes(assigned)
    return isAssigned && assigned !== spool ? [] : [{ ...item, confirm: spoolsOnSheet.length > 1 && !isAssigned }]
  })
}
