/*
 * Tests undo and redo of a look by passing each returned history to the next call. The times are
 * plain numbers in milliseconds.
 */
import { expect, test } from 'vitest';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import { changeLook, type LookHistory, redoLook, undoLook } from './lookHistory.ts';

const start: LookHistory = { look: DEFAULT_APPEARANCE, past: [], future: [], flow: null };

test('undoes up to fifty steps, and a new change clears those that could be redone', () => {
  let history = start;
  // Makes one change more than can be undone. The sixty undos therefore stop at hue 1, not at the
  // initial 0.
  for (let hue = 1; hue <= 51; hue += 1) history = changeLook(history, { hue });
  expect(changeLook(history, { hue: 51 })).toBe(history);
  for (let step = 0; step < 60; step += 1) history = undoLook(history);
  expect(history.look.hue).toBe(1);

  history = redoLook(redoLook(history));
  expect(history.look.hue).toBe(3);
  history = redoLook(changeLook(history, { pet: 1 }));
  expect(history.look).toMatchObject({ hue: 3, pet: 1 });
  expect(undoLook(history).look).toMatchObject({ hue: 3, pet: 0 });
});

test('undoes quick changes to the same field together', () => {
  let history = changeLook(start, { hue: 1 }, 0);
  history = changeLook(history, { hue: 2 }, 900);
  history = changeLook(history, { hue: 3 }, 1_800);
  history = changeLook(history, { hue: 9 }, 5_000);
  // Only 100 ms after the last change, but to another field, so it is undone separately. The first
  // undo resets `sat` and leaves hue 9.
  history = changeLook(history, { sat: 9 }, 5_100);
  const looks = [undoLook, undoLook, undoLook].map(undo => {
    history = undo(history);
    return [history.look.hue, history.look.sat];
  });
  expect(looks).toEqual([
    [9, 0],
    [3, 0],
    [0, 0],
  ]);
});
