import type { Language } from './language.ts'

/** Vietnamese, Indonesian and Malay. */
export const SOUTH_EAST_ASIAN: Language = {
  fields: {
    'weld no': 'mối hàn( số)?, số mối hàn, nomor (las|sambungan), no. (las|sambungan)',
    welder: 'thợ hàn, juru las',
    'drawing no': 'bản vẽ( số)?, gambar( no.)?',
    'test date': 'ngày (kiểm tra|thử), tanggal (uji|inspeksi|pemeriksaan)',
    thickness: 'chiều dày, ketebalan',
    diameter: 'đường kính',
    material: 'vật liệu',
    radiography: 'chụp ảnh phóng xạ, radiografi',
    ultrasonic: 'siêu âm, ultrasonik',
    penetrant: 'thẩm thấu, penetran',
    'magnetic particle': 'từ tính, bột từ, partikel magnetik',
    result: 'kết quả, hasil( pemeriksaan| uji)?',
    'report no': 'số báo cáo, nomor laporan, no. laporan',
    remarks: 'ghi chú, keterangan, catatan',
  },
  titles: { report: 'báo cáo, laporan' },
  results: {
    accept: 'đạt, chấp nhận, diterima, lulus',
    reject: 'không đạt, không chấp nhận, ditolak, tidak diterima, tidak lulus',
    repair: 'sửa chữa, perbaikan',
  },
}
