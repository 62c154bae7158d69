// Tells letters, printed e-mails, transmittals, requests for information (RFI) and technical queries (TQ) apart.

export type LetterKind = 'Email' | 'Transmittal' | 'RFI' | 'TQ' | 'Letter'

/** A salutation ends the head; in a reply's subject "RFI" names another document, not this one. */
export function letterKind(text: string): LetterKind {
  if (isEmail(text)) return 'Email'
  const lines = text.split('\n', 10)
  const salutation = lines.findIndex(line => /^\s*dear\b/i.test(line))
  const top = lines
    .slice(0, salutation < 0 ? undefined : salutation)
    .filter(line => !/\b(?:reply|response|answer)\s+to\b/i.test(line))
  const title = top.map(line => line.replace(/\b(?:subject|re|regarding|your\s+ref\w*)\s*[.:].*/i, '')).join(' ')
  if (/\btransmittal\b|\bsubmittal (?:return|review|cover|form)\b/i.test(title)) return 'Transmittal'
  if (/\brfi\b/i.test(title) || /request\s+for\s+information/i.test(top.join(' '))) return 'RFI'
  if (/\btq\b/i.test(title) || /(?:technical|site)\s+query/i.test(top.join(' '))) return 'TQ'
  return 'Letter'
}

function isEmail(text: string): boolean {
  const from = text.search(/^[^\S\n]*From:/im)
  const hasSender = /^[^\S\n]*From:.*[@<]/im.test(text) || /^[^\S\n]*Sent:\s/im.test(text)
  return hasSender && /^[^\S\n]*Subject:/im.test(text) && from < 600
}
