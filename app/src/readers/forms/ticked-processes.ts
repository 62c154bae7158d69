// The processes that a form names, where it may print them all with a box for each.
import { normProcesses } from '../processes.ts'

/** "☒ GTAW ☐ SMAW" and "GTAW ☒ SMAW ☐" name GTAW alone. */
export function tickedProcesses(text: string): string[] {
  const unticked = /^\s*[☐□☒☑■]/.test(text) ? /[☐□]\s*[\w-]+/g : /[\w-]+\s*[☐□]/g
  return normProcesses(text.replace(unticked, ' '))
}

/** Where no line says which processes were used, the top of the form often names them in passing. */
export const processesAbove = (lines: string[], from: number, to: number): string[] =>
  normProcesses(
    lines
      .slice(from, to)
      .filter(line => !/[☐□]/.test(line))
      .join(' '),
  )
