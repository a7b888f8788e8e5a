// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import { ScrollToTop, SectionPage } from './SectionPage.tsx';

afterEach(unmount);

/**
 * A page with two sections. The key gives `ScrollToTop` a new instance for each section, while the
 * `SectionPage` around it stays mounted.
 */
function Shelves() {
  const [shelf, setShelf] = useState('Films');
  return (
    <SectionPage icon="🎬" title="Shelves" hint="">
      <ScrollToTop key={shelf} />
      <p>{shelf} are here</p>
      <button type="button" onClick={() => setShelf('Shows')}>
        Shows
      </button>
    </SectionPage>
  );
}

// The scrolled element is looked up once and checked again at the end, so the test relies on both
// sections sharing it.
test('opens another section at its top, however far the last one was scrolled', async () => {
  render(Shelves);
  await waitForText('Films are here');
  const page = document.querySelector('.scroll');
  page?.scrollTo({ top: 300 });
  await click('Shows');
  await waitForText('Shows are here');
  expect(page?.scrollTop).toBe(0);
});
