/*
 * Checks the den editor on two levels. Tests that call `open` drive the store through its methods
 * and read the resulting state, while the others pass a den straight to an edit function and
 * compare what it returns. Such a result is a changed den, a notice that explains a refusal, or
 * null if there is nothing to change. Undo steps depend on the time between changes, so the clock
 * is faked and moves only when a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DenItem, DenLayout, DenWall } from '#contract/places/denLayout.ts';
import { getPhotoBoards } from '#rules/den/photoBoards.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { validateDen } from '#rules/den/validateDen.ts';
import { createDenEditor } from './editorStore.ts';
import { deleteItem, duplicateItem, moveItem, rotateItem } from './itemEdits.ts';
import { nudgeItem } from './nudgeItem.ts';
import { applyPreset, movePendant, resizeRoom } from './roomEdits.ts';
import { changeWall, drawWall } from './wallEdits.ts';
import { addDenWindow, changeWindow, deleteWindow } from './windowEdits.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Starts without furniture, so the first piece that a test adds has index 0. The given fields are
 * spread last and win over the defaults.
 */
const room = (change: Partial<DenLayout> = {}): DenLayout => ({ ...defaultDen(), items: [], ...change });
const piece = (type: DenItem['type'], x = 0, z = 0, rot: DenItem['rot'] = 0): DenItem => ({
  type,
  x,
  z,
  rot,
});

/**
 * Opens an editor whose emitted dens are recorded by a mock. `now` and `den` are functions because
 * the store replaces its state with each change, so a value read earlier would be stale.
 */
function open(den = room()) {
  const emit = vi.fn<(den: DenLayout) => void>();
  const editor = createDenEditor(den, emit);
  const now = () => editor.useDenEditorState.getState();
  return { editor, emit, now, den: () => now().history.den };
}

test('changes with short pauses in between are undone together', () => {
  const { editor, den, now } = open();
  const colors = ['#000001', '#000002', '#000003', '#000004'];
  for (const [index, wall] of colors.entries()) {
    editor.changeFields({ wall });
    // A pause of exactly 600 ms still continues a step. The first three colours therefore share
    // one step, and the 601 ms after the third makes the fourth a step of its own.
    vi.advanceTimersByTime(index === 2 ? 601 : 600);
  }
  editor.undo();
  expect(den().wall).toBe('#000003');
  editor.undo();
  expect(den().wall).toBe(defaultDen().wall);
  expect(editor.isDirty()).toBe(false);
  editor.redo();
  expect(den().wall).toBe('#000003');
  vi.advanceTimersByTime(601);
  // The fourth colour is still waiting to be redone at this point. A new change must drop it,
  // because it no longer follows from the current den.
  editor.changeFields({ wall: '#000005' });
  expect(now().history.future).toEqual([]);
});

test('a whole drag is one undo step, however slow, separate from the next change', () => {
  const { editor, den } = open(room({ items: [piece('plant')] }));
  const places = () => den().items.map(({ x }) => x);
  const dragTo = (drag: object, x: number) => editor.apply(now => moveItem(now, 0, { x, z: 0 }), { drag });
  // A drag is recognised by the identity of its object, not by its content, so two empty objects
  // stand for two drags.
  const [first, second] = [{}, {}];
  dragTo(first, 1);
  vi.advanceTimersByTime(5_000);
  dragTo(first, 2);
  dragTo(second, 3);
  editor.undo();
  expect(places()).toEqual([2]);
  editor.undo();
  expect(places()).toEqual([0]);
  // A change made right after undoing can be undone, too.
  editor.changeFields({ wall: '#000001' });
  editor.undo();
  expect(den().wall).toBe(defaultDen().wall);
});

test('at most fifty steps can be undone', () => {
  const { editor, den, now } = open();
  for (let step = 1; step <= 51; step++) {
    // Adding 10 keeps the number at two digits, so the colours run from #000011 to #000061. The 51
    // changes push 51 earlier dens, the default one first, and the limit of 50 drops exactly that
    // one.
    editor.changeFields({ wall: `#0000${step + 10}` });
    vi.advanceTimersByTime(601);
  }
  while (now().history.past.length > 0) editor.undo();
  expect(den().wall).toBe('#000011');
});

