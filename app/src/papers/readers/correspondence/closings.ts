// How letters greet and close, in capitals or not. Each stands alone on its line.

export const SALUTATION =
  /^\s*(?:dear\b.{1,80}|(?:(?:ladies and )?gentlemen|(?:to )?whom it may concern|sirs?|(?:sir|madam)(?: ?\/ ?| or )(?:sir|madam))[\s:,.;-]*)$/i

/** What else is signed stands beside it: "Sincerely,      Approved:". */
export const CLOSING =
  /^\s*(?:(?:with )?(?:(?:my|our) )?(?:(?:best|kind|kindest|warm|warmest) )?regards|(?:thanks|thank you) and regards|(?:yours )?(?:very |most )?(?:truly|sincerely|faithfully|respectfully|cordially)(?: yours| submitted)?)[,.!]?(?:\s{2}.*)?$/i

/** Under a short note thanks alone stand above the name. */
export const isClosing = (line: string): boolean =>
  CLOSING.test(line) || /^\s*(?:many )?(?:thanks|thank you)[,.!]?\s*$/i.test(line)
