/*
 * Tests the undo history as pure functions: each call returns the history that the next one takes.
 * Times are passed in as plain numbers, so the tests need no clock.
 */
import { expect, test } from 'vitest';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import {
  type AppearanceHistory,
  changeAppearance,
  redoAppearance,
  undoAppearance,
} from './appearanceHistory.ts';

const start: AppearanceHistory = { appearance: DEFAULT_APPEARANCE, past: [], future: [], flow: null };

test('undoes up to fifty steps, which can be redone until the next change', () => {
  let history = start;
  // The limit of fifty pushes out hue 0, leaving hues 1 to 50 in `past`. Fifty undos empty it, and
  // the other ten return the same history.
  for (let hue = 1; hue <= 51; hue += 1) history = changeAppearance(history, { hue });
  expect(changeAppearance(history, { hue: 51 })).toBe(history);
  for (let step = 0; step < 60; step += 1) history = undoAppearance(history);
  expect(history.appearance.hue).toBe(1);

  history = redoAppearance(redoAppearance(history));
  expect(history.appearance.hue).toBe(3);
  history = redoAppearance(changeAppearance(history, { pet: 1 }));
  expect(history.appearance).toMatchObject({ hue: 3, pet: 1 });
  expect(undoAppearance(history).appearance).toMatchObject({ hue: 3, pet: 0 });
});

test('undoes quick changes to the same field together', () => {
  let history = changeAppearance(start, { hue: 1 }, 0);
  history = changeAppearance(history, { hue: 2 }, 900);
  // Joins the step because the pause counts from the last change, 900 ms ago, not from the first,
  // 1,800 ms ago.
  history = changeAppearance(history, { hue: 3 }, 1_800);
  history = changeAppearance(history, { hue: 9 }, 5_000);
  history = changeAppearance(history, { sat: 9 }, 5_100);
  const looks = [undoAppearance, undoAppearance, undoAppearance].map(undo => {
    history = undo(history);
    return [history.appearance.hue, history.appearance.sat];
  });
  expect(looks).toEqual([
    [9, 0],
    [3, 0],
    [0, 0],
  ]);
});
