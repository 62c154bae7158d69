// How a WPS is named with its revision: "WPS-012 Rev 2".
import type { WpsDocRecord } from './records.ts'

export const withRevision = ({ number, rev }: WpsDocRecord): string => `${number} Rev ${rev || '0'}`
