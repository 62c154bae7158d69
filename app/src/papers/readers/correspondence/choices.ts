// Tells what was chosen on a form that prints all its options: by the ticked box, else by what is written.
// A word that merely stands there, or is negated ("not accepted"), chooses nothing.

/** What can be chosen, each with the words that say so; the order decides when a text fits several. */
export type Choices<Choice extends string> = readonly (readonly [choice: Choice, words: RegExp])[]

/** The choice that a short text states; empty when it states none. */
export function choiceIn<Choice extends string>(text: string, choices: Choices<Choice>): Choice | '' {
  return choices.find(([, words]) => states(text, words))?.[0] ?? ''
}

const NEGATION = /(?:\b(?:not|never|cannot|non)|n['’]t)[\s-]+(?:(?:yet|to|been|be|being|fully|considered)\s+){0,3}$/i

/** Letters match as a scan confuses them, l, I and 1, O and 0; a blank stands for any number of blanks. */
const scanned = (text: string): string => text.replace(/[lL1]/g, 'i').replaceAll('0', 'o')

const scannedWording = ({ source }: RegExp): string => source.replaceAll(' ', '\\s*').replace(/l/gi, 'i')

const states = (text: string, words: RegExp): boolean =>
  Array.from(scanned(text).matchAll(new RegExp(scannedWording(words), 'gi'))).some(
    ({ index }) => !NEGATION.test(text.slice(Math.max(0, index - 40), index)),
  )

/** Two options that stand there alone, "Approved / Rejected", are print that nobody has marked. */
export function isUnmarkedPrint<Choice extends string>(text: string, choices: Choices<Choice>): boolean {
  const pieces = new Set(text.split(/\/|\n|\t|\s{2,}/))
  const alone = Array.from(pieces, piece => {
    const whole = choices.find(([, words]) =>
      new RegExp(`^\\W*(?:${scannedWording(words)})\\W*$`, 'i').test(scanned(piece)),
    )
    return whole?.[0]
  })
  return new Set(alone.filter(choice => choice !== undefined)).size > 1 || isRowOfOptions(text, choices)
}

/** "(circle one)  Use-as-is Repair Scrap RTV": hardly anything but options. */
function isRowOfOptions<Choice extends string>(text: string, choices: Choices<Choice>): boolean {
  const line = scanned(text.split('\n', 1)[0]!.replace(/\([^)]*\)/g, ' '))
  const length = (written: string) => written.replace(/\s/g, '').length
  let [rest, options] = [line, 0]
  for (const [, words] of choices) {
    const without = rest.replace(new RegExp(scannedWording(words), 'i'), ' ')
    if (without !== rest) options++
    rest = without
  }
  return options > 1 && length(rest) < length(line) * 0.3
}

interface CheckBoxes {
  /** False when the text has no boxes; then all of it is `written`. */
  found: boolean
  /** The texts behind the ticked boxes. */
  ticked: string[]
  /** What is written besides the options. */
  written: string
}

/** Scans and typists make a box in many ways: "[X]", "( )", "☒", "_X_", or an x alone before a word. */
const BOX = /\[[\sx✓✔]{0,5}\]|\(\s{0,3}[x✓✔]\s{0,3}\)|\(\s{1,5}\)|_[x✓✔]_|[☒☑■☐□✓✔]|(?<!\S)(?<!\d\s)x(?=\s+[a-z])/giu
const TICK = /[x✓✔☒☑■]/i

/** Reads the boxes of a text. An option runs from its box to a gap, the end of the line or the next box. */
export function checkBoxes(text: string, choices: Choices<string> = []): CheckBoxes {
  const row = boxesFirst(text, choices)
  const boxes = [...row.matchAll(BOX)]
  const ticked: string[] = []
  const written = [row.slice(0, boxes[0]?.index)]
  boxes.forEach((box, index) => {
    const behind = row.slice(box.index + box[0].length, boxes[index + 1]?.index).trimStart()
    const option = behind.split(/\n|\t|\s{2}/, 1)[0] ?? ''
    if (TICK.test(box[0])) ticked.push(option.trim())
    written.push(behind.slice(option.length))
  })
  return { found: boxes.length > 0, ticked: [...new Set(ticked)], written: written.join('\n').trim() }
}

/** Some forms print each box behind its option: "Repair [X]  Rework [ ]". */
function boxesFirst(text: string, choices: Choices<string>): string {
  return text
    .split('\n')
    .map(line => {
      const boxes = line.match(BOX) ?? []
      const [opening = '', ...others] = line.split(BOX)
      if (!boxes.length || opening.trimEnd().endsWith(':') || !choiceIn(opening, choices)) return line
      return [opening, ...others].map((option, index) => boxBefore(option, boxes[index])).join('   ')
    })
    .join('\n')
}

/** "Rework ___   Repair" has lost the line of the first option: the box is that of the last. */
function boxBefore(options: string, box = ''): string {
  const cells = options.trim().split(/\s{3,}/)
  return [...cells.slice(0, -1), `${box} ${cells.at(-1)}`].join('   ')
}
