// What a project sets for the figures of its production and its welders. Numbers typed into forms stay text.

export interface ProductionFigureSettings {
  production?: ProductionSettings
  perf?: PerformanceSettings
}

export interface ProductionSettings {
  /** Diameter inches or linear inches. */
  unit: string
  /** A weld's inches are shared among its welders, or each is credited with all of them. */
  split: string
  /** What averages are taken over: days with welding, Monday to Friday, or calendar days. */
  basis: string
  /** Inches a day for the whole job. */
  target: string
}

export interface PerformanceSettings {
  /** A welder whose repair rate is above this is an alert. */
  alertPct: number | string
  /** How many of the latest examined welds count for it. */
  window: number | string
  /** With fewer examined welds there is no alert. */
  minExamined: number | string
  action: string
}
