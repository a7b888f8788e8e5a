// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { okey101Engine } from '#rules/tablegames/okey/okey101Rules.ts';
import { useOkeyHand } from './useOkeyHand.ts';

test('keeps staged melds until they are played, and does not stage a tile that comes back from the table', () => {
  const dealt = okey101Engine.init({ seed: 7, players: 4 });
  const [all = []] = dealt.hands;
  let hand = all;
  // Reads `hand` on each render, so assigning it and rerendering imitates a new game state.
  const table = renderHook(() =>
    useOkeyHand({ game: 'okey101', state: { ...dealt, hands: dealt.hands.with(0, hand) } }, 0),
  );
  const meld = all.slice(0, 3);
  table.current().stage(meld);
  table.rerender();
  expect(table.current().staged).toEqual([meld]);

  // The three staged tiles leave the hand, which must also remove them from the stored groups.
  hand = all.slice(3);
  table.rerender();
  expect(table.current().staged).toEqual([]);
  // The third tile returns. If its group were still remembered, it would be staged again instead
  // of landing on the rack.
  hand = all.slice(2);
  table.rerender();
  expect(table.current()).toMatchObject({ staged: [], rack: expect.arrayContaining(all.slice(2)) });
});
