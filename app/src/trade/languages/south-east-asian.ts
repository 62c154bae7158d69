import type { Language } from './language.ts'

/** Vietnamese, Indonesian and Malay. */
export const SOUTH_EAST_ASIAN: Language = {
  months:
    'januari, februari, maret mac, april, mei, juni jun, juli julai, agustus ogos, september, oktober okt, november, desember disember des',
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
  work: {
    'pressure test':
      'thử áp( lực)?, thử thủy lực, uji tekan(an)?, uji hidrostati(k|s), ujian tekanan, ujian hidrostatik',
    'leak test': 'thử kín, uji kebocoran, ujian kebocoran',
    weld: 'pengelasan, kimpalan',
    erection: 'lắp đặt (đường )?ống, pemasangan pipa, pemasangan paip',
    'heat treatment': 'xử lý nhiệt, perlakuan panas, rawatan haba',
    painting: 'pengecatan, mengecat',
    commissioning: 'chạy thử',
  },
  results: {
    accept: 'đạt, chấp nhận, diterima, terima, lulus',
    reject: 'không đạt, không chấp nhận, ditolak, tolak, tidak diterima, tidak lulus',
    repair: 'sửa chữa, perbaikan',
  },
}
