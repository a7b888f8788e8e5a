// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { click, fill, findField, openPageForEach, render } from '#core/testing/screen.ts';

openPageForEach('maya');

test('shows the character count only once when a text has reached its limit', async () => {
  // Imported inside the test, so this file doesn't load the board before the test runs.
  const { default: SuggestionsBoard } = await import('./SuggestionsBoard.tsx');
  render(() => <SuggestionsBoard onClose={() => undefined} />);
  await click('New idea');
  await fill('Details', 'a'.repeat(1_000));
  // Without a match the result is null, so the test fails for a missing count as well as for a
  // repeated one.
  expect(document.body.textContent?.match(/1000\/1000/g)).toHaveLength(1);
});

test('keeps the text while the form is hidden', async () => {
  const { default: SuggestionsBoard } = await import('./SuggestionsBoard.tsx');
  render(() => <SuggestionsBoard onClose={() => undefined} />);
  await click('New idea');
  await fill('Title', 'Porch swing');
  await click('Cancel');
  // This button toggles the form, so it shows the form again only if "Cancel" has hidden it.
  await click('New idea');
  expect((await findField('Title')).value).toBe('Porch swing');
});
