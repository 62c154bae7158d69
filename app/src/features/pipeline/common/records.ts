// What makes a project a pipeline. Its welds have a station and a position besides.
import type { Pipeline } from '../../../trade/girth-weld-nde.ts'

export interface PipelineProjectSettings {
  pipeline?: PipelineSettings
}

export interface PipelineSettings extends Pipeline {
  on: boolean
  /** Acceptance code and NDE method of girth welds. */
  code: string
  method: string
}

export const GIRTH_WELD_METHODS = ['RT', 'UT', 'AUT', 'PAUT']
