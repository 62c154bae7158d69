import type { Language } from './language.ts'

/** Chinese, Japanese, Korean. */
export const ASIAN: Language = {
  fields: {
    'weld no':
      '焊口号, 焊口编号, 焊缝号, 焊缝编号, 継手番号, 溶接番号, 용접번호, 조인트번호, 接头编号, 接头号, 溶接線番号, 溶接部番号, 용접부번호, 이음번호, 용접부 번호, 용접 번호',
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
    'test date':
      '检测日期, 检验日期, 透照日期, 試験日, 検査日, 試験年月日, 検査年月日, 撮影日, 검사일자, 검사일, 시험일자, 시험일',
    'joint type': '接头型式, 継手形状',
  },
  titles: {
    report: '-报告, -記録, -報告書, -成績書, -성적서, -보고서',
    radiography: '射线检测-, 放射線透過-, 방사선투과-',
    'visual inspection': '外观检查-, 外観検査-, 외관검사-, 육안검사-',
  },
  mills: {
    yield: '降伏点, 耐力, 屈服强度',
    tensile: '引張強さ, 抗拉强度',
    elongation: '伸び, 伸长率, 断后伸长率',
  },
  reports: {
    result: '评定结果, 评定, 检测结果, 结论, 检测结论, 評価, 合否, 合否判定, 判定結果, 판정, 평가, 합부판정, 검사결과',
    indication: '缺陷, 缺陷性质, 欠陥, 指示模様, 결함, 지시모양',
    'no indications': '无缺陷, 未发现缺陷, 欠陥なし, 欠陥無し, 指示模様なし, 결함없음, 지시없음',
    client: '委托单位, 発注者, 客先, 발주처',
    examiner: '检测人, 検査員, 試験者, 검사자',
  },
  results: {
    accept: '合格, 합격, 可接受, 符合, 적합',
    reject: '不合格, 불합격, 不可接受, 不符合, 부적합',
    repair: '返修, 보수, 补修, 手直し',
  },
}
