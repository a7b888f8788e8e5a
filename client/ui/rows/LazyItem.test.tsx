// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { LazyItem } from './LazyItem.tsx';

// React warns about updates wrapped in `act` unless this flag is set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('an item that the Tab key reaches before it was drawn is drawn, and has the focus inside', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('ul')));
  await act(async () =>
    root.render(
      ['Paper Planets', 'Small Hours'].map((title, index) => (
        <LazyItem key={title} startsShown={index === 0}>
          <button type="button">{title}</button>
          <button type="button">Remove {title}</button>
        </LazyItem>
      )),
    ),
  );
  // The second item starts unshown, so its `li` has no children and is itself the tab stop.
  const [, far] = document.querySelectorAll('li');
  expect(far?.childElementCount).toBe(0);
  expect(far?.tabIndex).toBe(0);
  // Focusing the `li` runs its focus handler, which renders the buttons synchronously. Focus
  // didn't come from further down, so the first button gets it, not "Remove".
  await act(async () => far?.focus());
  expect(document.activeElement?.textContent).toBe('Small Hours');
});
