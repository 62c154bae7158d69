// Tells a weld that was examined after its repair from one that still has to be repaired.

/** "Repair of crack found 2/15", "1st repair", "after repair R1" */
const MADE =
  /\b(?:repaired|re-?welded|reweld|after (?:the )?(?:\w+ )?(?:repair|grinding|rework|dressing)|re-?test after (?:\w+ )*(?:re-?weld|repair|excavat)\w*|repair (?:of|no\b|#|R?\d)|(?:\d(?:st|nd|rd)|first|second) repair)\b/i

/** "Ground out, re-tested OK", but an arc strike that was dressed out is no repair of the weld. */
const REWORKED =
  /\b(?:ground|grinding|dressed|blended|excavated)\b.*\b(?:re-?(?:test|insp|exam|check|[lmpru]\w?t\b|[dm]pi\b)\w*|tested again|now clear)\b/i

/** "To be repaired", "repair required", "hold for PWHT" */
const ASKED =
  /\brepair ?:|\b(?:to (?:be|follow|repair|cut|grind|re-?weld|weld|fix)|must|shall|will|required?|needed|pending|await\w*|not yet|hold|before|until|when|once|next|re-?sho+t|re-?take|only|suggest\w*|recommend\w*|propose\w*)\b/i

/** Of a text beside the weld's result */
export const tellsOfMadeRepair = (text: string): boolean =>
  (MADE.test(text) || REWORKED.test(text)) && !ASKED.test(text)

export const asksForMore = (text: string): boolean => ASKED.test(text)
