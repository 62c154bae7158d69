// Tells whether an alloy that was found in a weld can be the one that was asked for. Reports, analyzers, standards and
// fillers all name them differently: TP316L, SS-316, 1.4404, S31603 and ER316L are one.

/** An analyzer sees no carbon, so 304 and 304L are one; nor can it part what only differs in a trace. */
const ALLOYS: [alloy: string, names: string][] = [
  ['304', '(?:TP|SS|WP|ER?|F|CF|S)?[ -]?30[48][LH]*|1\\.43(?:01|06|07|11)|S304\\d\\d|S308\\d\\d|18[-/]8|CF[38]'],
  ['316', '(?:TP|SS|WP|ER?|F|S)?[ -]?316(?:[LH]+|TI)?|1\\.44(?:0[14]|3[256]|29)|1\\.4571|S316\\d\\d|CF[38]M'],
  ['321 or 347', '(?:TP|SS|WP|ER?|F|S)?[ -]?3(?:21|47)H?|1\\.45(?:41|50)|S3(?:21|47)\\d\\d'],
  ['duplex 2205', '(?:SAF ?)?22(?:05|09)|S3(?:1803|2205)|1\\.4462|F(?:51|60)'],
  ['super duplex', '(?:SAF ?)?25(?:07|94|95)|S32(?:750|760)|1\\.4(?:410|501)|F5[35]'],
  [
    '1¼Cr-½Mo',
    '1(?:[.,]25|[ -]?1/4)?[ -]?CR[ -]*(?:0?[.,]5|1/2)[ -]?MO|(?:P|F|T|WP)[ -]?1[12]|13CRMO4-?5|1\\.7335|B2L?',
  ],
  ['2¼Cr-1Mo', '2(?:[.,]25|[ -]?1/4)[ -]?CR(?:[ -]*1[ -]?MO)?|(?:P|F|T|WP)[ -]?22|10CRMO9-?10|1\\.7380|B3L?'],
  ['5Cr-½Mo', '5[ -]?CR(?:[ -]*(?:0?[.,]5|1/2)[ -]?MO)?|(?:P|F|T|WP)[ -]?5|502'],
  ['9Cr-1Mo', '9[ -]?CR(?:[ -]*1[ -]?MO)?(?:[ -]?V)?|(?:P|F|T|WP)[ -]?9[12]?|X10CRMOVNB9-?1|1\\.4903|B[89]'],
  ['carbon steel', 'carbon steel|CS|A106|A53|A105|A234 WPB|A333|A350|API ?5L|C10\\d\\d|P2[36]5GH'],
  ['alloy 625', '(?:inconel|alloy|ERNICRMO)?[ -]?625|N06625|ERNICRMO-?3'],
  ['alloy 825', '(?:incoloy|alloy)?[ -]?825|N08825'],
  ['alloy 400', '(?:monel|alloy)[ -]?400|N04400'],
]

const NAMES = new RegExp(
  `(?<![\\w.,/])(?:A(?:182|213|234|240|312|335|358|376|387|403|420|789|790|815)[ /-]*(?:GR\\.? ?)?)?(?:${ALLOYS.map(([, names]) => `(${names})`).join('|')})(?![\\d.,]*\\w)`,
  'gi',
)

/** Those that the text names; none where it names others. */
const alloysIn = (text: string): string[] =>
  Array.from(text.matchAll(NAMES), ([, ...found]) => ALLOYS[found.findIndex(Boolean)]![0])

/** Only where both are known and nothing fits; a filler richer than its pipe is somebody's choice. */
export function isOtherAlloy(found = '', specified = ''): boolean {
  const [all, wanted] = [alloysIn(found), alloysIn(specified)]
  return wanted.length > 0 && all.some(alloy => !wanted.includes(alloy) && !MAY_STAND_FOR[alloy]?.includes(wanted[0]!))
}

/** Weld metal that is right for another pipe. */
const MAY_STAND_FOR: Record<string, string[]> = {
  '316': ['304'],
  '321 or 347': ['304'],
  'super duplex': ['duplex 2205'],
  'alloy 625': ['alloy 825', 'super duplex', 'duplex 2205', '316', '304', 'carbon steel'],
}
