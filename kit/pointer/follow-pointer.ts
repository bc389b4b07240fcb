/** Reports the moves of a pressed pointer, wherever it goes, until it is released. */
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
