// What the maker signs of a release, and how versions follow each other.

export interface Release {
  version: string
  /** Of the zip, in base64. */
  sha512: string
  /** Of the zip, in bytes. */
  size: number
}

export const releaseMessage = ({ version, sha512, size }: Release): string => `TOLVEX-REL2|${version}|${sha512}|${size}`

/** 1.10 comes after 1.9, and 2.0 is 2. */
export function isNewer(version: string, than: string): boolean {
  const [a, b] = [version, than].map(one => one.split(/[.-]/).map(part => Number(part) || 0)) as [number[], number[]]
  const at = Array.from({ length: Math.max(a.length, b.length) }).findIndex((_, at) => (a[at] ?? 0) !== (b[at] ?? 0))
  return at >= 0 && (a[at] ?? 0) > (b[at] ?? 0)
}
