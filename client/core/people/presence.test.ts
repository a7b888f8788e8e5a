// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { emitHubLost } from '../hub/chatHub.ts';
import { renderHook } from '../testing/renderHook.ts';
import { friends } from './friends.ts';
import { presenceOf, useInMyRoom, usePresence } from './presence.ts';

test('busy takes precedence over idle, and people without a connection are offline', () => {
  // Ada is in all three sets and comes out as `dnd`, because `presenceOf` checks that set before
  // `away`. Theo is only in `dnd`, and `online` is checked first, so he is offline.
  const sets = {
    online: new Set(['ada', 'sam', 'noor']),
    away: new Set(['ada', 'sam']),
    dnd: new Set(['ada', 'theo']),
  };
  expect(['ada', 'sam', 'noor', 'theo'].map(id => presenceOf(id, sets))).toEqual([
    'dnd',
    'idle',
    'online',
    'offline',
  ]);
});

test('shows "In My Room" only for friends, and not after the connection is lost', () => {
  const stop = usePresence.getState().start();
  // Both are online and in their dens, so only the list of friends tells them apart.
  usePresence.setState({ online: new Set(['sam', 'theo']), denUsers: new Set(['sam', 'theo']) });
  friends.replace([{ id: 'sam' } as PublicUser]);
  const sam = renderHook(() => useInMyRoom('sam'));
  const theo = renderHook(() => useInMyRoom('theo'));
  expect([sam.current(), theo.current()]).toEqual([true, false]);
  // This empties `denUsers` but leaves `online` alone, and it works only while the store is
  // started.
  act(() => emitHubLost());
  expect(sam.current()).toBe(false);
  stop();
});
