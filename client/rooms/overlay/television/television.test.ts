/*
 * Checks which shared screen goes on the TV for a list of screens and the user's earlier choices.
 */
import { expect, test } from 'vitest';
import { getShareToShow, type ShareChoice } from './shareToShow.ts';

/**
 * Each row names only the choices that matter to it, and the others come from here.
 */
const nothing: ShareChoice = { picked: null, shown: null, off: null };
const shares = (...ids: readonly string[]) => ids.map(id => ({ id }));

test.each([
  ['shows the first shared screen automatically', ['own', 'ines'], nothing, 'own'],
  ['keeps the current screen when someone else shares theirs', ['own', 'ines'], { shown: 'ines' }, 'ines'],
  ['shows the selected screen', ['own', 'ines'], { picked: 'ines' }, 'ines'],
  ['does not bring back a screen that the user took off', ['ines'], { off: 'ines' }, undefined],
  ['shows the next screen when the one that was taken off ends', ['theo'], { off: 'ines' }, 'theo'],
  ['shows nothing if no screen is shared', [], { shown: 'ines' }, undefined],
])('%s', (_, ids, choice, shown) => {
  // Compares IDs, so that a row can expect `undefined` for an empty TV.
  expect(getShareToShow(shares(...ids), { ...nothing, ...choice })?.id).toBe(shown);
});
