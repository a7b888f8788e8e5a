// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { Slider } from './Slider.tsx';

/**
 * Records each value the slider reports. It is called from `move` alone, so changes made by the
 * button don't appear in it.
 */
const onMoved = vi.fn();

function Volume() {
  const [value, setValue] = useState(80);
  const move = (next: number) => {
    onMoved(next);
    setValue(next);
  };
  return (
    <>
      <Slider label="Volume" value={value} min={0} max={100} onChange={move} />
      <button type="button" onClick={() => setValue(90)}>
        Louder
      </button>
    </>
  );
}

test('a finger that only scrolls past a slider does not change it', async () => {
  // React logs warnings about `act` unless this flag is set on the global object.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() => root.render(<Volume />));
  const slider = document.querySelector('input') as HTMLInputElement;
  const dispatch = (event: Event) => act(() => slider.dispatchEvent(event));

  await dispatch(new PointerEvent('pointerdown', { bubbles: true }));
  // Sets the value like a browser, without React noticing.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(slider, '55');
  // React listens at the root, so the event must bubble to reach the slider's handler.
  await dispatch(new Event('input', { bubbles: true }));
  expect(slider.value).toBe('55');
  await dispatch(new PointerEvent('pointercancel', { bubbles: true }));

  // A value that has changed in the meantime, such as the position of a film, is not reset.
  await dispatch(new PointerEvent('pointerdown', { bubbles: true }));
  await act(() => document.querySelector('button')?.click());
  await dispatch(new PointerEvent('pointercancel', { bubbles: true }));
  // The input event reports 55, and the first cancel goes back to 80, the value at the first
  // `pointerdown`. The second cancel adds no call, because the button had changed the value from
  // 80 to 90 in between.
  expect(onMoved.mock.calls).toEqual([[55], [80]]);
  await act(() => root.unmount());
});
