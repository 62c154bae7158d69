/** "Dec 31, 2:05 PM" */
export function timeText(time: string | null): string {
  const at = new Date(time ?? '')
  // Text that is no date gives NaN here and shows as a dash.
  if (Number.isNaN(at.getTime())) return '—'
  return at.toLocaleString('en', { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' })
}
