// How every printed report looks. It is paper: black on white, whatever the window's theme.

export const RPT_CSS = `
  body { margin: 0; font: 10.5pt/1.3 Arial, Helvetica, sans-serif; color: #1c1c1c; background: #fff }
  h1 { font-size: 18pt; line-height: 1.15; margin: 2pt 0 }
  h2 { font-size: 12.5pt; margin: 14pt 0 5pt; padding-bottom: 2pt; border-bottom: 1.5pt solid #d9691e; break-after: avoid }
  h3 { font-size: 11pt; margin: 10pt 0 4pt; break-after: avoid }
  p { line-height: 1.4; margin: 4pt 0 }
  p.pre { white-space: pre-line }
  ul { margin: 4pt 0; padding-left: 16pt }
  table { width: 100%; border-collapse: collapse; font-size: 9.5pt }
  th, td { border: 0.75pt solid #b5b5b5; padding: 2.5pt 5pt; text-align: left; vertical-align: top }
  th { background: #f1f0ee }
  tr { break-inside: avoid }
  .muted { color: #6b6b6b }
  .good { color: #16713a; font-weight: bold }
  .bad { color: #b3261e; font-weight: bold }
  .report-head { display: flex; justify-content: space-between; gap: 18pt; border-bottom: 2.25pt solid #1c1c1c; padding-bottom: 7pt; margin-bottom: 8pt }
  .report-head aside { flex: none; text-align: right }
  table.meta { width: auto; margin-left: auto }
  table.meta td { border: 0; padding: 1pt 0 1pt 10pt; font-weight: bold }
  table.meta td:first-child { color: #6b6b6b; font-weight: normal }
  table.sign { break-inside: avoid; margin-top: 8pt }
  table.sign tr { height: 34pt }
  table.sign thead tr { height: auto }
  table.sign th:first-child { width: 20% }
  table.sign th:last-child { width: 16% }
`
