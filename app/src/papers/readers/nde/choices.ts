// Reads printed choices of which one is ticked: "☐ Accept ☒ Reject", "Accept [ ]   Reject [X]", "Acc __  Rej _X_".

const TICKED = /\[ ?[x✓✔√*+] ?\]|\( ?[x✓✔√*+] ?\)|[☒☑■✔✓√●◉⊠]|_+ ?x ?_+/gi
const EMPTY = /\[ ?\]|\( ?\)|[☐□❑❏○◯]/g

/** With every kind of box as ☒ or ☐. Beside other boxes a line is there to be written on: "☒ Accept ☐ Reject   Date: ____". */
export function withBoxes(text: string): string {
  const boxed = text.replace(TICKED, ' ☒ ').replace(EMPTY, ' ☐ ')
  return EMPTY_BOX.test(boxed) ? boxed.replace(/(?:\b[a-z]+ ?: ?)?_{2,}/gi, ' ') : boxed.replace(/_{2,}/g, ' ☐ ')
}

const EMPTY_BOX = /☐/

/**
 * The words that are ticked, empty when none is or nothing tells which box belongs to which word; nothing when the
 * text has no boxes. A wide gap parts the choices.
 */
export function tickedChoices(text: string): string | undefined {
  const boxed = withBoxes(text)
  if (!/[☒☐]/.test(boxed) || !/[a-z]/i.test(boxed)) return undefined
  // Past the label: "Result:"
  const choices = boxed.replace(/^[^☒☐:]*:(?=\s*\S)/, '').trim()
  const isBefore = /^[☒☐]/.test(choices)
  const isBehind = /[☒☐]$/.test(choices)
  if (isBefore === isBehind) return isBefore ? '' : inCells(choices)
  const pattern = isBefore ? /☒ *([^☒☐]+?)(?=\s{3}|[☒☐]|$)/g : /([^☒☐]+?) *☒/g
  return Array.from(choices.matchAll(pattern), found => found[1]!.trim()).join('; ')
}

/** "Accept ☒   Reject": one box was not printed or not read, but its cell tells. */
function inCells(choices: string): string {
  const cells = choices.split(/\s{3,}/)
  const ticked = cells.filter(cell => cell.includes('☒')).map(cell => cell.replaceAll('☒', '').trim())
  return cells.length > 1 ? ticked.join('; ') : ''
}
