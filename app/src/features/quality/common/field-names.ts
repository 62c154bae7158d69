// Fields and values of records in words, for readers who know the forms and not the data file.

/** Parts of field names that are no words. */
const WORDS: Record<string, string> = {
  ...{ nde: 'NDE', wps: 'WPS', pqr: 'PQR', wpq: 'WPQ', itp: 'ITP', pwht: 'PWHT', pmi: 'PMI', po: 'PO', od: 'OD' },
  ...{ iso: 'isometric', gps: 'GPS', ht: 'hardness', ncr: 'NCR', hyd: 'hydrogen', id: 'ID', qc: 'QC', tpi: 'TPI' },
  ...{ doc: 'document', docs: 'documents', cert: 'certificate', certs: 'certificates', cal: 'calibration', no: 'no.' },
  ...{ pct: 'percent', thk: 'thickness', dia: 'diameter', qty: 'quantity', req: 'required', min: 'min.', max: 'max.' },
  ...{
    quals: 'qualifications',
    qual: 'qualified',
    cls: 'class',
    equip: 'instrument',
    tech: 'technician',
    cont: 'continuity',
  },
  ...{ rev: 'revision', revs: 'revisions', ref: 'no.', desc: 'description', exams: 'further NDE' },
  ...{ sig: 'signature', sigs: 'signatures' },
  ...{ sys: 'system', chem: 'chemistry', ys: 'yield strength', ts: 'tensile strength', nos: 'numbers', hrs: 'hours' },
}

/** Names that say nothing, taken apart. */
const WHOLE: Record<string, string> = {
  ...{
    pNo: 'P-No',
    pNos: 'P-Nos',
    fNo: 'F-No',
    aNo: 'A-No',
    sigIds: 'signatures',
    fitUp: 'fit-up',
    fails: 'wrong PINs',
  },
  ...{ fitUpDate: 'fit-up date', fitUpReason: 'fit-up reject reason', visualReason: 'visual reject reason' },
  ...{
    fitUpBy: 'fit-up by',
    progressiveOf: 'selected for the reject of',
    ndeTier: 'NDE selection',
    mc: 'mechanical completion',
  },
  ...{
    ho: 'handover',
    mcVoided: 'withdrawn certificates',
    ndeHistory: 'earlier NDE results',
    statusLog: 'earlier statuses',
  },
}

/** "fillerLots" as "filler lots". What is no name of a field stays as it is. */
export function fieldInWords(key: string): string {
  if (WHOLE[key]) return WHOLE[key]
  if (!/^[a-z]+(?:[A-Z\d][a-z\d]*)*$/.test(key)) return key
  const words = key.replace(/([A-Z]|\d+)/g, ' $1').toLowerCase()
  return words
    .split(' ')
    .map(word => WORDS[word] ?? word)
    .join(' ')
}

export const capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1)

/** Lists and what they hold in words: "method RT, result Reject; method PT, result Accept". Blanks are left out. */
export function valueInWords(value: unknown, nameOf: (id: string) => string): string {
  if (typeof value === 'boolean') return value ? 'yes' : 'no'
  if (typeof value === 'string') return nameOf(value)
  if (typeof value !== 'object' || value === null) return String(value ?? '')
  const text = (part: unknown) => valueInWords(part, nameOf)
  if (Array.isArray(value))
    return value
      .map(text)
      .filter(Boolean)
      .join(value.some(part => typeof part === 'object') ? '; ' : ', ')
  return Object.entries(value)
    .filter(([key]) => key !== 'id')
    .map(([key, part]) => [key, text(part)])
    .flatMap(([key = '', said]) => (said ? `${fieldInWords(key)} ${said}` : []))
    .join(', ')
}
