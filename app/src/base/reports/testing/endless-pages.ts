/** Ten branches, each with the same ten, and so on: a billion pages, as a file of some lines can have. */
export function endlessPages(): string {
  const branches = Array.from({ length: 9 }, (_, level) => {
    const inside = Array(10)
      .fill(`${level + 3} 0 R`)
      .join(' ')
    return `<</Type/Pages/Count ${10 ** (9 - level)}/Kids[${inside}]>>`
  })
  const objects = ['<</Type/Catalog/Pages 2 0 R>>', ...branches, '<</Type/Page/MediaBox[0 0 612 792]/Resources<<>>>>']
  let file = '%PDF-1.4\n'
  const places = objects.map((object, at) => {
    const place = `${file.length}`.padStart(10, '0')
    file += `${at + 1} 0 obj${object}endobj\n`
    return `${place} 00000 n \n`
  })
  const table = `xref\n0 12\n0000000000 65535 f \n${places.join('')}trailer<</Size 12/Root 1 0 R>>`
  return `${file}${table}\nstartxref\n${file.length}\n%%EOF\n`
}
