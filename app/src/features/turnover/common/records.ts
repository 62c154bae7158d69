// How a project's turnover book is arranged.

export interface TurnoverSettings {
  turnover?: TurnoverLayout
}

export interface TurnoverLayout {
  /** Keys of the sections in the user's order; empty: as they come. */
  order: string[]
  /** The user's names of sections, by key. */
  names: Record<string, string>
  /** The project's own sections. */
  custom: CustomSection[]
}

export interface CustomSection {
  id: string
  title: string
  /** Its introduction page; empty: none. */
  note: string
  docs: BookDocument[]
}

export interface BookDocument {
  /** As the bookmarks and the contents call it. */
  title: string
  /** Its path in the documents folder. */
  stored: string
}
