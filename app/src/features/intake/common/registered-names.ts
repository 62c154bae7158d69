// Logs write the names of welders and procedures in ways of their own: they become those of the registers.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { renamed, stampKey, stamps, stampsForNames, weldersOf } from '../../../trade/typed-values.ts'
import type { WelderRecord, WeldRecord } from '../../welding/common/records.ts'
import { plainName } from '../../welding/common/weld-identity.ts'

/** "t11, Pete Miller" becomes T-11/T-2. */
export function registeredWelders(register: readonly Pick<WelderRecord, 'stamp' | 'name'>[] = []) {
  const inStamps = stampsForNames(register)
  const stampOf = registeredName(register.map(({ stamp }) => stamp))
  // A name that is not in the register is one unknown welder, not two.
  const joined = (part: string) => (/\d/.test(part) ? part : stampKey(part))
  return (written: string): string => {
    const welders = weldersOf(renamed(inStamps(written.replace(/\band\b/gi, ',')), joined))
    return [...new Set(welders.map(stampOf).map(stampKey))].join('/')
  }
}

/** The register with the welders of the log that it lacks: the next log may write RV2 for RV-2. */
export function withWeldersOf(
  welds: readonly Pick<WeldRecord, 'welders'>[],
  register: readonly Pick<WelderRecord, 'stamp' | 'name'>[] = [],
): readonly Pick<WelderRecord, 'stamp' | 'name'>[] {
  const known = new Set(register.map(({ stamp }) => withoutZeros(stamp)))
  const isOther = (stamp: string) => /\d/.test(stamp) && !known.has(withoutZeros(stamp))
  const others = [...new Set(welds.flatMap(stamps))].filter(isOther)
  return [...register, ...others.map(stamp => ({ stamp, name: '' }))]
}

/** Excel takes the stamp 07 for the number 7. */
const withoutZeros = (name: string): string => plainName(name).replace(/(?<!\d)0+(?=\d)/g, '')

/** "T11" in a log is the welder T-11 of the register, unless it has a T11 as well. */
export function registeredName(names: readonly string[] = []): (written: string) => string {
  const known = new Set(names.map(nameKey))
  const alike = Map.groupBy(names, withoutZeros)
  return written => {
    // "HW-12 Rev. 1" is HW-12, unless the register has each revision.
    const [only, other] = alike.get(withoutZeros(written)) ?? alike.get(withoutZeros(partedRevision(written)[0])) ?? []
    return !only || other || known.has(nameKey(written)) ? written : only
  }
}

/** "HW-12 Rev. 1" is the number HW-12 and the revision 1. */
export function partedRevision(number: string): [number: string, revision: string] {
  const [suffix = '', revision = ''] =
    /(?:[\s,/(-]+rev(?:ision)?[\s.]*(?:no[\s.]*)?|\sR(?=\d))([\dA-Z]{1,2})\)?$/i.exec(number) ?? []
  return [number.slice(0, number.length - suffix.length), revision]
}
