// What a reply says itself, without the older messages that mail programs put below, above or between its lines.

/** How the lines of a mail's head begin, in the languages of the usual mail programs. */
const FROM =
  'From|Von|De|Da|Van|Fra|Från|Lähettäjä|Od|Feladó|Odesílatel|Expeditor|De la|Kimden|Από|От|Від|发件人|發件人|寄件者|差出人|보낸 사람'
const OTHERS =
  'Sent|Date|To|Cc|Subject|Reply-To|Gesendet|Datum|An|Betreff|Envoyé|À|Objet|Enviado(?: el| em)?|Fecha|Para|Asunto|Assunto|Data|Inviato|A|Oggetto|Verzonden|Aan|Onderwerp|Sendt|Til|Emne|Dato|Skickat|Till|Ämne|Lähetetty|Vastaanottaja|Aihe|Wysłano|Do|Temat|Odesláno|Komu|Předmět|Küldve|Címzett|Tárgy|Gönderildi|Tarih|Kime|Konu|Στάλθηκε|Προς|Θέμα|Отправлено|Дата|Кому|Тема|发送时间|日期|收件人|抄送|主题|寄件日期|收件者|主旨|送信日時|宛先|件名|날짜|받는 사람|제목'

/** Some programs write the labels in bold, and French ones a blank before the colon. */
const label = (words: string) => new RegExp(String.raw`^[*_]{0,2}(?:${words})[*_]{0,2}\s?[:：]`, 'i')
const FROM_LINE = label(FROM)
const OTHER_LINE = label(OTHERS)
const TIME_LINE = label('Gesendet|Sent|Date|Datum')
const HEAD_LINE = label(`${FROM}|${OTHERS}`)

const SEPARATOR = /^-{2,}\s*[^\s-].{0,60}?\s*-{2,}$/
const ORIGINAL = /original|forwarded|ursprüngliche|weitergeleitet|原始/i
const RULE = /^_{5,}$/
/** "Begin forwarded message:" */
const FORWARDED =
  /^.{0,30}(?:forwarded message|weitergeleiteten Nachricht|message (?:transféré|réexpédié)|mensaje reenviado|messaggio inoltrato|doorgestuurd bericht|mensagem reencaminhada)\s?:$/i
const PHONE = /^(?:Sent from my |Get Outlook for |Von meinem .{1,40} gesendet|Envoyé de mon )/i
/** "On 3 May 2026, Ann wrote:" above text that is quoted without marks. */
const ATTRIBUTION =
  /^(?:On|Le|Am|El|Il|Em|Op|Den|På|W dniu) .{6,200}(?:wrote|a écrit|schrieb(?:\s.{1,100})?|escribió|ha scritto|escreveu|geschreven|skrev|napisała?)\s?:$/i
const HAS_DATE = /\b\d{4}\b|\d{4}年|\b\d{1,2}[./-]\d{1,2}\b|\b\d{1,2}:\d\d\b/

export function newPart(text: string): string {
  const all = text
    .replace(/\r\n?/g, '\n')
    .split('\n')
    .map(line => line.trimEnd())
  const lines = all.slice(headOnTop(all))
  const written = withoutQuotes(lines.slice(0, endOf(lines)))
  const last = written.findLastIndex(line => line.trim())
  if (last >= 0 && PHONE.test(written[last]!.trim())) written.length = last
  const isEmpty = written.every(line => !line.trim() || FORWARDED.test(line.trim()))
  return (isEmpty ? all : written)
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}

/** The lines from `at` on that say something, trimmed. */
function* wordsFrom(lines: readonly string[], at: number): Generator<string> {
  for (; at < lines.length; at++) {
    const line = lines[at]!.trim()
    if (line) yield line
  }
}

/** The sender, with more of a mail's head in the next four lines. Some programs write the time first. */
function isHead(lines: readonly string[], at: number): boolean {
  const line = lines[at]!.trim()
  const next = wordsFrom(lines, at + 1)
  if (TIME_LINE.test(line)) return FROM_LINE.test(next.next().value ?? '')
  return FROM_LINE.test(line) && next.take(4).some(words => OTHER_LINE.test(words))
}

