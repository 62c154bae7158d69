// What stands against a paper.

export interface Problem {
  text: string
  /** The field that causes it, as its path in the record: `processes.1.deposit`. */
  field?: string
}

/** Takes checks written one below the other, each a problem or nothing. */
export const found = (checks: (Problem | false | undefined)[]): Problem[] => checks.filter(problem => !!problem)
