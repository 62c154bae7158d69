// The words with which papers of other countries head their columns and fields. Whoever is looked for first stands above:
// "fecha de soldadura" before "soldadura".

/** Spanish, Portuguese, French and Italian ones. */
const ROMANCE: [words: string, english: string][] = [
  ['(?:fecha|data|date) (?:de |da |di |du )?(?:la )?(?:solda(?:dura|gem)?|soudage|soudure|saldatura)', 'weld date'],
  ['tipo de (?:junta|soldadura|solda)|type de (?:joint|soudure)|tipo (?:di )?giunto', 'joint type'],
  [
    '(?:n[°ºo.]*|n[uú]m(?:ero)?\\.?) ?(?:de |da |di )?(?:la )?(?:soldadura|junta|solda|soudure|saldatura|giunto)',
    'weld no',
  ],
  ['uni[oó]n(?:es)? soldadas?|cord[oó]n de soldadura|soldadura|solda|soudure|saldatura|junta|giunto', 'weld'],
  ['solda(?:dor(?:es)?)|soudeurs?|saldatore', 'welder'],
  ['estampa|poin[cç]on|sinete|punzone', 'stamp'],
  ['isom[eé]tric[oa]|isom[eé]trique', 'isometric'],
  ['plano|dibujo|desenho|disegno', 'drawing'],
  ['hoja|folha|feuille|foglio', 'sheet'],
  ['di[aá]metro|diam[eè]tre', 'diameter'],
  ['c[eé]d(?:ula|ule|\\.)', 'sch'],
  ['diam\\.(?= NPS)', ''],
  ['espesor|espessura|[eé]paisseur|spessore', 'thickness'],
  ['mat[eé]riau|mati[eè]re|materiale', 'material'],
  ['colada|corrida|coul[eé]e|colata', 'heat no'],
  ['(?:inspecci[oó]n|inspe[cç][aã]o|examen|esame|contr[oô]le) visu[ae]l|visuel(?:le)?|visivo', 'visual'],
  ['l[ií]quidos? penetrantes?|ressuage|liquidi penetranti', 'penetrant'],
  ['part[ií]culas magn[eé]ticas|magn[eé]toscopie|magnetoscopia', 'magnetic particle'],
  ['radio(?= RT)', ''],
  ['radiograf[ií]a|radiographie', 'radiography'],
  ['ultrasonidos?|ultrassom|ultrasons|ultrasuoni', 'ultrasonic'],
  ['dureza|duret[eé]|durezza', 'hardness'],
  ['tratt?am(?:i?ento) t[eé]rmico|traitement thermique', 'heat treatment'],
  ['resultado|r[eé]sultat|risultato|esito|giudizio|laudo|dictamen|calificaci[oó]n|avis', 'result'],
  ['(?:n[°ºo.]* ?)?(?:de |du )?(?:reporte|informe|rapport|relat[oó]rio)', 'report no'],
  ['proceso|processo|proc[eé]d[eé]', 'process'],
  ['DMOS|PMS|procedimiento', 'WPS'],
  ['fecha', 'date'],
  ['observaciones|observa[cç][oõ]es|remarques', 'remarks'],
]

/**
 * Longer phrases stand above the words they contain: with "spoin[ay]" first, "nr spoiny" would
 * become "nr weld" and no longer name a number. Within an entry the order counts too, as a regular
 * expression takes the first alternative that fits: "raport" before "raportu" could leave a "u"
 * behind, and "magnetyczn\w+" before "magnetyczno-proszkow\w+" could stop at the hyphen. "spawacz"
 * needs no word before it, so "spawacz" and "nr spawacza" both give "welder".
 */
const POLISH: [words: string, english: string][] = [
  ['(?:nr|numer) (?:spoiny|złącza|spawu)', 'weld no'],
  ['spoin[ay]|złącz[ea]', 'weld'],
  ['(?:nr|numer) (?:rysunku|izometrii|izometryka)|rysunek|izometri[ak]', 'drawing no'],
  ['data (?:spawania|wykonania)', 'weld date'],
  ['(?:znak |nr |stempel )?spawacza?', 'welder'],
  ['(?:nr )?(?:wytopu|wytop)', 'heat no'],
  ['średnica', 'diameter'],
  ['grubość', 'thickness'],
  ['materiał', 'material'],
  ['wynik|ocena', 'result'],
  ['data badania', 'test date'],
  ['wizualn\\w+', 'visual'],
  ['penetracyjn\\w+', 'penetrant'],
  ['magnetyczno-proszkow\\w+|magnetyczn\\w+', 'magnetic particle'],
  ['radiograficzn\\w+', 'radiography'],
  ['ultradźwiękow\\w+', 'ultrasonic'],
  ['twardości', 'hardness'],
  ['(?:nr )?(?:protokołu|raportu|protokół|raport)', 'report no'],
  ['uwagi', 'remarks'],
]

