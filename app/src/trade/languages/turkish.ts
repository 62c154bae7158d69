/*
 * Maps English terms for weld records, grouped by where they occur, to the Turkish wordings that
 * stand for them, with commas between alternatives and brackets round endings or words that vary.
 */
import type { Language } from './language.ts'

/**
 * The word "uygun" accepts, yet "uygun değil" rejects, so a new word of acceptance needs its
 * negation under `reject`.
 */
export const TURKISH: Language = {
  fields: {
    'weld no': 'kaynak (dikişi )?#',
    welder: 'kaynakçı( #| kodu)?',
    'weld date': 'kaynak tarihi',
    'test date': '(muayene|test|çekim) tarihi',
    date: 'tarih',
    'drawing no': '(izometri|resim|çizim)( #)?',
    visual: 'gözle( muayene)?, görsel',
    penetrant: 'sıvı (penetrant|girinim)',
    'magnetic particle': 'manyetik (parçacık|toz)',
    radiography: 'radyografi(k)?',
    ultrasonic: 'ultrasonik',
    hardness: 'sertlik',
    result: 'sonuç, değerlendirme',
    'report no': 'rapor(u)?( #)?',
    remarks: 'açıklama(lar)?',
  },
  titles: {
    report: 'rapor(u)?',
    'visual inspection': 'gözle muayene',
  },
  mills: {
    heat: 'döküm',
    yield: 'akma',
    tensile: 'çekme',
    elongation: 'uzama',
    description: 'ürün',
  },
  results: {
    accept: 'kabul( edildi)?, uygun',
    reject: '(uygun|kabul) değil*, kabul edilme*, kabul edileme*, reddedildi',
  },
}
