// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { fill, findField, render, unmount } from '#core/testing/screen.ts';
import { EmojiSearch } from './EmojiSearch.tsx';

// Each test renders into the document, so the view is removed before the next one.
afterEach(unmount);

test('Enter picks the first emoji that was found', async () => {
  const onPick = vi.fn();
  render(() => <EmojiSearch onPick={onPick} noneText={() => ''} />);
  const pressEnter = async () =>
    (await findField('Search emoji')).dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }),
    );
  // Nothing has been typed yet, so this press must pick nothing. Otherwise the exact list of calls
  // below would have a second entry.
  await pressEnter();
  await fill('Search emoji', 'pizza');
  await pressEnter();
  expect(onPick.mock.calls).toEqual([['🍕']]);
});