/**
 * "kaynak" has no entry of its own: it counts as a weld's only with a number or a date behind it,
 * and "kaynakçı" is the welder. "tarih" must stay below "kaynak tarihi" and "muayene tarihi",
 * since both contain it; alone it gives a plain "date", which does not tell whether of welding or
 * of testing. "gözle muayene" precedes "gözle" so that "muayene" is not left over.
 */
const TURKISH: [words: string, english: string][] = [
  ['kaynak (?:dikişi )?(?:no|numarası)\\.?', 'weld no'],
  ['kaynakçı(?: (?:no|kodu))?\\.?', 'welder'],
  ['kaynak tarihi', 'weld date'],
  ['(?:muayene|test|çekim) tarihi', 'test date'],
  ['tarih', 'date'],
  ['(?:izometri|resim|çizim)(?: (?:no|numarası))?\\.?', 'drawing no'],
  ['rapor(?:u)?(?: (?:no|numarası))?\\.?', 'report no'],
  ['sonuç|değerlendirme', 'result'],
  ['açıklama(?:lar)?', 'remarks'],
  ['gözle muayene|gözle|görsel', 'visual'],
  ['sıvı (?:penetrant|girinim)|penetrant', 'penetrant'],
  ['manyetik (?:parçacık|toz)', 'magnetic particle'],
  ['radyografik?', 'radiography'],
  ['ultrasonik', 'ultrasonic'],
  ['sertlik', 'hardness'],
]

/**
 * Endings are taken with \S+ and not \w+, because \w in JavaScript knows no Cyrillic letters; so a
 * match runs on to the next space, over a comma or slash too. "дата сварки" has to come before the
 * entry for "дата", which alone is already a test date and would give "test date сварки".
 * "заключение" has two meanings: with "№" or "номер" behind it, it is a report number, alone it is
 * the result, so the numbered entry goes first.
 */
const RUSSIAN: [words: string, english: string][] = [
  ['(?:№|номер) (?:сварного )?(?:стыка|шва|соединения)', 'weld no'],
  ['(?:сварно[ей] )?(?:стык|шов|соединение)', 'weld'],
  ['дата сварки', 'weld date'],
  ['дата(?: (?:проведения )?контроля)?', 'test date'],
  ['(?:клеймо|шифр) сварщика|сварщик|клеймо', 'welder'],
  ['(?:заключение|протокол|акт) ?(?:№|номер)', 'report no'],
  ['протокол|акт', 'report'],
  ['результат(?:ы)?(?: контроля)?|оценка(?: качества)?|заключение', 'result'],
  ['(?:№|номер) (?:чертежа|изометрии|схемы)|черт[её]ж|изометрия|схема', 'drawing no'],
  ['примечани[ея]', 'remarks'],
  ['визуальн\\S+(?: и измерительн\\S+)?', 'visual'],
  ['капиллярн\\S+', 'penetrant'],
  ['магнитопорошков\\S+', 'magnetic particle'],
  ['радиографическ\\S+', 'radiography'],
  ['ультразвуков\\S+', 'ultrasonic'],
  ['тв[её]рдости', 'hardness'],
]

/**
 * Slovak words stand here beside the Czech ones: "zvar" with "svar", "skúšky" with "zkoušky",
 * "výsledok" with "výsledek". "svar" may stand above "svářeč", since "a" and "á" are different
 * letters to a regular expression. "protokol" is taken only with "č." or "číslo" beside it, and
 * "datum" only with the word for a test.
 */
const CZECH: [words: string, english: string][] = [
  ['(?:číslo|č\\.) (?:svaru|zvaru|spoje)|s?zvar č\\.|svar č\\.', 'weld no'],
  ['svar|zvar', 'weld'],
  ['svářeč|zvárač', 'welder'],
  ['(?:číslo|č\\.) (?:výkresu|izometrie)|výkres', 'drawing no'],
  ['datum (?:zkoušky|skúšky)', 'test date'],
  ['protokol (?:č\\.|číslo)|(?:číslo|č\\.) protokolu', 'report no'],
  ['hodnocení|hodnotenie|výsledek|výsledok', 'result'],
  ['poznámk[ay]', 'remarks'],
  ['vizuální|vizuálnej?', 'visual'],
  ['kapilární|penetrační|kapilárnej?', 'penetrant'],
  ['magnetickou|magnetická|magnetickej', 'magnetic particle'],
  ['prozařováním|radiografick\\S+', 'radiography'],
  ['ultrazvuk\\S*', 'ultrasonic'],
]

