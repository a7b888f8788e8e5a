// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { leave, press, see, show } from '#core/testing/screen.ts';
import { FromTop, SectionPage } from './SectionPage.tsx';

afterEach(leave);

function Shelves() {
  const [shelf, setShelf] = useState('Films');
  return (
    <SectionPage icon="🎬" title="Shelves" hint="">
      <FromTop key={shelf} />
      <p>{shelf} are here</p>
      <button type="button" onClick={() => setShelf('Shows')}>
        Shows
      </button>
    </SectionPage>
  );
}

test('opens another section at its top, however far the last one was scrolled', async () => {
  show(Shelves);
  await see('Films are here');
  const page = document.querySelector('.scroll');
  page?.scrollTo({ top: 300 });
  await press('Shows');
  await see('Shows are here');
  expect(page?.scrollTop).toBe(0);
});
