// Which sentences of a specification ask for something.

/** Whole words or phrases, in either case. */
const CUES = new RegExp(
  `(?<!\\w)(?:${[
    /shall|must|mandatory/,
    /(?:is|are|be) required|required to|requires?/,
    /(?:is|are) (?:not )?to|(?:has|have) to/,
    /minimum of|not less than|not more than|not exceed/,
    /(?:is|are|be|not) (?:permitted|allowed|acceptable)|unacceptable/,
    /prohibited|may not/,
    /prior to/,
    /(?:[Cc]ontractor|[Ff]abricator|[Ss]upplier|[Vv]endor|[Ww]elders?|[Ee]ngineer|[Ii]nspector|laboratory) will/,
    /will (?:not )?be (?:\w+ly )?\w+(?:ed|ne|en|de|ld|pt)/,
    /no (?:\w+ ){1,12}may/,
    /(?:is|are) (?:a )?(?:hold|witness) points?/,
    /(?:is|are) responsible for/,
  ]
    .map(cue => cue.source)
    .join('|')})(?!\\w)`,
  'i',
)

export const asksInWords = (text: string): boolean => CUES.test(text)

/** Verbs that open an order: "Notify the Engineer", "After each repair, examine the weld again". */
const ORDERS =
  'align|allow|apply|arrange|bevel|calibrate|check|clean|complete|conduct|confirm|correct|cut|deliver|deposit|do not|employ|ensure|examine|follow|furnish|grind|identify|inspect|install|isolate|keep|limit|maintain|make|measure|never|notify|obtain|perform|place|preheat|prepare|protect|provide|qualify|radiograph|re-?examine|reject|remove|replace|retain|retest|select|stamp|store|submit|take|tag|use|verify'
/** These are nouns as well: "Test pressure", "Weld metal", "Repair procedures". */
const ORDERS_OR_NOUNS = 'hold|mark|purge|record|repair|report|test|weld'
const NOUN_GOES_ON =
  'and|are|as-built|area|certificate|coupon|data|date|drawing|duration|equipment|fluid|gas|is|joint|log|map|maps|medium|metal|number|of|or|package|period|piece|point|pressure|procedure|rate|record|report|result|shall|size|specimen|symbol|temperature|time|weld|will'
const VERB = `(?:${ORDERS})\\b|(?:${ORDERS_OR_NOUNS})\\s+(?!(?:${NOUN_GOES_ON})s?\\b)\\w`
const OPENING = `(?:after|before|when|where|if|unless|until|upon|prior|for|in|at|on|during|once|except|as|following|with|within|using)\\b[^,:]{1,160},\\s(?:then\\s)?`
const LABEL = '[A-Z][\\w ,/()-]{2,50}:\\s'
const ORDER = new RegExp(`^[“"(]?(?:${LABEL})?(?:${OPENING})?(?:${VERB})`, 'i')

/** Many owners write no "shall". */
export const isOrder = (sentence: string): boolean => ORDER.test(sentence) || /(?<!\w)do not(?!\w)/i.test(sentence)

/** In lists of short entries the colon stands for "shall be": "Welders: Qualified to ASME Section IX". */
export const isShortOrder = (item: string): boolean =>
  /^(?!Note|Table|Figure|Example|Doc|Rev|Date|Title|Project|Client|Page)[A-Z][\w ,/()-]{2,50}:\s[A-Z\d][\w/-]*(?:\s\S+){2}/.test(
    item,
  )
