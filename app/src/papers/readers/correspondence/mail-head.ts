// Mail programs print the head of an e-mail in their own ways; written out, all read "From: …", "Date: …", "Subject: …".

const SENDER = String.raw`([^\n@<]{0,80}<?[\w.+'-]{1,64}@[\w.-]{1,120}>?)`

const HEADS = [
  // From a browser: the subject, "2 messages", and the sender beside the day.
  new RegExp(String.raw`^([^\n]+)\n+\d+ messages?\n+${SENDER} {3,}([^\n]+)$`, 'm'),
  // "From   Jane Roe <…>" over "Date   Tue 5/12/2026", the subject above.
  new RegExp(String.raw`^([^\n]+)\n+From:? +${SENDER}\n+(?:Date|Sent):? +([^\n]+)$(?![^]{0,400}^Subject:)`, 'm'),
]

const HEAD_ENDS = 1500

/** German, French, Spanish, Italian, Dutch and Polish programs name the lines of a head in their own language. */
const FOREIGN: [RegExp, string][] = [
  [/^\s*(?:Von|De|Da|Van|Od) ?:/m, 'From:'],
  [/^\s*(?:Gesendet|Datum|Envoyé|Date|Enviado(?: el)?|Fecha|Inviato|Data|Verzonden|Wysłano) ?:/m, 'Sent:'],
  [/^\s*(?:An|À|Para|A|Aan|Do) ?:/m, 'To:'],
  [/^\s*(?:Betreff|Objet|Asunto|Assunto|Oggetto|Onderwerp|Temat) ?:/m, 'Subject:'],
]

const inEnglish = (top: string): string =>
  FOREIGN.every(([label]) => label.test(top))
    ? FOREIGN.reduce((head, [label, english]) => head.replace(label, `\n${english}`), top)
    : top

export function withMailHead(written: string): string {
  const text = inEnglish(written.slice(0, HEAD_ENDS)) + written.slice(HEAD_ENDS)
  const top = text.slice(0, HEAD_ENDS)
  const found = HEADS.map(head => head.exec(top)).find(Boolean)
  if (!found) return text
  const [head, subject, sender, day] = found
  return `From: ${sender}\nDate: ${day}\nSubject: ${subject}${text.slice(found.index + head.length)}`
}
