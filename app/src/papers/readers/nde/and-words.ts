// How people join numbers in a cell: "S1, S2 & S3", "4 und 5", "W-4 thru W-9", "ST1 bis ST5".

/** Also in languages that reports are not translated from word by word. "Ja" is Finnish. */
export const AND = 'and|und|et|y|e|en|og|och|i|și|si|ve|ja|dan|и|та'

export const TO = 'to|thru|through|t/m|bis|a|à|au|al|do|tot|till?|até|fino a'
