// Long lists are drawn as far as they are read: more rows follow shortly before the user scrolls to the last one.

/** Answers what names the last row in its box after each redraw; nothing, where all rows are drawn. */
export function whenNear(drawMore: () => void): (box: Element | null, last: Element | null | false) => void {
  let watching: IntersectionObserver | undefined
  return (box, last) => {
    watching?.disconnect()
    if (!last) return
    watching = new IntersectionObserver(seen => seen.some(({ isIntersecting }) => isIntersecting) && drawMore(), {
      root: box,
      rootMargin: '400px',
    })
    watching.observe(last)
  }
}
