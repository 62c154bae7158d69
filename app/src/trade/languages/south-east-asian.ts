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
    'joint type': 'loại mối (hàn|nối), (jenis|tipe) (sambungan|las)',
  },
  titles: {
    report: 'báo cáo, laporan, biên bản',
    radiography: 'chụp phim, chụp ảnh bức xạ',
    'magnetic particle': 'hạt từ, kiểm tra từ, partikel magnet, magnetik partikel, zarah magnet',
    penetrant: 'penetrasi cairan, (penembusan|penusukan) cecair, cecair penembusan',
    'visual inspection':
      'ngoại (quan|dạng), bằng mắt, kiểm tra mắt, trực quan, (inspeksi|pemeriksaan|pengujian|uji) visual',
    hardness: 'độ cứng, kekerasan',
    PWHT: 'xử lý nhiệt, nhiệt luyện, perlakuan panas, rawatan haba',
  },
  reports: {
    'report no': 'báo cáo số, biên bản số, số (BC|biên bản|phiếu), laporan #, # (laporan|lap.|rekod)',
    'certificate no': '# sertifikat',
    date: 'tanggal, tarikh, tgl., tgl, ngày',
    'test date': '(tanggal|tarikh|tgl.) (uji|ujian|pengujian|pemeriksaan|inspeksi|pelaksanaan), ngày (thực hiện|chụp)',
    'weld no': '# (kimpalan|lasan|sambungan|sambungan las), (kimpalan|sambungan) #, ID las, (mối nối|đường hàn)( số)?',
    weld: 'sambungan( las)?, kimpalan, lasan',
    isometric: 'isometrik',
    'drawing no': '# (isometrik|lukisan|gambar), lukisan #',
    'line no': '# jalur( pipa)?, (số )?tuyến ống',
    sheet: 'lembar, helaian',
    'sheet no': 'lembar #',
    result: 'keputusan, kesimpulan, penilaian, đánh giá, kết luận',
    indication:
      'indikasi, (ke)?cacat(an)?, (jenis|tipe) (cacat|kecacatan|indikasi), diskontinuitas, temuan, (loại |dạng )?khuyết tật, (loại )?chỉ thị',
    remarks: 'nhận xét',
    'no indications':
      '(tidak ada|tiada|tanpa|bebas|tidak ditemukan) (indikasi|cacat|kecacatan), không (có |phát hiện |thấy )?(khuyết tật|chỉ thị)',
    'all welds accepted':
      'semua (las|sambungan|sambungan las|kimpalan) (dapat )?diterima, tất cả (các )?mối hàn (đều )?đạt',
    client: 'pelanggan, klien, pemberi kerja, khách hàng',
    owner: 'pemilik, chủ đầu tư',
    technician: 'teknisi, juruteknik, kỹ thuật viên',
    examiner: '(diperiksa|dilakukan|diuji) oleh, pemeriksa, người (kiểm tra|thực hiện)',
  },
  cells: {
    accept: 'baik, bagus, sesuai, tốt',
    reject: 'tidak sesuai, cần sửa, phải sửa, (bị )?loại, cắt bỏ',
  },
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
    accept:
      'ผ่าน, đạt, chấp nhận, diterima, terima, lulus, (dapat|boleh) diterima, memenuhi( syarat)?, đạt yêu cầu, chấp nhận được',
    reject: 'ไม่ผ่าน, không đạt, không chấp nhận, ditolak, tolak, tidak diterima, tidak lulus, gagal, không đạt yêu cầu',
    repair: 'sửa chữa, perbaikan, (perlu |harus )?(diperbaiki|dibaiki), pembaikan, perbaiki, (cần|phải) sửa chữa',
    not: 'tidak( dapat| boleh)?',
    except: 'kecuali, ngoại trừ',
    'after repair': '(setelah|selepas) (perbaikan|diperbaiki|pembaikan), sau (khi )?sửa( chữa)?',
    reshoot: '(foto|tembak|film) ulang, ulang (film|tembak), chụp lại( phim)?',
  },
}
