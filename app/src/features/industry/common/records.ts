// What an industry template leaves on a project, beside the rules that it adds to.
export interface IndustrySettings {
  pipeline?: PipelineSettings
  /** The code that pressure tests follow. */
  testCode?: string
}

export interface PipelineSettings {
  on: boolean
  system: string
  classLocation: number
  /** Acceptance code and NDE method of girth welds. */
  code: string
  method: string
}

export interface IndustryProjectRecords {
  /** Key of the template that was applied last. */
  industry?: string
}
