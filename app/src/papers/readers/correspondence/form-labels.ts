// Finds labels on forms and letter heads, in any of many wordings and as scans misread them.

/**
 * A value's name with the wordings of its label. A blank in a wording stands for any number of blanks,
 * none included; letters match in either case, and as a scan confuses them: l, I and 1, O and 0.
 */
export type LabelRow<Name extends string = string> = readonly [name: Name, ...wordings: RegExp[]]

interface LabelPlace<Name> {
  /** None for a stop, which ends the value before it and has none. */
  name?: Name
  start: number
  /** Where the value begins. */
  end: number
}

/** A label opens a line or a cell … */
const START = '(?=\\S)(?<=^[^\\S\\n]*|[\\t|][^\\S\\n]*|\\s{3})'
/** … after the number of its block on forms that have them: "5. Description of nonconformance:" … */
const blockNumber = (numbered: boolean) => (numbered ? '(?:[\\dio]{1,2}[.)]?[^\\S\\n]{1,3})?' : '')
/** … and a colon, a "#" or the end of the line closes it, or a full stop, unless a sentence runs on behind it. */
const END = '[^\\S\\n]*(?:\\([^()\\n]{1,30}\\)[^\\S\\n]*)?(?:#:?|:-?|\\.(?=\\s)(?!\\s+\\S+(?: [a-z]{2,}){3})|$)'

/** Where labels stand, in the order of the text. Of several at one place the longest wording holds. */
export function labelPlaces<Name extends string>(
  page: string,
  labels: readonly LabelRow<Name>[],
  stops: readonly RegExp[],
  numbered: boolean,
): LabelPlace<Name>[] {
  const start = blockNumber(numbered)
  const wordings = [
    ...labels.flatMap(([name, ...row]) => row.map(wording => ({ name, source: scannedWording(wording) }))),
    ...stops.map(wording => ({ name: undefined, source: scannedWording(wording) })),
  ].map(({ name, source }) => ({ name, source, pattern: new RegExp(`${start}(${source})${END}\\s*`, 'imy') }))
  const anyLabel = new RegExp(`${START}${start}(?:${wordings.map(({ source }) => source).join('|')})${END}`, 'gim')

  const text = scanned(page)
  const places: LabelPlace<Name>[] = []
  for (let found = anyLabel.exec(text); found; found = anyLabel.exec(text)) {
    let longest = 0
    let place: LabelPlace<Name> = { start: found.index, end: anyLabel.lastIndex }
    for (const { name, pattern } of wordings) {
      pattern.lastIndex = found.index
      const length = pattern.exec(text)?.[1]?.length ?? 0
      if (length <= longest) continue
      longest = length
      place = { name, start: found.index, end: pattern.lastIndex }
    }
    anyLabel.lastIndex = place.end
    // "Subject:   RE: supports" has one label.
    const before = places.at(-1)
    if (!before?.name || before.name !== place.name || before.end !== place.start) places.push(place)
  }
  return places
}

/** Tells whether a cell holds a label and nothing else. */
export function labelTest(
  labels: readonly LabelRow[],
  stops: readonly RegExp[],
  numbered: boolean,
): (cell: string) => boolean {
  const wordings = [...labels.flatMap(([, ...row]) => row), ...stops].map(scannedWording)
  const label = new RegExp(`^${blockNumber(numbered)}(?:${wordings.join('|')})${END}$`, 'i')
  return cell => label.test(scanned(cell))
}

export const scanned = (text: string): string => text.replace(/[lL1]/g, 'i').replaceAll('0', 'o')

export const scannedWording = ({ source }: RegExp): string =>
  source.replaceAll(' ', '\\s*').replace(/l/gi, 'i').replaceAll('\\d', '[\\dio]')
