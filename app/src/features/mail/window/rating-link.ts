// The link on which a client rates a job.

interface RatedJob {
  job: string
  client: string
  contact: string
  /** What is rated: the service, or this program. */
  product?: string
}

/** A company's own survey stays as it was entered; the maker's `page` is told what is rated. */
export function ratingLink(
  entered: string,
  { product = 'service', job, client, contact }: RatedJob,
  page: string,
): string {
  const base = entered.trim()
  const place = page.replace(/^https?:\/\//i, '').toLowerCase()
  if (!place || !base.toLowerCase().includes(place)) return base
  const told = Object.entries({ j: job, c: client, n: contact }).filter(([, value]) => value)
  return `${base.split('?', 1)[0]}?${new URLSearchParams([['p', product], ...told])}`
}
