/** Reports the moves of a pressed pointer until it is released, also outside the element. */
export function followPointer(
  press: PointerEvent,
  moved: (event: PointerEvent) => void,
  released: (event: PointerEvent) => void = () => {},
) {
  const element = press.currentTarget as Element;
  const following = new AbortController();
  const { signal } = following;
  element.setPointerCapture(press.pointerId);
  element.addEventListener('pointermove', (event) => moved(event as PointerEvent), { signal });
  element.addEventListener(
    'lostpointercapture',
    (event) => {
      following.abort();
      released(event as PointerEvent);
    },
    { signal },
  );
}
