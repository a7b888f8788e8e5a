/*
 * Checks the sentence shown for a call, for both the caller and the called person, by rendering it
 * to static HTML and comparing the plain text.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it } from 'vitest';
import { CallSentence } from './CallMessage.tsx';

// A null duration means that no call took place. 3,720 seconds are 3,600 + 120, hence 1 hour 2
// minutes.
it.each([
  ['call', true, 3_720, 'Sam started a call that lasted 1 hour 2 minutes.'],
  ['call', false, 4, 'Maya started a call that lasted a few seconds.'],
  ['call', true, null, 'Your call to Maya was not answered.'],
  ['call', false, null, 'You missed a call from Maya.'],
  ['call-declined', true, null, 'Call from Sam was declined.'],
  ['call-busy', true, null, 'Maya was already in another call.'],
  ['call-busy', false, null, 'You were already in another call when Maya called.'],
])(
  'describes a %s (made by the reader: %s, duration: %s)',
  (systemType, isMine, callDurationSeconds, expected) => {
    const event = { systemType, callDurationSeconds };
    const html = renderToStaticMarkup(<CallSentence event={event} isMine={isMine} me="Sam" other="Maya" />);
    // Tags are removed, so markup around names or durations doesn't affect the comparison.
    expect(html.replace(/<[^>]+>/g, '')).toBe(expected);
  },
);
