// Mends what the engine for phrases takes for another sign.

/** Signs that look alike, told apart by those beside them. */
export function withLikelySigns(text: string): string {
  const likely = LIKELY.reduce((mended, [wrong, right]) => mended.replace(wrong, right), text)
  // Alone, nothing shows how high they are; a small x is a cross, or stands between two lengths.
  return /^[A-Z\d]*[jsvwc][A-Z\d]*$/.test(likely) ? likely.toUpperCase() : likely
}

const LIKELY: readonly [wrong: RegExp, right: (found: string) => string][] = [
  [/(?<=\d)[lI](?=\d)/g, () => '1'],
  [/(?<=\d)(?:[OoC]+(?=\d)|[Oo]+(?![A-Za-z])(?<!H2O))/g, found => '0'.repeat(found.length)],
  [/""$/, () => '"'],
  [/°°/g, () => '°'],
  // "weldS"
  [/(?<=[a-z]{3})[CSVWXZ]$/, found => found.toLowerCase()],
  // "Materia!", but no "Yes!!"
  [/(?<=[a-z]{3})!$/, () => 'l'],
  [/(?<=^[A-Z]{2,})o$/, () => 'O'],
  // "C0UPLING", "L0M-ISO" and "0VF-7781", but no heat such as "K04".
  [/(?<![A-Z\d])(?=[A-Z0]*[A-Z]0*[A-Z])[A-Z0]*[A-Z](?![A-Z\d])/g, found => found.replaceAll('0', 'O')],
  [/(?<![A-Z\d])(0D|0F|P0|N0|IS0)(?![A-Z\d])/, found => found.replace('0', 'O')],
  [/(?<=^V?)[lI]{2,3}(?![A-Za-z\d])/, found => 'I'.repeat(found.length)],
  [/^[1l](?=\.D\b)/, () => 'I'],
  // "l.5", "Ist" and the P-Number "Pl"
  [/^l(?=\.\d)|^[Il](?=st$)|(?<=^P)l$/, () => '1'],
  // "Groove: All,Fillet: All"
  [/(?<=[A-Za-z]),(?=[A-Z][a-z])/g, () => ', '],
  [/^TTEM(?=S?$)/, () => 'ITEM'],
  [/(?<=[a-z])0(?=[a-z])/g, () => 'o'],
  [/(?<![A-Z\d])0(?=[a-z]{2})/, () => 'O'],
  [/(?<=^A)[Il1]{2}$(?<!11)/, () => 'll'],
  [/(?<=[a-z])I+(?![A-Z])/g, found => 'l'.repeat(found.length)],
  [/^I(?=bs?$)/, () => 'l'],
  [/(?<=[A-Z])l(?=[A-Z]|-[A-Z\d])|^l(?=[cdfghkmnpqrstvwxz][a-z])/g, () => 'I'],
]
