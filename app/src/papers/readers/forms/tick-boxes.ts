// Forms print every choice with a box, and only the ticked ones count.
import { normProcesses } from '../../../trade/processes.ts'

/** The text without the words of empty boxes: "☒ GTAW ☐ SMAW" and "GTAW ☒ SMAW ☐" both leave GTAW. */
export function ticked(text: string): string {
  const isBoxBehind = /[☐□☒☑■]\s*(?:\([^()]{0,60}\)\s*)?$/.test(text.trimEnd())
  return text.replace(isBoxBehind ? /[\w-]{1,30}\s*[☐□]/g : /[☐□]\s*[\w-]+/g, ' ')
}

/** Where no line says which processes were used, the top of the form often names them in passing. */
export const processesAbove = (lines: string[], from: number, to: number): string[] =>
  normProcesses(
    lines
      .slice(from, to)
      .filter(line => !/[☐□]/.test(line))
      // "Transfer Mode (GMAW)", "(GTAW or PAW)"
      .map(line => line.replace(/mode\s*\([^()]{0,60}\)|\([^()]{0,60}(?:\bor\b|,)[^()]{0,60}\)/gi, ' '))
      .join(' '),
  )
