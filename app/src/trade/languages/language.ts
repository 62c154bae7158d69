/**
 * English names with what a language calls them, parted by commas:
 *
 *     weld: 'soldadura, unión soldada'
 *     'weld no': '# spoiny'            # is every word for a number: nr, n°, número, č.
 *     welder: 'soldador(es)?'          (es)? may be missing, (a|o) is one of them
 *     visual: 'wizualn*'               * is any ending
 *     material: '-werkstoff'           also ends a longer word; "ultraschall-" also begins one
 *
 * Capitals, accents and articles make no difference: "fecha de soldadura" is also "FECHA DE LA SOLDADURA". So no word
 * may be an English one without its accents. Of several that fit, the longest counts, whatever their order.
 */
export type Words = Readonly<Record<string, string>>

export interface Language {
  /** From January on, each with its other forms and what is usual in short. */
  months?: string
  /** Columns of logs, fields of reports and forms. */
  fields: Words
  /** What the title of a paper calls it. */
  titles?: Words
  /** What only welding forms call so, and their answers. Some are names of people, too. */
  forms?: Words
  /** What only examination reports call so. */
  reports?: Words
  /** What the certificates of mills call so, in single words. */
  mills?: Words
  /** What the labels of nonconformance reports are made of, in single words. */
  ncrs?: Words
  /** What schedules call the work that is inspected. */
  work?: Words
  /** What is said of a weld. */
  results: Words
  /** What says so alone in the cell of a result. Elsewhere it tells of the film or the surface: "gut", "良好". */
  cells?: Words
}
