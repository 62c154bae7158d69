// A field that holds several names, parted by commas, suggests the next one. The browser compares its suggestions with
// all that stands in the field, so they begin with that.

export function installNextSuggestions(): void {
  document.addEventListener('focusin', suggestNext)
  document.addEventListener('input', suggestNext)
}

function suggestNext({ target }: Event): void {
  if (!(target instanceof HTMLInputElement) || target.dataset.holds !== 'several') return
  const before = /^.*[,;]\s*/.exec(target.value)?.[0] ?? ''
  for (const option of target.list?.options ?? []) {
    option.dataset.name ??= option.value
    option.value = before + option.dataset.name
  }
}