test('an edited den that the parent returns late does not undo newer edits', () => {
  const { editor, emit, den } = open();
  editor.changeFields({ wall: '#000001' });
  editor.changeFields({ floor: '#000002' });
  // The first emitted den has the new wall but not yet the new floor. Accepting it would lose the
  // floor, so `receive` ignores any den object that the editor itself has emitted.
  const [first] = emit.mock.calls[0] ?? [];
  if (first) editor.receive(first);
  expect(den()).toMatchObject({ wall: '#000001', floor: '#000002' });

  vi.advanceTimersByTime(601);
  // This den is a new object, so it counts as a change from outside and can be undone. Without the
  // pause before it, it would join the previous step and the undo would go back to the default
  // wall.
  editor.receive(room({ wall: '#000003' }));
  editor.undo();
  expect(den().wall).toBe('#000001');
});

test('adds a slowly uploaded picture to the latest den, unless its piece was deleted', () => {
  const { editor, den } = open(room({ items: [piece('poster')] }));
  // Stands for the moment an upload ends. The callback checks the type because, after a deletion,
  // the same index may belong to another piece.
  const hang = () =>
    editor.applyToLatestItem(0, item => (item.type === 'poster' ? { ...item, imageUrl: 'new' } : null));
  editor.apply(() => ({ den: { ...den(), floor: '#000001' } }));
  expect(hang()).toBe(true);
  expect(den()).toMatchObject({ floor: '#000001', items: [{ imageUrl: 'new' }] });
  editor.apply(now => deleteItem(now, 0));
  expect(hang()).toBe(false);
});

test('each press on the plan places a piece of the chosen type', () => {
  const { editor, den, now } = open();
  editor.togglePlacing('photoBoard');
  editor.pressPlan({ x: -5, z: 0 });
  editor.togglePlacing('wallArt');
  editor.pressPlan({ x: 0, z: -5 });
  // This frame is just 0.2 metres from the last one. The refusal leaves the tool in hand, so the
  // next press can try again, and its success clears the notice.
  editor.pressPlan({ x: 0.2, z: -5 });
  expect(now().notice).toBe('Place wall frames apart so they do not overlap.');
  editor.pressPlan({ x: 1.5, z: -5 });
  expect(now()).toMatchObject({
    notice: '',
    selection: { kind: 'item', index: 2 },
    tool: { type: 'wallArt' },
  });
  expect(den().items.map(({ type }) => type)).toEqual(['photoBoard', 'wallArt', 'wallArt']);
  expect(validateDen(den())).toEqual([]);

  // The clock hasn't moved since the first press, so this undoes all three pieces at once. It also
  // clears the selection and puts the piece in hand away, which leaves nothing for `release` to
  // do.
  editor.undo();
  expect(now()).toMatchObject({ selection: null, tool: null });
  expect(editor.release()).toBe(false);
  editor.select({ kind: 'tv' });
  expect(editor.release()).toBe(true);
  editor.togglePlacing('sofa');
  editor.togglePlacing('sofa');
  expect(now().tool).toBeNull();
});

test('each new wall starts where the last one ended, and doorways are drawn one by one', () => {
  const { editor, den, now } = open();
  editor.toggleWallTool('wall');
  // The second press repeats the start, so it adds no wall and the start stays. The third snaps to
  // the grid and is straightened to (3, 0), from where the last press draws the second wall.
  for (const [x, z] of [
    [-2, 0],
    [-2, 0],
    [3.2, 0.4],
    [3.1, 2],
  ] as const)
    editor.pressPlan({ x, z });
  expect(den().walls).toEqual([
    { x1: -2, z1: 0, x2: 3, z2: 0 },
    { x1: 3, z1: 0, x2: 3, z2: 2 },
  ]);
  editor.toggleWallTool('door');
  editor.pressPlan({ x: 3, z: -4 });
  editor.pressPlan({ x: 3, z: 4 });
  // The presses are 8 metres apart, but the doorway ends 2.5 metres after its start, at -4 + 2.5 =
  // -1.5.
  expect(den().walls?.at(-1)).toEqual({ x1: 3, z1: -4, x2: 3, z2: -1.5, door: true });
  expect(now().tool).toEqual({ kind: 'door', start: null });
});

/**
 * Runs from right to left, so the tests also cover walls whose first end has the larger x. The
 * colour shows whether the remaining parts keep the look of the wall.
 */
const LONG_WALL: DenWall = { x1: 3, z1: 0, x2: -2, z2: 0, color: '#abcdef' };

