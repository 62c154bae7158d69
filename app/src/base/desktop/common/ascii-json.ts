/** Other letters than those of ASCII come as `\u0141`: such text is read several times as quickly, which counts for 20 MB. */
export const inAscii = (json: string): string =>
  json.replace(/[\u0080-\uffff]/g, sign => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`)
