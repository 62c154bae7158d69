// What an industry template leaves on a project, beside the rules that it adds to.
export interface IndustrySettings {
  /** The code that pressure tests follow. */
  testCode?: string
}

export interface IndustryProjectRecords {
  /** Key of the template that was applied last. */
  industry?: string
}
