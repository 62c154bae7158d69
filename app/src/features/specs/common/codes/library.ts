// The library of codes and standards with the user's changes, and where a text names its codes and clauses.
import { FACTS, LIBRARY_AS_OF } from './facts.ts'
import { type CodeLibEdits, type CodeLibrary, type CodeRecord, PROVISION_UNITS, type Provision } from './records.ts'

/**
 * Parses the facts once, when the module loads, into codes and provisions that the rest of the
 * program shares. library lays a user's edits over them in new arrays and leaves BUILT_IN as it
 * is. detect and refsIn search a text for the codes and clauses of whichever library they are
 * given, and label writes a provision's code and clause for display.
 */
export const BUILT_IN: CodeLibrary = builtIn()

function builtIn(): CodeLibrary {
  const codes: CodeRecord[] = []
  const provisions: Provision[] = []
  for (const line of FACTS.split('\n').filter(Boolean)) {
    // A cell ends at a blank and a bar, followed by a blank or the end of the line, so an empty
    // last cell is kept and a bar inside a word does not split.
    const cells = line.replace(/^# /, '').split(/ \|(?: |$)/)
    if (line.startsWith('# ')) {
      const [name = '', edition = '', title = '', kind = '', published = '', note = ''] = cells
      codes.push({ id: idOf(name), name, edition, title, kind, published, note })
      continue
    }
    // A provision belongs to the last heading above it, so the facts must start with a "# " line.
    const code = codes.at(-1)!.id
    const [clause = '', title = '', summary = '', topic = '', service = '', value = '', unit = '', source = ''] = cells
    // Repeated clauses are numbered from the second on: "341.3.4", then "341.3.4 (2)". User edits
    // refer to these ids, so a changed order of equal clauses would move an edit to another
    // provision.
    const same = provisions.filter(other => other.code === code && other.clause === clause).length
    provisions.push({
      id: `${code} ${clause}${same ? ` (${same + 1})` : ''}`,
      code,
      clause,
      title,
      summary,
      topic,
      ...(service && { service }),
      value: value === '' ? null : Number(value),
      unit,
      ...(PROVISION_UNITS[topic] && { better: PROVISION_UNITS[topic].better }),
      verified: source !== '',
      check: true,
    })
  }
  return { codes, provisions, asOf: LIBRARY_AS_OF }
}

function idOf(name: string): string {
  // A dot stays only before a digit: "ASME B31.3" becomes "asme-b31.3", while "Div. 1" becomes
  // "div-1".
  return name.toLowerCase().replace(/(?:[^a-z\d.]|\.(?!\d))+/g, '-')
}

export function library({
  codes = {},
  provisions = {},
  added,
  removed = [],
  asOf = '',
}: CodeLibEdits = {}): CodeLibrary {
  const out = new Set(removed)
  const edited = (provision: Provision) => {
    const own = Object.hasOwn(provisions, provision.id) ? provisions[provision.id] : undefined
    // The edit replaces the whole provision, but id and code stay those of the built-in one, so
    // later edits and removals still find it.
    return own ? { ...own, id: provision.id, code: provision.code, edited: true } : provision
  }
  return {
    codes: [...BUILT_IN.codes, ...(added?.codes ?? []).map(code => ({ ...code, custom: true }))].map(code =>
      Object.hasOwn(codes, code.id) ? { ...code, ...codes[code.id] } : code,
    ),
    provisions: [
      ...BUILT_IN.provisions.filter(({ id }) => !out.has(id)).map(edited),
      ...(added?.provisions ?? []).map(provision => ({ ...provision, custom: true })),
    ],
    asOf: asOf > LIBRARY_AS_OF ? asOf : LIBRARY_AS_OF,
  }
}

/** Finds a name as it stands, with any run of blanks for a blank. */
export const patternOf = (name: string): string =>
  name
    .trim()
    .replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
    .replace(/\s+/g, '\\s+')

/** "B31.3", "SNT-TC-1A" and "Section IX" need no publisher before them. */
const PUBLISHER = /^(?:ASME|AWS|ASNT|SSPC|NACE)[\s-]+/

function finderOf({ name, pattern }: CodeRecord): RegExp {
  const own = pattern ?? patternOf(name.replace(PUBLISHER, '')).replace('\\s+Div\\.', ',?\\s+Div(?:\\.|ision)')
  // The guards on both sides keep "B31.3" from matching inside "B31.34" or "AB31.3", yet a full
  // stop after the name is allowed. "49 CFR 192" also finds "49 CFR Part 192".
  return new RegExp(`(?<![\\w.])${own.replace(/(?<=49\\s\+CFR\\s\+)/, '(?:Part\\s+)?')}(?![A-Za-z\\d]|\\.\\d)`, 'gi')
}

/** The codes that a text names, in its order; one may come twice. */
export function detect({ codes }: CodeLibrary, text: string): CodeRecord[] {
  return codes
    .flatMap(code => Array.from(text.matchAll(finderOf(code)), ({ index }) => ({ code, index })))
    .sort((a, b) => a.index - b.index)
    .map(({ code }) => code)
}

/** "ASME B31.3 341.3.4" */
export const label = ({ codes }: CodeLibrary, { code, clause }: Pick<Provision, 'code' | 'clause'>): string =>
  `${codes.find(({ id }) => id === code)?.name ?? ''} ${clause}`.trim()

interface CitedClause {
  clause: string
  prov?: Provision
}

const CLAUSES = /(?<![\w.-])(?:Table\s)?(?:[KM]?\d{3}(?:\.\d+)+|[A-Z]{1,3}-\d{2,3}(?:\.\d+)?)(?:\([a-z\d]+\))*/g

/** The clauses of codes that a text cites: "para. 341.3.4", "QW-322.1", "§ 192.243(d)". */
export const refsIn = ({ provisions }: CodeLibrary, text: string): CitedClause[] =>
  Array.from(new Set(text.match(CLAUSES)), clause => {
    // A citation without its subparagraph still finds one: "341.3.4" matches "341.3.4(a)", but not
    // "341.3.41". The first match in library order is taken.
    const prov = provisions.find(provision => provision.clause === clause || provision.clause.startsWith(`${clause}(`))
    return { clause, ...(prov && { prov }) }
  })
