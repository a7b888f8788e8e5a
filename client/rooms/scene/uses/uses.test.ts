/*
 * Runs den actions and prompts together on a small den, with mocked callbacks and a fake viewport.
 * The first test checks which things get an action and what each passes on. The second moves one
 * user through a chain of states, so its steps depend on their order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { ROOM_LAYOUTS } from '#rules/rooms/themes.ts';
import type { DenServices, ScenePrompt } from '../loungeScene.ts';
import { createEmptyPlan } from '../surroundings/roomPlan.ts';
import { getSeating } from '../surroundings/seating.ts';
import { createDenUses } from './denUses.ts';
import { createPrompts } from './prompts.ts';

/**
 * The order matters, because callbacks receive the index of the item or wall. The sofa and the
 * door without a style are there to be left out.
 */
const den: Pick<DenLayout, 'items' | 'walls'> = {
  items: [
    { type: 'jukebox', x: 0, z: 0, rot: 0 },
    { type: 'socialRadar', x: 1, z: 0, rot: 0 },
    { type: 'photoBoard', x: 5, z: 0, rot: 0, pins: [] },
    { type: 'photoBoard', x: 5, z: 2, rot: 0 },
    { type: 'fishTank', x: 5, z: 4, rot: 0 },
    { type: 'sofa', x: 2, z: 4, rot: 0 },
  ],
  walls: [
    { x1: -4, z1: 0, x2: -2, z2: 0, door: true, style: 'wood' },
    { x1: -2, z1: 0, x2: -1, z2: 0, door: true },
  ],
};
const services = {
  build: vi.fn(),
  onOpenMusic: vi.fn(),
  onOpenDashboard: vi.fn(),
  onOpenMemories: vi.fn(),
  onDenAction: vi.fn(),
} satisfies DenServices;
const doors = { isDoorClosed: () => true, toggleDoor: vi.fn(), canOpenDashboard: () => true };
beforeEach(() => {
  vi.clearAllMocks();
});

test('offers an action for everything in a den that has a callback', () => {
  const placed = createDenUses({ services, ...doors }).placedIn(den);
  expect(placed.map(({ use }) => use.label())).toEqual([
    '🎵 Play music',
    '📡 Open dashboard',
    '🖼️ View photos',
    '🖼️ View photos',
    expect.any(String),
    '🚪 Open door',
  ]);
  for (const { use } of placed) use.run();
  // An empty `pins` list still counts as pins, so the first board passes its index 2 and the other
  // passes undefined.
  expect(services.onOpenMemories.mock.calls).toEqual([[2], [undefined]]);
  expect(services.onDenAction).toHaveBeenCalledWith('feed', 4);
  expect(doors.toggleDoor).toHaveBeenCalledWith(0);
  // Doors don't depend on a service callback, so the door is the only action left.
  const bare = createDenUses({ services: { build: vi.fn() }, ...doors });
  expect(bare.placedIn(den).map(({ use }) => use.label())).toEqual(['🚪 Open door']);
  expect(bare.ofMarks({ denMusic: true })).toBeUndefined();
});

test('the prompt offers E for the seat and F for the thing next to it, one below the other', () => {
  const prompted: (ScenePrompt | null)[] = [];
  const place = { x: 0, z: 0, heading: 0, seat: null as number | null };
  const camera = { isScreenFocused: false };
  const seating = { ...getSeating(ROOM_LAYOUTS.NightLounge), seats: [[0.5, 0]] as const };
  let canOpenDashboard = false;
  let isDecorating = false;
  const uses = createDenUses({
    ...doors,
    services: { ...services, isDecorating: () => isDecorating },
    canOpenDashboard: () => canOpenDashboard,
  });
  const placed = uses.placedIn(den);
  const prompts = createPrompts({
    plan: createEmptyPlan(seating),
    own: { place, isChangingSeat: false, taken: new Set() },
    camera,
    viewport: {
      // Maps positions to pixels by a simple formula, so that expected values can be worked out by
      // hand.
      placeButton(into, x, y) {
        Object.assign(into, { x: 300 + 100 * x, y: 300 - 100 * y });
        // In first person, seated people can't see what is above them.
        return y !== 2.3;
      },
    },
    uses: () => placed,
    onPrompt: prompt => prompted.push(prompt),
  });
  let now = 0;
  // Steps of 200 ms exceed the 100 ms limit between prompts, so a missing prompt means that
  // nothing changed. The result is the latest prompt, even if this update sent none.
  const next = () => {
    now += 200;
    prompts.update(now);
    return prompted.at(-1);
  };
  // The seat at x 0.5 and height 1.4 lands at (350, 160), and the jukebox at height 1.1 at (300,
  // 190). They are 50 and 30 pixels apart, which overlaps, so the jukebox's button moves down by
  // 42 to 232.
  expect(next()).toEqual({
    action: 'sit',
    x: 350,
    y: 160,
    use: { label: '🎵 Play music', key: 'F', x: 300, y: 232 },
  });
  next();
  expect(prompted).toHaveLength(1);

  canOpenDashboard = true;
  // The radar at x 1 is now 0.1 away and the jukebox 0.9, so the nearer one wins.
  place.x = 0.9;
  expect(next()?.use?.label).toBe('📡 Open dashboard');
  // Seated users can stand up with E even though the prompt for it isn't visible.
  place.seat = 0;
  expect(next()).toMatchObject({ action: 'none', use: { label: '📡 Open dashboard', key: 'F' } });
  expect(prompts.isSeatFirst).toBe(true);
  place.seat = null;

  // While the owner is decorating, only the doors can be used.
  isDecorating = true;
  // The styled door has its middle at x -3, which is 3.9 away and beyond the reach of 2.8.
  expect(next()).toMatchObject({ action: 'sit' });
  expect(prompted.at(-1)).not.toHaveProperty('use');
  expect([uses.ofMarks({ denMusic: true }), uses.ofMarks({ denDoor: 0 })]).toEqual([
    undefined,
    expect.anything(),
  ]);
  place.x = 50;
  expect(next()).toBeNull();
  place.x = -3;
  // The user stands at the middle of the door, with no seat on offer, so the door gets E instead
  // of F.
  expect(next()).toMatchObject({ action: 'none', use: { label: '🚪 Open door', key: 'E' } });
  camera.isScreenFocused = true;
  expect(next()).toBeNull();
  expect(prompts.use).toBeNull();
});
