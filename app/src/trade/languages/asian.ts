import type { Language } from './language.ts'

/** Chinese, Japanese, Korean. */
export const ASIAN: Language = {
  fields: {
    'weld no': '焊口号, 焊口编号, 焊缝号, 焊缝编号, 継手番号, 溶接番号, 용접번호, 조인트번호',
    welder: '焊工号, 焊工代号, 焊工, 溶接士, 溶接工, 용접사',
    'weld date': '焊接日期, 溶接日, 용접일자, 용접일',
    'drawing no': '图号, 图纸号, 図番, 도면번호',
    'line no': '管线号, 라인번호',
    'heat no': '炉号, 炉批号, 溶鋼番号, 히트번호',
    material: '材质, 材料, 材質, 재질',
    size: '规格, 管径, 口径, 관경',
    thickness: '壁厚, 板厚, 肉厚, 두께',
    visual: '外观检查, 外观, 外観検査, 外観, 외관검사, 육안검사',
    penetrant: '渗透检测-, 浸透探傷-, 침투탐상-',
    'magnetic particle': '磁粉检测-, 磁粉探傷-, 자분탐상-',
    ultrasonic: '超声检测-, 超音波探傷-, 초음파탐상-',
    radiography: '射线检测, 射线, 放射線透過, 방사선투과',
    result: '结果, 評定, 判定, 결과',
    'report no': '报告编号, 报告号, 報告書番号, 보고서번호',
    remarks: '备注, 備考, 비고',
  },
  titles: {
    report: '-报告, -記録, -報告書, -성적서, -보고서',
    radiography: '射线检测-, 放射線透過-, 방사선투과-',
    'visual inspection': '外观检查-, 外観検査-, 외관검사-, 육안검사-',
  },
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
