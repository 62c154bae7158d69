/** Follows a pointer that was pressed in `place` until it is released, wherever that is. */
export function followPointer(
  place: HTMLElement,
  { pointerId }: PointerEvent,
  move: (event: PointerEvent) => void,
  end: () => void = () => {},
): void {
  const released = new AbortController()
  place.setPointerCapture(pointerId)
  place.addEventListener('pointermove', move, { signal: released.signal })
  place.addEventListener(
    'lostpointercapture',
    () => {
      released.abort()
      end()
    },
    { once: true },
  )
}
