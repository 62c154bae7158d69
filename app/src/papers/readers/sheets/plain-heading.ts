// Puts what offices write over their columns into the words of the import: "Heat Numbers Comp. 2" is its "heat no 2".

type Rule = [written: RegExp, plain: string]

const applied = (rules: readonly Rule[], text: string): string =>
  rules.reduce((plain, [written, word]) => plain.replace(written, word), text)

/** "Fit up Dt.", "WLDR_NO" */
const SHORT: readonly Rule[] = [
  [/\bdt\b\.?/gi, 'date'],
  [/\bwld\b\.?/gi, 'weld'],
  [/\bwldr\b\.?/gi, 'welder'],
  [/\bwlded\b\.?/gi, 'welded'],
  [/\bsz\b\.?/gi, 'size'],
  [/\bvis\b\.?/gi, 'visual'],
  [/\brslt\b\.?/gi, 'result'],
  [/\bmthd\b\.?/gi, 'method'],
  [/\bjt\b\.?/gi, 'joint'],
  [/\brpt\b\.?/gi, 'report'],
  // "Pc. Mk."
  [/\bpc\b\.?(?= ?m(?:ar)?k\b)/gi, 'piece'],
  [/\bmk\b\.?/gi, 'mark'],
]

export const withoutShortWords = (heading: string): string => applied(SHORT, heading)

const METHOD = 'visual|radiography|penetrant|ultrasonic|magnetic particle|[rupmv]t|[dl]p[it]?|mpi'

/** One after the other: later ones may need what earlier ones wrote. */
const RULES: readonly Rule[] = [
  // Tubes are seen from both sides: "VT (borescope)", "Endoscopy", "Visual inside", "VT ext."
  [/^(?:(?:VT|visual) ?\(?)?(?:video|bor[eo]|endo)s[ck]op\w*\)?(?: result)?$/i, 'visual'],
  [/^(?:VT|visual) ?\(?(?:in|out)side\)?$|^(?:VT|visual) ?\(?(?:in|ex)t(?:ern(?:al)?)?\b\.?\)?$/i, 'visual'],
  // "Thk. (mm)", "Ø (pol)"
  [/ ?[([](?:mm|in|inch|nps|dn|pol|pulg|po|zoll|cale?|inç)\.?[)\]]| mm$/gi, ''],
  // "Data RT" in Italy, Poland and Brazil
  [new RegExp(`^data (?=(?:${METHOD})$)`, 'i'), 'date '],
  // "PV radio", "Certificate RT", "RT Cert. No."
  [new RegExp(String.raw`^(?:PV|cert(?:ificate)?\b\.?(?: no\b\.?)?) (${METHOD})$`, 'i'), '$1 report no'],
  [new RegExp(String.raw`^(${METHOD}|nd[et]) cert(?:ificate)?\b\.?(?: no\b\.?| ?#)?$`, 'i'), '$1 report no'],
  // "Esito RT" is "result RT"
  [new RegExp(String.raw`^(?:test (?=date))?(results?|status|report no|date)\b\.?(?: of)? (${METHOD})$`, 'i'), '$2 $1'],
  // "RT Exam", "Visual Insp."
  [/^([rupmv]t|visual|nde) (?:exam(?:ination)?|insp(?:ection)?|test(?:ing)?)\b\.?$/i, '$1'],
  // "N° Iso"
  [/^n[°ºor]\.? (?!of\b)(\S.*)$/i, '$1 no'],
  [/\bqual\b\.?(?! date)/gi, 'qualified'],
  [/\bdrg\b\.?/gi, 'dwg'],
  [/\biso(?:metrics?)?\b\.? ?(?:dwg|drawing)s?\b\.?/gi, 'drawing'],
  // "Ht. # 1", "Cast No."
  [/\b(?:ht|cast|melt|charge)\b\.?(?= ?(?:#|no|\d))/gi, 'heat'],
  [/\bseam\b/gi, 'weld'],
  // "Heat Numbers Comp. 2"
  [/\b(?:comp(?:onent)?|item|piece|side|part)\b\.? ?(?=(?:[12]|[AB])$)/i, ''],
  [/\bnumbers?\b/gi, 'no'],
  [/\bidentification\b/gi, 'id'],
  [/\bresults\b/gi, 'result'],
  // "Thickness Range Min"
  [/\brange (?=m(?:in|ax)\b)/gi, ''],
  // "Test details" over "Date"
  [/\bdetails? (?=\S)/gi, ''],
  [/\bmat['’]l\b/gi, 'material'],
  [/\bspecifications?\b/gi, 'spec'],
  // "NDE Acc/Rej"
  [/\b(?:acc\w*\.? ?\/ ?rej\w*\.?|sat\w*\.? ?\/ ?unsat\w*\.?|pass ?\/ ?fail|a ?\/ ?r\b|p ?\/ ?f\b)/gi, 'result'],
  [/\brep\b\.?(?= ?(?:#|no\b))/gi, 'report'],
  // "UT / RT" over "Method", "Report" and "Result"
  [/^[rump]t ?\/ ?[rump]t (?=method|report|result)/i, 'nde '],
  // "Final VT"
  [/^final (?=(?:vt|visual)\b)/i, ''],
  // "RT" under "Inspection"
  [/^(?:inspection|examination|testing) (?=(?:visual|[rupmv]t)\b)/i, ''],
  // "RT Rep.", "RT Res."
  [/^([rupmv]t|nde) rep\b\.?$/i, '$1 report'],
  [/^([rupmv]t|nde) res\b\.?$/i, '$1 result'],
  // "RT1 Date"
  [/\b([rupmv]t) ?1\b/gi, '$1'],
  // "RT / Date" over "Acc 5/14/24"
  [/\b([rupmv]t|visual) ?\/ ?date\b/gi, '$1'],
  // "VT wynik / result"
  [/\b([a-z]{2,})\b\.?(?: ?\/ ?| )\1\b/gi, '$1'],
  // "N° PV Report"
  [/\b([a-z]{2,}) no\b\.?(?: ?\/ ?| )\1$/i, '$1 no'],
  [/\bndt\b/gi, 'nde'],
  [/\bnde (?=(?:[rupmv]t|paut|visual|radio|ultra|penetr|magnet)\w*)/gi, ''],
  // "Range of approval"
  [
    /\b(?:qualified|qualification) (?:range|for)\b|\brange (?:of )?(?:qualified|qualification|approval)\b/gi,
    'qualified',
  ],
  [/\bnde type\b/gi, 'nde method'],
  // "Pipe Dia.", "Nominal Wall Thickness"
  [
    /\b(?:pipe|plate|dimensions?|nom(?:inal)?\b\.?) (?=dia|thk|thick|wall|size|sch|nps|outside|o\.?d\b|w\.?t\b|d ?x ?[st]\b)/gi,
    '',
  ],
  // "RT Complete Date", "VT Insp. Date"
  [/(?<=\S )(?:complet(?:e|ed|ion)|insp(?:ection)?|exam(?:ination)?)\b\.? (?=date\b)/gi, ''],
  // "RT - First Shot" beside "RT - After Repair"
  [/ ?[-–]? ?\b(?:first|1st|initial|original) (?:shoo?t|exam(?:ination)?)\b/gi, ''],
  [/\bweld(?:ing)? (?=wps\b)/gi, ''],
  // The app's own workbook has the day of the test under it.
  [/^qualified$/i, 'date qualified'],
  // "X-Ray #"
  [/ ?#$/, ' no'],
]

export const plainHeading = (heading: string): string => applied(RULES, heading)
