// A choice kept on this computer, such as the theme or the hidden columns.
// When the computer refuses to store it, it lasts until the window closes.

export function remembered<T>(key: string, unset: T) {
  let value: T | undefined
  return {
    get(): T {
      if (value === undefined) value = read(key) ?? unset
      return value as T
    },
    set(next: T): void {
      value = next
      try {
        if (next === unset) localStorage.removeItem(key)
        else localStorage.setItem(key, typeof next === 'string' ? next : JSON.stringify(next))
      } catch {}
    },
  }

  // Plain words are stored bare, everything else as JSON.
  function read(name: string): T | undefined {
    try {
      const text = localStorage.getItem(name)
      if (text === null) return undefined
      return typeof unset === 'string' ? (text as T) : JSON.parse(text)
    } catch {
      return undefined
    }
  }
}
