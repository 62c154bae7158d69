// A table of things by name that features fill in. A name that is taken already throws:
// the second feature would silently take the first one's place.

export function registry<Thing>(kind: string): Record<string, Thing> {
  return new Proxy<Record<string, Thing>>(Object.create(null), {
    set(all, name: string, thing) {
      if (name in all) throw new Error(`The ${kind} "${name}" is registered twice.`)
      all[name] = thing
      return true
    },
  })
}
