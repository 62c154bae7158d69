// The examinations that a weld can be given.

/** Of the lot examination. */
export const NDE_METHODS = ['RT', 'UT', 'PAUT', 'MT', 'PT', 'VT', 'PMI', 'HT'] as const

/** Of an additional examination. */
export const EXAM_METHODS = ['PT', 'MT', 'UT', 'PAUT', 'RT', 'PMI', 'HT', 'PWHT', 'VT', 'Other'] as const