test('a doorway replaces the part of the wall that it is drawn on', () => {
  const clock: DenItem = piece('clock', 0, 0.14);
  const shelf: DenItem = piece('bookshelf', 2, 0.29);
  const across: DenWall = { x1: 0, z1: -2, x2: 0, z2: 2 };
  const den = room({ walls: [LONG_WALL, across], items: [clock, shelf] });
  // The doorway covers x from -1 to 1, which leaves the parts from -2 to -1 and from 1 to 3. The
  // clock at x = 0 hung on the removed part and goes, the shelf at x = 2 stays, and the crossing
  // wall isn't cut.
  expect(drawWall(den, { x: 1, z: 0 }, { x: -1, z: 0 }, 'door')).toMatchObject({
    den: {
      walls: [
        { x1: -2, x2: -1, z1: 0, z2: 0, color: '#abcdef' },
        { x1: 1, x2: 3, z1: 0, z2: 0, color: '#abcdef' },
        across,
        { x1: 1, x2: -1, door: true },
      ],
      items: [shelf],
    },
  });
  // Here the doorway reaches the end of the wall, so a single part is left, not a second one of
  // zero length.
  expect(drawWall(den, { x: -2, z: 0 }, { x: 0, z: 0 }, 'door')).toMatchObject({
    den: { walls: [{ x1: 0, x2: 3 }, across, { door: true }] },
  });
  // The doorway would turn one wall into two walls and a doorway, which is one too many.
  const full = room({ walls: [LONG_WALL, ...Array.from({ length: 78 }, () => across)] });
  // The room has 79 walls. Taking one away and adding three would make 81.
  expect(drawWall(full, { x: 0, z: 0 }, { x: 1, z: 0 }, 'door')).toEqual({
    notice: 'A room holds up to 80 walls.',
  });
});

test('removes the things on a wall that becomes a doorway', () => {
  // The first clock hangs on the inner wall, the second on the north side of the room. Only a
  // change into a doorway may remove the first, and nothing here may remove the second.
  const den = room({ walls: [LONG_WALL], items: [piece('clock', 0, 0.14), piece('clock', 0, -5.8)] });
  expect(changeWall(den, 0, { color: null })).toMatchObject({ den: { items: den.items } });
  expect(changeWall(den, 0, { door: true })).toMatchObject({ den: { items: [den.items[1]] } });
});

// One nudge is 0.05 metres. Right means right as seen when facing the wall, so x falls on the
// south wall and z falls on the west wall. A null stands for a refused nudge. A piece that is
// already too far out may still move inwards: 4.8 can't become 4.85, but 5.9 may become 5.85.
test.each<[string, DenItem, Parameters<typeof nudgeItem>[2], 1 | -1, Partial<DenItem> | null]>([
  ['to the right on the north wall', piece('clock', 0, -5.8), 'along', 1, { x: 0.05 }],
  ['to the right on the south wall', piece('clock', 0, 5.8, 2), 'along', 1, { x: -0.05 }],
  ['to the right on the west wall', piece('clock', -5.8, 0, 1), 'along', 1, { z: -0.05 }],
  ['to the right on the east wall', piece('clock', 5.8, 0, 3), 'along', 1, { z: 0.05 }],
  ['past the corner', piece('clock', 4.8, -5.8), 'along', 1, null],
  ['up', { ...piece('clock', 0, -5.8), heightOffset: 0.1 }, 'height', 1, { heightOffset: 0.15 }],
  ['up to the ceiling', { ...piece('clock', 0, -5.8), heightOffset: 0.8 }, 'height', 1, null],
  ['up from the floor', piece('sofa'), 'height', 1, null],
  ['across the floor', piece('sofa', 1, 1), 'z', -1, { z: 0.95 }],
  ['out of the room', piece('sofa', 4.8, 0), 'x', 1, null],
  ['back into the room', piece('sofa', 5.9, 0), 'x', -1, { x: 5.85 }],
])('nudges a piece %s if there is space', (_, item, axis, direction, change) => {
  const nudged = nudgeItem(room({ items: [item] }), 0, axis, direction);
  expect(nudged).toEqual(change && { den: room({ items: [{ ...item, ...change }] }) });
});

test('copies a board without its photos, and turns and moves pieces only where the room allows it', () => {
  const board = { ...piece('photoBoard', -5.81, 0, 1), pins: [{ imageUrl: 'a' }] };
  const den = room({ items: [board, piece('bed', 0, -4.75), piece('sofa')] });
  // The copy goes to the end of the list and becomes the selection. It is placed half a metre
  // along the wall, beside the original.
  expect(duplicateItem(den, 0)).toMatchObject({
    den: { items: { length: 4, 3: { type: 'photoBoard', z: 0.5, pins: [] } } },
    selection: { kind: 'item', index: 3 },
  });
  expect(rotateItem(den, 1)).toBeNull();
  expect(rotateItem(den, 2)).toMatchObject({ den: { items: { 2: { rot: 1 } } } });
  // x = 2.1 snaps to 2, while z = 9 is outside the room and is held at 5.9.
  expect(moveItem(den, 2, { x: 2.1, z: 9 })).toMatchObject({ den: { items: { 2: { x: 2, z: 5.9 } } } });
});

