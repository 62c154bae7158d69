// Specifications write "10 per cent", "ten percent" and "six (6) months". The patterns that look for values get
// all of these as "10%" and "6 months".

const WORDS: Readonly<Record<string, string>> = {
  one: '1',
  two: '2',
  three: '3',
  four: '4',
  five: '5',
  six: '6',
  seven: '7',
  eight: '8',
  nine: '9',
  ten: '10',
  twelve: '12',
  fifteen: '15',
  twenty: '20',
  'twenty-four': '24',
  'twenty-five': '25',
  thirty: '30',
  'forty-eight': '48',
  fifty: '50',
  'seventy-two': '72',
  'one hundred': '100',
}
/**
 * Longer words stand first because an alternation takes the first branch that fits. In SHARE a
 * `\b` also fits before a hyphen, so with "twenty" in front "one in twenty-five" would give 5%
 * instead of 4%.
 */
const WORD = Object.keys(WORDS)
  .sort((a, b) => b.length - a.length)
  .join('|')

/**
 * The figure in brackets wins over the word before it. Any hyphenated pair will do here, so
 * "thirty-six (36)" becomes "36" without an entry in WORDS.
 */
const IN_BRACKETS = new RegExp(`\\b(?:${WORD}|[a-z]+-[a-z]+)\\s*\\(\\s*(\\d+)\\s*(%?)\\)`, 'gi')
/**
 * The unit is only looked at, not consumed, so it stays in the text for the steps that follow.
 */
const BEFORE_UNIT = new RegExp(
  `\\b(${WORD})(?=[\\s-]+(?:per\\s?cent|clear|working|business|calendar|times|minutes?|hours?|days?|weeks?|months?|years?)\\b)`,
  'gi',
)

/** "One weld in ten", "1 in 10", "1 weld per 20 welds", "one out of every five". */
const SHARE = new RegExp(
  `(?<![\\d./-])\\b(${WORD}|\\d)\\s(?:(?:butt\\s|girth\\s)?(?:weld|joint)\\s)?(?:in|out of|per|of(?=\\s(?:every|each)))\\s(?:every\\s|each\\s)?(${WORD}|\\d{1,3})\\b(?!\\s(?:mm|m|inch|inches|feet|ft|hours?|days?|weeks?|months?|years?|minutes?)\\b|[.\\d])`,
  'gi',
)
/**
 * The keys of WORDS are in lower case; what is not among them, such as "20", is read as digits.
 */
const figure = (written: string): number => Number(WORDS[written.toLowerCase()] ?? written)

/**
 * The order matters, as later steps need the digits of earlier ones: "ten percent (10%)" becomes
 * "10 percent (10%)", then "10% (10%)", then "10%". A share is rounded to a whole percentage, so
 * "1 in 3" gives 33%.
 */
export const plainNumbers = (text: string): string =>
  text
    // Guide specifications leave choices in brackets.
    .replace(/\[(\d+)\]/g, ' $1 ')
    .replace(IN_BRACKETS, '$1$2')
    .replace(
      /\b(\d+)\s*\((?:[a-z]+(?:[- ][a-z]+)?)\)(?=\s*(?:per\s?cent|%|hours?|days?|months?|years?|minutes?))/gi,
      '$1',
    )
    .replace(/\b(?:1\s?½|1[\s-]1\/2|one and (?:one|a)[\s-]half)(?=\s+times)/gi, '1.5')
    .replace(/\bhalf an hour\b/gi, '30 minutes')
    .replace(/\bhalf a year\b/gi, '6 months')
    .replace(/\ban hour\b/gi, '1 hour')
    .replace(/\b(?:a|the) (day|week|month)(?= (?:before|ahead|earlier|in advance)\b)/gi, '1 $1')
    .replace(/\btwice(?= (?:the|its)\b)/gi, '2 times')
    .replace(/\b(?:annually|yearly|once (?:a|every|per) year)\b/gi, 'every 12 months')
    .replace(BEFORE_UNIT, word => WORDS[word.toLowerCase()]!)
    .replace(SHARE, (_, some: string, all: string) => `${Math.round((100 * figure(some)) / figure(all))}%`)
    .replace(/(\d)[\s-]*per\s?cent(?:age)?\b/gi, '$1%')
    .replace(/(?<!\d)(\d{1,3}%) ?\( ?\1 ?\)/g, '$1')
