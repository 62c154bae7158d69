// Finds the sheet that a report is about when it names the drawing alone, and each sheet has a weld 1.
import { placeOf, withoutSpool } from './drawing-names.ts'
import type { Finding } from './findings.ts'
import { type KnownWeld, weldFinder } from './known-welds.ts'
import { placeReader } from './places.ts'

type OnSheet = Pick<Finding, 'token' | 'weld' | 'drawing' | 'part'>

/** "Line 1022" over the welds 1 to 8: the one of its sheets that has all of them. */
export function onOneSheet<Named extends OnSheet>(findings: readonly Named[], known: readonly KnownWeld[]): Named[] {
  const finders = new Map<string, ReturnType<typeof weldFinder> | undefined>()
  // Spool A and spool B may each have a sheet.
  const partOf = ({ drawing = '', part = '' }: OnSheet) => `${drawing}|${part}`
  for (const [part, named] of Map.groupBy(findings, partOf)) {
    const [{ drawing = '' }] = named as [Named]
    if (drawing && named.some(({ weld }) => !weld)) finders.set(part, finderOnSheet(drawing, named, known))
  }
  return findings.map(one => ({ ...one, weld: one.weld ?? finders.get(partOf(one))?.(one.token) }))
}

const SEVERAL = /&|\s(?:and|to|thru|und|bis|et|y|e|en|i|a|og|och)\s/i

function finderOnSheet(drawing: string, named: readonly OnSheet[], known: readonly KnownWeld[]) {
  const { placesIn } = placeReader(known)
  const [places = new Set(), ...others] = drawing.split(', ').map(name => placesIn(name))
  // "IS01 and IS02"
  if (SEVERAL.test(drawing) || others.some(other => other && places.isDisjointFrom(other))) return undefined
  const sheets = Map.groupBy(
    known.filter(weld => places.has(placeOf(weld))),
    weld => withoutSpool(placeOf(weld)),
  )
  const finders = Array.from(sheets.values(), welds => weldFinder(welds))
  const [only, other] = finders.filter(find => named.every(({ token }) => find(token)))
  return other ? undefined : only
}