test('adds a window in the first free space of its wall', () => {
  const den = room();
  expect(addDenWindow(den, 'S', 1.2)).toMatchObject({
    den: { windows: { 1: { x: 0, w: 1.2 } } },
    windowIndex: 1,
  });
  // Both calls start from the same den, yet the new window is at position 1 on the south wall and
  // at 2 on the west wall. Callers must therefore use the returned index instead of assuming the
  // end of the list.
  expect(addDenWindow(den, 'W', 1.2)).toMatchObject({ den: { windows: { 2: { x: -4.5, wall: 'W' } } } });
  // Windows without a `wall` count as south ones. The gaps between these are 3 - 1.2 = 1.8 metres,
  // too narrow for a window of 3.2.
  const narrow = room({ windows: [-3, 0, 3].map(x => ({ x, w: 1.2 })) });
  expect(addDenWindow(narrow, 'S', 3.2)).toEqual({
    notice: 'There is no free space on the south wall for that window. Remove or shrink one first.',
  });
  expect(changeWindow(narrow, 0, { x: -2 })).toEqual({
    notice: 'That would overlap another window or leave the wall.',
  });
  // Changing the wall moves the window from position 2 to 0 in the list, and the returned index
  // lets the selection follow it.
  expect(changeWindow(narrow, 2, { wall: 'E' })).toMatchObject({ windowIndex: 0 });
  expect(deleteWindow(narrow, 1)).toMatchObject({ den: { windows: { length: 2 } }, windowIndex: null });
});

test('a theme keeps the size, walls and windows of the room', () => {
  // The empty list matters: a room without windows must not get those of the theme.
  const own = { size: 18, walls: [LONG_WALL], windows: [] };
  const { items, ...cafe } = { ...defaultDen(), ...own };
  const themed = applyPreset({ ...cafe, items }, 'cafe');
  // Half of 18 is 9, so the TV ends up 0.15 metres inside the edge of the larger room.
  expect(themed).toMatchObject({ den: { ...own, preset: 'cafe', tv: { x: 0, z: -8.85 } } });
  expect(themed && 'den' in themed && validateDen(themed.den)).toEqual([]);
});

test('a theme moves the photos to its own board, or keeps the current boards if there are too many photos', () => {
  // Each photo is named after its board's z and its own index, so the test can tell where it came
  // from and in which order it arrives.
  const board = (z: number, count: number): DenItem => ({
    ...piece('photoBoard', -5.81, z, 1),
    pins: Array.from({ length: count }, (_, index) => ({ imageUrl: `${z}.${index}` })),
  });
  const boardsAfter = (...items: readonly DenItem[]) => {
    const themed = applyPreset(room({ items }), 'cafe');
    return themed && 'den' in themed ? getPhotoBoards(themed.den) : null;
  };
  const [one, other] = [board(0, 5), board(-3, 7)];
  const all = [...(one.pins ?? []), ...(other.pins ?? [])];
  // 5 + 7 = 12 photos fit on the theme's board, in the order of the old boards. With 5 + 8 = 13
  // they don't, so both old boards stay as they were.
  expect(boardsAfter(one, other)).toMatchObject([{ z: 3, pins: all }]);
  expect(boardsAfter(one, board(-3, 8))).toEqual([one, board(-3, 8)]);
});

test('lists the furniture that keeps a room from shrinking, and keeps the hanging lamp inside the room', () => {
  const den = room({ size: 16, items: [piece('sofa', 7), piece('sofa', 7, 2)] });
  // Two sofas are in the way, but the notice names each kind once.
  expect(resizeRoom(den, 12)).toEqual({ notice: 'Move or delete these first: Sofa.' });
  // The cast creates a type that this code doesn't know, as a den saved by a newer version might
  // contain. It must block shrinking like any other piece, and survive a resize that has space for
  // it.
  const hologram = piece('hologram' as DenItem['type'], 7);
  expect(resizeRoom(room({ size: 16, items: [hologram] }), 14)).toEqual({
    notice: 'Move or delete these first: An item from a newer version.',
  });
  expect(resizeRoom(room({ items: [hologram] }), 16)).toMatchObject({ den: { items: [hologram] } });
  // x is held at the limit of 5.9, while z = 5.6 snaps to 5.5.
  expect(movePendant(room(), { x: 9, z: 5.6 })).toMatchObject({ den: { pendant: { x: 5.9, z: 5.5 } } });
});
