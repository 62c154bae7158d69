import type { Language } from './language.ts'

/** Chinese and Japanese, Korean. */
export const ASIAN: Language = {
  fields: {},
  mills: {
    yield: '降伏点, 耐力, 屈服强度',
    tensile: '引張強さ, 抗拉强度',
    elongation: '伸び, 伸长率, 断后伸长率',
  },
  results: {
    accept: '合格, 합격',
    reject: '不合格, 불합격',
    repair: '返修, 보수',
  },
}
