// The codes that procedures and welders are qualified to, and what each calls its papers.

export type CodeId = 'asme' | 'd11' | 'api1104'

export interface Code {
  id: CodeId
  name: string
  short: string
  wps: string
  pqr: string
  wpq: string
}

export const CODES: Record<CodeId, Code> = {
  asme: { id: 'asme', name: 'ASME Section IX', short: 'ASME IX', wps: 'QW-482', pqr: 'QW-483', wpq: 'QW-484' },
  d11: {
    id: 'd11',
    name: 'AWS D1.1 Structural Welding Code — Steel',
    short: 'AWS D1.1',
    wps: 'Annex J WPS',
    pqr: 'Annex J PQR',
    wpq: 'Annex J WPQ',
  },
  api1104: {
    id: 'api1104',
    name: 'API 1104 Welding of Pipelines and Related Facilities',
    short: 'API 1104',
    wps: 'Procedure specification',
    pqr: 'Procedure qualification record',
    wpq: 'Welder qualification record',
  },
}

/** A record without a code that we know is taken as ASME. */
export const codeOf = ({ code }: { code?: string }): Code => CODES[code as CodeId] ?? CODES.asme

export const PROCESSES = ['GTAW', 'SMAW', 'GMAW', 'FCAW', 'SAW'] as const
