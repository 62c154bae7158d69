// A function that later features wrap: callers simply call it.
//   persist.extend(next => (...changed) => { recordChanges(changed); next(...changed) })

export function extendable<F extends (...args: never) => unknown>(first: F) {
  let chain = first
  const call = ((...args) => chain(...args)) as F
  return Object.assign(call, {
    extend(wrap: (next: F) => F): void {
      chain = wrap(chain)
    },
  })
}
