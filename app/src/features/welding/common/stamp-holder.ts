// Yards give the stamp of a welder who left to the next one: the tests of one qualify the other for nothing.
import { stampKey } from '../../../trade/typed-values.ts'
import { mayBeOnePerson } from '../../../trade/written-values.ts'
import type { WelderRecord } from './records.ts'

/** Says whose stamp it is in the register, if that is somebody else. */
export function holderOf(
  { stamp, name }: Partial<Pick<WelderRecord, 'stamp' | 'name'>>,
  welders: readonly WelderRecord[],
): string | undefined {
  const holder = welders.find(welder => stampKey(welder.stamp) === stampKey(stamp))
  return holder && name && !mayBeOnePerson(holder.name, name)
    ? `${holder.stamp} is the stamp of ${holder.name}, not of ${name}`
    : undefined
}
