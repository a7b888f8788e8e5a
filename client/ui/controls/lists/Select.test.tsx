// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { Select } from './Select.tsx';

test('typing on a closed list opens it at the matching row without choosing it', async () => {
  // React expects this flag wherever `act` is used outside a test library that sets it.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const onChange = vi.fn();
  const choices = ['5 minutes', '10 minutes', '1 hour', '1 day'].map(text => ({ value: text, text }));
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() =>
    root.render(<Select aria-label="Timeout Sam" value={undefined} choices={choices} onChange={onChange} />),
  );
  // Keys go to whatever has the focus: first the closed button, then the focused row of the open
  // list.
  const type = (key: string) =>
    act(() =>
      document.activeElement?.dispatchEvent(
        new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
      ),
    );
  document.querySelector('button')?.focus();
  await type('1');
  expect(document.activeElement?.textContent).toBe('10 minutes');
  // The list continues the button's word. "1 " moves from "10 minutes" to "1 hour", then "1 d" to
  // "1 day". The space counts because a letter came before it.
  for (const letter of ' d') await type(letter);
  expect(document.activeElement?.textContent).toBe('1 day');
  expect(onChange).not.toHaveBeenCalled();
  await act(() => (document.activeElement as HTMLElement).click());
  expect(onChange).toHaveBeenCalledExactlyOnceWith('1 day');
  await act(() => root.unmount());
});