/**
 * "varrat" begins the entry above it as well, so it stays second: otherwise "varrat jele" would
 * become "weld jele". The ending of "jegyzőkönyv" may be absent, so that word alone already gives
 * "report no", as does "jegyzőkönyv száma".
 */
const HUNGARIAN: [words: string, english: string][] = [
  ['varrat(?:szám| ?száma?| jele)', 'weld no'],
  ['varrat', 'weld'],
  ['hegesztő', 'welder'],
  ['rajzszám', 'drawing no'],
  ['vizsgálat (?:dátuma|napja)', 'test date'],
  ['jegyzőkönyv(?: ?száma?)?', 'report no'],
  ['eredmény|minősítés|értékelés', 'result'],
  ['megjegyzés', 'remarks'],
]

/**
 * Letters are also taken without their marks, as in "sudura" for "sudură", and "observații" with a
 * comma, a cedilla or a bare "t". Between "buletin" or "raport" and "nr" there is room for "de"
 * and one word: "buletin de examinare nr." is a report number, but with two words after "de" it is
 * not found.
 */
const ROMANIAN: [words: string, english: string][] = [
  ['nr\\.? (?:îmbinare|îmbinării|sudur[aă]|sudurii)', 'weld no'],
  ['îmbinare(?: sudat[aă])?|sudur[aă]', 'weld'],
  ['sudor', 'welder'],
  ['nr\\.? desen|desen', 'drawing no'],
  ['data (?:examin[aă]rii|control[ua]lui)', 'test date'],
  ['(?:buletin|raport) (?:de \\S+ )?nr\\.?', 'report no'],
  ['rezultat(?:ul)?', 'result'],
  ['observa[tțţ]ii', 'remarks'],
  ['lichide penetrante', 'penetrant'],
  ['pulberi magnetice', 'magnetic particle'],
]

/** Swedish, Norwegian, Danish and Finnish ones. */
const NORDIC: [words: string, english: string][] = [
  [
    '(?:svets(?:fog)?|fog|sveise?|svejse(?:søm)?|søm)[ .-]?n(?:r|ummer)\\b\\.?|(?:hitsin?|sauman?) ?n(?:ro|umero)',
    'weld no',
  ],
  ['svetsfog|svets|sveis|svejsning|hitsi|sauma', 'weld'],
  ['svetsare|sveiser|svejser|hitsaaja', 'welder'],
  ['(?:ritning|tegning)(?:s[ -]?n(?:r|ummer)\\b\\.?)?|piirustus(?: ?n(?:ro|umero))?', 'drawing no'],
  ['rapport[ -]?n(?:r|ummer)\\b\\.?|(?:raportin|pöytäkirjan) n(?:ro|umero)', 'report no'],
  ['resultat|bedömning|vurdering|bedømmelse|tulos', 'result'],
  ['(?:provnings|kontroll?|prøve)dato?u?m?|päivämäärä|pvm', 'test date'],
  ['anmärkning(?:ar)?|merknad(?:er)?|bemærkninger|huomautukset', 'remarks'],
  ['penetrantprovning|penetrantkontroll?|tunkeumanestetarkastus', 'penetrant'],
  ['magnetpulver(?:provning|kontroll?|prøvning)|magneettijauhetarkastus', 'magnetic particle'],
  ['radiografering|r[öø]ntgen|radiografisk \\S+|radiografinen tarkastus', 'radiography'],
  ['ultralj?[uy]d(?:s?\\S*)|ultraäänitarkastus', 'ultrasonic'],
  ['visuell|silmämääräinen', 'visual'],
]

/**
 * The order of the tables matters where languages share a word. ROMANCE has a bare "rapport", so
 * it comes after NORDIC: the other way round "rapport nr" would become "report no nr". A new table
 * belongs above those whose shorter words its phrases contain. The alternatives of an entry have
 * no group round them, so whoever adds something before or after an entry must wrap it first, or
 * the addition would bind to the outer alternatives alone.
 */
export const ABROAD = [...POLISH, ...TURKISH, ...RUSSIAN, ...CZECH, ...HUNGARIAN, ...ROMANIAN, ...NORDIC, ...ROMANCE]
