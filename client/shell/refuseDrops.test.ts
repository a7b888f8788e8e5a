// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { refuseStrayDrops } from './refuseDrops.ts';

// The listeners sit on `window`, so one call serves all cases, even though each case replaces the
// body.
refuseStrayDrops();

// The last column is the outcome for the plain input and the textarea. `text/plain` outweighs
// `Files`, so the third case is taken there.
test.each([
  ['a link', ['text/uri-list', 'text/html', 'text/plain'], 'taken'],
  ['a file', ['Files'], 'refused'],
  ['text with a picture of it', ['text/plain', 'Files'], 'taken'],
])('dropping %s never replaces the app, and only text fields accept text', (_, types, inTextField) => {
  document.body.innerHTML = '<p></p><input type="checkbox"><input type="date"><input><textarea></textarea>';
  const outcomes = [...document.body.children].map(target => {
    const drop = new Event('drop', { bubbles: true, cancelable: true });
    target.dispatchEvent(Object.assign(drop, { dataTransfer: { types } }));
    return drop.defaultPrevented ? 'refused' : 'taken';
  });
  expect(outcomes).toEqual(['refused', 'refused', 'refused', inTextField, inTextField]);
});