function isAboveHead(lines: readonly string[], at: number): boolean {
  const next = nextWritten(lines, at + 1)
  return next !== undefined && (isHead(lines, next) || isForwardedHead(lines, next))
}

/** Thunderbird begins it with the subject; without a separator above, such lines could be anything. */
const isForwardedHead = (lines: readonly string[], at: number): boolean =>
  OTHER_LINE.test(lines[at]!.trim()) &&
  wordsFrom(lines, at + 1)
    .take(4)
    .some(next => FROM_LINE.test(next))

function nextWritten(lines: readonly string[], from: number): number | undefined {
  for (let at = from; at < lines.length; at++) if (lines[at]!.trim()) return at
  return undefined
}

function isSeparator(lines: readonly string[], at: number): boolean {
  const line = lines[at]!.trim()
  if (SEPARATOR.test(line) && ORIGINAL.test(line)) return true
  return (SEPARATOR.test(line) || FORWARDED.test(line)) && isAboveHead(lines, at)
}

/** Where a mail that was forwarded without a word begins to speak: below its head. */
function headOnTop(lines: readonly string[]): number {
  let at = nextWritten(lines, 0) ?? 0
  const isSeparated = (isSeparator(lines, at) || RULE.test(lines[at]!)) && isAboveHead(lines, at)
  if (isSeparated) at = nextWritten(lines, at + 1)!
  else if (!isHead(lines, at)) return 0
  // Long lists of recipients run over several lines.
  for (let next = at + 1; next < Math.min(lines.length, at + 5); next++) {
    const words = lines[next]!.trim()
    if (HEAD_LINE.test(words)) at = next
    else if (!words && !HEAD_LINE.test(lines[nextWritten(lines, next) ?? next]!.trim())) break
  }
  return at + 1
}

/** Where older messages begin that carry no marks. */
function endOf(lines: readonly string[]): number {
  const end = lines.findIndex((line, at) => {
    const text = line.trim()
    if (RULE.test(text)) return isAboveHead(lines, at)
    return isSeparator(lines, at) || isHead(lines, at) || isUnmarkedAttribution(lines, at)
  })
  return end < 0 ? lines.length : end
}

function isUnmarkedAttribution(lines: readonly string[], at: number): boolean {
  for (let count = 1; count <= 3; count++) {
    const text = lines.slice(at, at + count).map(line => line.trim())
    if (!text.at(-1)) return false
    if (!ATTRIBUTION.test(text.join(' '))) continue
    const [next] = wordsFrom(lines, at + count)
    return next !== undefined && !isQuoted(next)
  }
  return false
}

const isQuoted = (line = ''): boolean => line.trimStart().startsWith('>')

/** A line or two with ">" right above an answer are what it refers to; more of them are an older message. */
function withoutQuotes(lines: readonly string[]): string[] {
  const written: string[] = []
  for (let at = 0; at < lines.length; at++) {
    const isBlock = isQuoted(lines[at]) && lines.slice(at + 1, at + 3).every(line => isQuoted(line) || !line.trim())
    if (!isBlock) {
      written.push(lines[at]!)
      continue
    }
    dropAttribution(written)
    let last = at
    for (let next = at; next < lines.length && (isQuoted(lines[next]) || !lines[next]!.trim()); next++)
      if (isQuoted(lines[next])) last = next
    at = last
  }
  return written
}

/** Up to three lines above the quoted ones, in any language: they hold a date and end in a colon. */
function dropAttribution(written: string[]): void {
  const last = written.findLastIndex(line => line.trim())
  if (last < 0 || !/[:：]$/.test(written[last]!.trim())) return
  for (let first = last; first >= Math.max(0, last - 2) && written[first]!.trim(); first--) {
    if (!HAS_DATE.test(written.slice(first, last + 1).join(' '))) continue
    written.length = first
    return
  }
}
