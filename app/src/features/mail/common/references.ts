// Finds the record that an e-mail is about by its number, however people write it: NCR-003, NCR No. 3, (ncr 03).

/** What a thread belongs to, as far as an e-mail can name it. */
export interface Named {
  /** "NCR-003" */
  ref: string
  /** What people write before the number: "NCR", "RFI". */
  word?: string
}

const BETWEEN = String.raw`[\s\p{Dash}_#/.]`
const NUMBER = `(?:n[or°º]${BETWEEN}*:?${BETWEEN}*)?`

/** Nothing for a reference that no text can hold. */
export function refPattern({ ref, word = '' }: Named): RegExp | undefined {
  const pieces = ref.split(new RegExp(`${BETWEEN}+`, 'u')).filter(Boolean)
  if (pieces.length === 0) return undefined
  const written = pieces.map((piece, at) => {
    const isLast = at === pieces.length - 1
    if (!isLast || !/^\d+$/.test(piece)) return RegExp.escape(piece)
    return `${at > 0 ? NUMBER : ''}0*${piece.replace(/^0+(?=\d)/, '')}`
  })
  const whole = written.join(`${BETWEEN}*`)
  if (/\p{L}/u.test(ref)) return new RegExp(`(?<![a-z0-9])${whole}(?!\\d)`, 'iu')
  // Any text can hold a lone 7: it means a record in brackets or behind the record's kind alone.
  const behind = word && `|(?<![a-z0-9])${RegExp.escape(word)}${BETWEEN}*${NUMBER}${whole}(?!\\d)`
  return new RegExp(`\\[\\s*${whole}\\s*\\]${behind}`, 'iu')
}

/**
 * Finds the records that the first of some texts names that names any: subject, new part, whole text.
 * The longest reference comes first: "ITP-UNIT-001" before a "001" within it.
 */
export function recordFinder<Owner extends Named>(owners: readonly Owner[]): (texts: readonly string[]) => Owner[] {
  const patterns = owners.map(owner => [owner, refPattern(owner)] as const)
  return texts => {
    for (const text of texts) {
      const named = patterns.filter(([, pattern]) => pattern?.test(text)).map(([owner]) => owner)
      if (named.length > 0) return named.sort((a, b) => b.ref.length - a.ref.length)
    }
    return []
  }
}

/** What mail programs of many countries put before the subject of a reply or a forwarded mail… */
const REPLY =
  /^(?:re|fwd?|aw|wg|antw?|doorst|sv|vs|vb|vl|tr|rif|rv|res|enc|odp|pd|ynt|ilt|回复|答复|转发|回覆|轉寄|返信|転送)\s*(?:[[(]\d+[\])])?\s*[:：]\s*/i
/** …and companies before that of a mail from outside. */
const WARNING =
  /^(?:\[\s*(?:ext(?:ern(?:al|e|o)?)?\.?|caution|warning)(?:[ :-]+(?:e-?mail|sender|message))?\s*\]|(?:\*+\s*)?external(?:\s*\*+|\s*:))\s*/i

/** The subject as its first writer gave it. */
export function bareSubject(subject: string): string {
  let bare = subject.trim()
  for (let before = ''; before !== bare; ) {
    before = bare
    bare = bare.replace(REPLY, '').replace(WARNING, '')
  }
  return bare.trim()
}

/** Carries the record's number, so that the client's answer finds its way back. */
export function outSubject(owner: Named | undefined, subject: string, isReply: boolean): string {
  const bare = isReply ? bareSubject(subject) : subject.trim()
  const pattern = owner && refPattern(owner)
  const named = pattern && !pattern.test(bare) ? `[${owner.ref}] ${bare}`.trim() : bare
  return isReply ? `RE: ${named}` : named
}
