// Reads printed choices of which one is ticked: "☐ Accept ☒ Reject", "Accept [ ]   Reject [X]", "Acc __  Rej _X_".

const TICKED = /\[ ?[x✓✔√*+] ?\]|\( ?[x✓✔√*+] ?\)|[☒☑■✔✓√●◉⊠]|_+ ?x ?_+/gi
const EMPTY = /\[ ?\]|\( ?\)|[☐□❑❏○◯]|_{2,}/g

/** With every kind of box as ☒ or ☐. */
export const withBoxes = (text: string) => text.replace(TICKED, ' ☒ ').replace(EMPTY, ' ☐ ')

/**
 * The words that are ticked, empty when none is or nothing tells which box belongs to which word; nothing when the
 * text has no boxes. A wide gap parts the choices.
 */
export function tickedChoices(text: string): string | undefined {
  const boxed = withBoxes(text)
  if (!/[☒☐]/.test(boxed) || !/[a-z]/i.test(boxed)) return undefined
  const choices = boxed.slice(boxed.search(/[☒☐]/) === -1 ? 0 : startOfChoices(boxed)).trim()
  const isBefore = /^[☒☐]/.test(choices)
  const isBehind = /[☒☐]$/.test(choices)
  if (isBefore === isBehind) return isBefore ? '' : inCells(choices)
  const pattern = isBefore ? /☒ *([^☒☐]+)/g : /([^☒☐]+?) *☒/g
  return Array.from(choices.matchAll(pattern), found => found[1]!.trim()).join('; ')
}

/** Past the label: "Result:" */
const startOfChoices = (text: string) => {
  const label = /^[^☒☐]*:\s*(?=\S)/.exec(text)
  return label ? label[0].length : 0
}

/** "Accept ☒   Reject": one box was not printed or not read, but its cell tells. */
function inCells(choices: string): string {
  const cells = choices.split(/\s{3,}/)
  return cells.length > 1
    ? cells
        .filter(cell => cell.includes('☒'))
        .join('; ')
        .replaceAll('☒', '')
        .trim()
    : ''
}
