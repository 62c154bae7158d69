// Which sentences of a specification ask for something.

/** Whole words or phrases, in either case. */
const CUES = new RegExp(
  `(?<!\\w)(?:${[
    /shall|must|mandatory/,
    /(?:is|are|be) (?:not )?(?:required|needed|necessary)|required to|requires?/,
    /(?:is|are) subject to|may only/,
    /(?:is|are) exempt(?:ed)? from|needs? (?:only|to|(?:[\w'’]+ ){0,3}(?:consent|approval|agreement))|(?:is|are) due/,
    /quality levels? [^.]*appl(?:y|ies) to/,
    /(?:is|are) (?:not )?to|(?:has|have) to/,
    /minimum of|not less than|not more than|not exceed/,
    // "Hardness: max. 248 HV10", "DFT 280 µm min."
    /(?:max|min)(?:imum|\.)?:? \d+[^.;]{0,20}|\d+ ?(?:[µu]m|mm|mils?|H[BV]W?\d*|HRC) (?:max|min)/,
    /(?:is|are|be|not) (?:permitted|allowed|accepted|acceptable)|unacceptable/,
    /prohibited|may not/,
    /prior to/,
    /(?:[Cc]ontractor|[Ff]abricator|[Ss]upplier|[Vv]endor|[Ww]elders?|[Ee]ngineer|[Ii]nspector|laboratory) (?:will|to)/,
    // "Welders to be qualified", but not "the welds to be examined are marked"
    /to be (?:\w+ly )?[\w-]+(?:ed|pt)(?!.* (?:is|are|was|were) )/,
    /will (?:not )?be (?:\w+ly )?\w+(?:ed|ne|en|de|ld|pt)/,
    /no (?:\w+ ){1,12}may/,
    /(?:is|are) (?:a )?(?:hold|witness|[HW])[ -]points?|(?:hold|witness|[HW])(?: \([HW]\))?[ -]points:/,
    /(?:is|are) responsible for/,
    // "The limits are 200 HB for carbon steel"
    /(?:is|are) limited to|(?:limits?|ranges?|maximum|minimum) (?:is|are)(?= [^.;]{0,20}\d)/,
  ]
    .map(cue => cue.source)
    .join('|')})(?!\\w)`,
  'i',
)

/**
 * The lookarounds in the expression keep "shall" from matching inside "shallow". A cue added there
 * reaches further than sentences: isHeading, isAppendix, isTitleInCapitals and the title search
 * turn down a line that matches, so a broad cue would cost headings and titles.
 */
export const asksInWords = (text: string): boolean => CUES.test(text)

/** Verbs that open an order: "Notify the Engineer", "After each repair, examine the weld again". */
const ORDERS =
  'adjust|advise|align|allow|apply|arrange|assign|avoid|bevel|bring|calibrate|carry out|check|clean|collect|complete|comply|conduct|confirm|coordinate|correct|cover|cut|deliver|demonstrate|deposit|develop|do not|document (?:the|each|all|any|every)|employ|ensure|establish|evaluate|examine|fill|follow|furnish|give|grind|handle|identify|include|inform|inspect|install|invite|isolate|keep|limit|locate|maintain|make|measure|monitor|never|notify|number|obtain|perform|place|preheat|prepare|prevent|protect|provide|qualify|radiograph|re-?examine|re-?inspect|re-?qualify|re-?test|re-?weld|reject|remove|replace|retain|schedule|select|separate|stamp|stop|store|submit|subject|take|tag|tighten|transfer|use|verify|witness|x-?ray'
/** These are nouns as well: "Test pressure", "Weld metal", "Repair procedures". */
const ORDERS_OR_NOUNS =
  'coat|dry|flush|hold|issue|mark|paint|purge|record|release|repair|report|review|support|test|weld'
/**
 * After one of the ambiguous words these show that it was a noun: "Test pressure" is no order,
 * "Test each weld" is. "no" counts only before a full stop, so "Report no. 5" is a noun and "Weld
 * no joint" still an order.
 */
const NOUN_GOES_ON =
  'and|are|as-built|area|by|certificate|colou?r|coupon|film|data|date|drawing|duration|equipment|fluid|gas|is|joint|log|map|maps|medium|metal|no(?=\\.)|number|of|or|package|period|piece|point|pressure|procedure|rate|record|report|result|shall|size|specimen|symbol|temperature|time|weld|will'
/**
 * The first set is enough by itself; the second needs another word after it, so "Repair" alone is
 * no order. The "s?" covers plurals of the listed nouns. The bare "|" needs a group around it
 * wherever this is inserted.
 */
const VERB = `(?:${ORDERS})\\b|(?:${ORDERS_OR_NOUNS})\\s+(?!(?:${NOUN_GOES_ON})s?\\b)\\w`
/**
 * It runs to the first comma and cannot cross a second one or a colon. Without the comma, "After
 * welding clean the joint" is not taken for an order.
 */
const OPENING = `(?:after|before|when|where|if|unless|until|upon|prior|for|in|at|on|during|once|except|as|following|with|within|using)\\b[^,:]{1,160},\\s(?:then\\s)?`
/**
 * From 3 to 51 characters before the colon. ORDER ignores case, so the capital is not enforced
 * there.
 */
const LABEL = '[A-Z][\\w ,/()-]{2,50}:\\s'
/**
 * "Joints: Before welding, carefully clean the bevel" passes as label, opening, adverb and verb,
 * and the first three may be absent. The anchor keeps out verbs further on, as in "The welder may
 * clean it".
 */
const ORDER = new RegExp(`^[“"(]?(?:${LABEL})?(?:${OPENING})?(?:\\w+ly\\s)?(?:${VERB})`, 'i')

/** Many owners write no "shall". */
export const isOrder = (sentence: string): boolean => ORDER.test(sentence) || /(?<!\w)do not(?!\w)/i.test(sentence)

/** In lists of short entries the colon stands for "shall be": "Welders: Qualified to ASME Section IX". */
export const isShortOrder = (item: string): boolean =>
  /^(?!Note|Table|Figure|Example|Doc|Rev|Date|Title|Project|Client|Page)[A-Z][\w ,/()-]{2,50}:\s[A-Z\d][\w/-]*(?:\s\S+){2}/.test(
    item,
  )
