// @vitest-environment happy-dom
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { Loaded } from './Loaded.tsx';

/**
 * The expected text has no space before "Retry" because `textContent` joins the message and the
 * default button label directly.
 */
const REASON = 'The server sleeps.Retry';

// An error takes the place of the loading text, but it stays above data that is already there.
// Earlier data that is empty counts as loading, since the new request may find something.
test.each([
  [{ data: undefined, error: '' }, 'Loading'],
  [{ data: undefined, error: 'The server sleeps.' }, REASON],
  [{ data: [], error: '' }, 'Nobody is banned.'],
  [{ data: ['Theo'], error: '' }, 'Theo'],
  [{ data: ['Theo'], error: 'The server sleeps.' }, `${REASON}Theo`],
  // The data of the previous request, while the new one is loading.
  [{ data: [], error: '', isEarlier: true }, 'Loading'],
  [{ data: ['Theo'], error: '', isEarlier: true }, 'Theo'],
])('%o is shown as "%s"', (from, text) => {
  const page = document.createElement('div');
  page.innerHTML = renderToStaticMarkup(
    <Loaded from={{ ...from, reload: async () => undefined }} loading="Loading" empty="Nobody is banned.">
      {people => people.join()}
    </Loaded>,
  );
  expect(page.textContent).toBe(text);
});
