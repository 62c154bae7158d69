// The order of findings: what endangers the plant stands first.
import type { QcFlag, Severity } from './records.ts'

const SEVERITIES: Severity[] = ['critical', 'high', 'medium', 'info']

/** Within one severity the order stays as it is. */
export const mostSevereFirst = (flags: readonly QcFlag[]): QcFlag[] =>
  SEVERITIES.flatMap(severity => flags.filter(flag => flag.severity === severity))
