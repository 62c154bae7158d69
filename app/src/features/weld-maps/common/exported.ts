// What an export has written, and what the user should look at in it.

export interface ExportedPackage {
  /** Paths of the files. */
  package: string
  cover: string
  maps: string[]
  log: string
  /** How many joints they hold. */
  rows: number
  report: { drawing: string; joints: number; unplaced: number; legend: boolean }[]
}

export interface ExportedCutSheets {
  /** Paths of the files. */
  pdf: string
  xlsx: string
  /** How many there are. */
  spools: number
  /** Of them, those on sheets with other spools. */
  confirm: number
  /** Of them, those for which no material was read. */
  noBom: number
}
