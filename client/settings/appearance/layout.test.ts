/*
 * Checks the order of the columns and which templates count as selected. The cases lay small
 * changes over `DEFAULT_SETTINGS`, so the expected results also depend on those defaults.
 */
import { expect, test } from 'vitest';
import { DEFAULT_SETTINGS } from '#core/settings/settingsRecord.ts';
import { hasPreset, LAYOUT_PRESETS } from '../presets.ts';
import { getPanelOrder } from './layout.ts';

test.each([
  [{}, 'rail channels main members'],
  [{ channelsSide: 'right' }, 'rail main members channels'],
  [{ membersSide: 'left' }, 'rail channels members main'],
  [{ channelsSide: 'right', showMembers: false }, 'rail main channels'],
] as const)('with %o, the order of the columns is "%s"', (change, order) => {
  expect(getPanelOrder({ ...DEFAULT_SETTINGS, ...change }).join(' ')).toBe(order);
});

test('a template is selected if all of its settings match, even if other settings differ', () => {
  // Returns the ids of all matching templates, so a test also notices if a second one matches.
  const held = (change: object) =>
    LAYOUT_PRESETS.filter(({ settings }) => hasPreset({ ...DEFAULT_SETTINGS, ...change }, settings)).map(
      ({ id }) => id,
    );
  expect(held({ fontSize: 20 })).toEqual(['quorvel']);
  expect(held({ showMembers: false, membersSide: 'left' })).toEqual(['focus']);
  // No template has to match: the user may have arranged the window differently.
  expect(held({ channelsSide: 'right' })).toEqual([]);
});
