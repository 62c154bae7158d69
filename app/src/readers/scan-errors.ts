// Mends what scanning does to words in capitals: "QUALlFlCATlON REC0RD", "lNSPECTION", "RAD1OGRAPHY".

const SIGNS: Record<string, string> = { 0: 'O', 1: 'I', l: 'I' }

/** For telling words apart, not for numbers: those of welds and heats may mix digits and capitals. */
export const withoutScanErrors = (text: string): string =>
  text.replace(/(?<=[A-Z])[0l](?=[A-Z])|(?<=[A-Z]{2})1(?=[A-Z]{2})|(?<!\w)[0l](?=[A-Z]{4})/g, sign => SIGNS[sign]!)
