import type { Language } from './language.ts'

/** Chinese and Japanese, Korean. */
export const ASIAN: Language = {
  fields: {},
  results: {
    accept: '合格, 합격',
    reject: '不合格, 불합격',
    repair: '返修, 보수',
  },
}
