// What can carry a label with a QR code, and what stands on it.

import { addTo } from '../../../base/kernel/common/groups.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { withInchMark } from '../../../trade/measures.ts'
import { type SizeUnit, sizeText } from '../../../trade/pipe-sizes.ts'
import { type FlangeJointRecord, torqueText } from '../../flange-joints/common/records.ts'
import type { EquipmentRecord } from '../../instruments/common/records.ts'
import { fieldLink, spCode, weldLinks } from '../../spools/common/field-link.ts'
import type { SpoolRecord } from '../../spools/common/records.ts'
import { drawingsOf, spoolKeys, weldsBySpool } from '../../spools/common/spool-welds.ts'
import type { TestPackRecord } from '../../test-packs/common/records.ts'
import { drawingText } from '../../welding/common/named-weld.ts'
import type { WeldRecord } from '../../welding/common/records.ts'

export interface LabelItem {
  /** What its code says. */
  code: string
  /**
   * The bold line: the number or tag by which people know the item.
   */
  big: string
  /**
   * The finer line below, which may be empty.
   */
  small: string
}

/** Of the open project; the equipment belongs to the company. */
export interface Labelled {
  welds: readonly WeldRecord[]
  spools: readonly SpoolRecord[]
  testPacks: readonly TestPackRecord[]
  joints: readonly FlangeJointRecord[]
  equipment: readonly EquipmentRecord[]
  /** In which the sizes of pipe stand on the labels; NPS without it. */
  sizeUnit?: SizeUnit
}

/**
 * One choice on the labels screen. The matching is passed in, so a kind decides just which of its
 * texts the filter looks at.
 */
interface LabelKind {
  name: string
  /** Those that the filter finds by one of their texts. */
  items: (records: Labelled, isWanted: (...texts: (string | undefined)[]) => boolean) => LabelItem[]
}

/**
 * Drops empty, false and undefined parts before joining, so that a missing drawing or system
 * leaves no stray dot.
 */
const line = (...parts: (string | false | undefined)[]): string => parts.filter(Boolean).join(' · ')
const inches = (size: string | undefined): string => withInchMark(size).replace('"', '″')

/**
 * With satisfies, each entry is checked against LabelKind while the keys stay literal, and
 * LabelKey is taken from them. The chips on the screen are drawn from these entries too, in this
 * order.
 */
export const LABEL_KINDS = {
  welds: {
    name: 'Welds',
    // The filter also looks at the spool, though the label of a weld doesn't print it.
    items({ welds, sizeUnit }, isWanted) {
      // Made from all welds before the filter runs. Whether a code needs its sheet depends on the
      // other welds, so a filtered list must give a weld the same code as the full one.
      const linkOf = weldLinks(welds)
      return welds
        .filter(({ weldNo, drawing, system, spool }) => isWanted(weldNo, drawing, system, spool))
        .map(weld => ({
          code: linkOf(weld),
          big: weld.weldNo ?? '',
          // Each sheet or spool may have a weld 1.
          small: line(drawingText(weld), sizeText(weld, sizeUnit), weld.system),
        }))
    },
  },
  spools: { name: 'Spools', items: spoolLabels },
  packs: {
    name: 'Test packs',
    items: ({ testPacks }, isWanted) =>
      testPacks
        .filter(({ number, system }) => isWanted(number, system))
        .map(({ number, system, type }) => ({
          code: fieldLink('pack', number),
          big: number,
          small: line(system, type),
        })),
  },
  joints: {
    name: 'Flange joints',
    items: ({ joints }, isWanted) =>
      joints
        .filter(({ tag, drawing }) => isWanted(tag, drawing))
        .map(joint => {
          const { tag, drawing, size, rating } = joint
          // Size and rating form one part, such as 4″ 300, and either may be missing.
          const flange = [inches(size), rating].filter(Boolean).join(' ')
          return { code: fieldLink('joint', tag), big: tag, small: line(drawing, flange, torqueText(joint)) }
        }),
  },
  equipment: {
    name: 'Equipment',
    // An empty calibration date stays empty and is dropped by line, so no label ends in a bare
    // "cal due".
    items: ({ equipment }, isWanted) =>
      equipment
        .filter(({ number, type }) => isWanted(number, type))
        .map(({ number, type, calDue }) => ({
          code: fieldLink('equipment', number),
          big: number,
          small: line(type, calDue && `cal due ${calDue}`),
        })),
  },
} satisfies Record<string, LabelKind>

export type LabelKey = keyof typeof LABEL_KINDS

export function labelItems(kind: LabelKey, filter: string, records: Labelled): LabelItem[] {
  // Filter and texts both go through nameKey before they are compared, so " iso-3 " finds ISO-3.
  // An empty filter takes every record.
  const wanted = nameKey(filter)
  return LABEL_KINDS[kind].items(records, (...texts) => !wanted || texts.some(text => nameKey(text).includes(wanted)))
}

/** Every spool that the weld log names, as it writes it, and those that were added by hand. */
function spoolLabels(
  { welds, spools }: Labelled,
  isWanted: (...texts: (string | undefined)[]) => boolean,
): LabelItem[] {
  // The same key function serves records and welds, which is what brings a record together with
  // its welds.
  const keyOf = spoolKeys(welds)
  // Of two records with the same key, the later one stays in the map and gives the drawing and the
  // code.
  const records = new Map(spools.map(spool => [keyOf(spool), spool]))
  const logged = weldsBySpool(welds, keyOf)
  const labels = [...logged].flatMap(([key, own]) => {
    // One key may cover several spellings, as SP-1 and sp-1. Each gets a label of its own that
    // reads as the log does, while the code is made from the whole group and is the same on all of
    // them.
    const names = new Map<string, WeldRecord[]>()
    for (const weld of own) addTo(names, weld.spool!, weld)
    // Without a record, the spelling of the first weld stands in and the drawing is left to the
    // welds: SP-2 on ISO-3 gives sp=ISO-3~SP-2.
    const spool = records.get(key) ?? { spoolNo: own[0]!.spool!, drawing: '' }
    // One weld that fits the filter is enough to keep a spelling. The system printed is that of
    // its first weld, whichever weld fitted.
    return [...names]
      .filter(([name, named]) => named.some(({ drawing, system }) => isWanted(name, drawing, system)))
      .map(([name, named]) => ({
        code: spCode(spool, own),
        big: name.trim(),
        small: line(spool.drawing || drawingsOf(named), named[0]!.system),
      }))
  })
  // These have no welds to lend a drawing, so the code has just what the record says: SP-7 without
  // a drawing gets nothing before the ~.
  const byHand = spools
    .filter(spool => !logged.has(keyOf(spool)) && isWanted(spool.spoolNo, spool.drawing, spool.system))
    .map(spool => ({ code: spCode(spool, []), big: spool.spoolNo, small: line(spool.drawing, spool.system) }))
  return [...labels, ...byHand]
}
