/*
 * Builds whole dens through buildDenRoom and checks what their furniture adds: lamp light, click
 * marks, photo boards and uploaded pictures. The helper furnished turns a list of items into a
 * den, then collects the scene's parts and the meshes marked for memories. A stub replaces the
 * global Image and records each instance, so a picture loads or fails only when a test dispatches
 * the event. The recorded pictures and the draw counter are shared, and start fresh before each
 * test.
 */
import { Group, type Object3D, PointLight, Scene } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import { setDenPhotos } from '#rooms/currentDen.ts';
import { servePaintableCanvases } from '#rooms/themes/testing/paintableCanvases.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { buildDenRoom } from './buildDenRoom.ts';
import { GLOW_LIGHT_LIMIT } from './toolkit/propToolkit.ts';

/** The requested pictures. The test decides when they load or fail. */
let pictures: (EventTarget & { src: string })[] = [];
/**
 * Counts drawImage calls only; other canvas calls are ignored, so painting the props themselves
 * doesn't affect it.
 */
const drawn = vi.fn();

beforeEach(() => {
  pictures = [];
  drawn.mockClear();
  servePaintableCanvases(call => call === 'drawImage' && drawn());
  vi.stubGlobal(
    'Image',
    class extends EventTarget {
      src = '';
      complete = false;
      naturalWidth = 100;
      naturalHeight = 100;
      constructor() {
        super();
        pictures.push(this);
      }
    },
  );
});
// furnish reads the den photos from shared state, so photos left behind would give a later test's
// den an automatic board.
afterEach(() => setDenPhotos([]));

const item = (type: DenItem['type'], own: Partial<DenItem> = {}): DenItem => ({
  type,
  x: 0,
  z: 0,
  rot: 0,
  ...own,
});

function furnished(items: readonly DenItem[], den: Partial<DenLayout> = {}) {
  const scene = new Scene();
  const onError = vi.fn();
  // The overrides are spread last, so a test can replace any default, even the items.
  const bare: DenLayout = { ...defaultDen(), pendant: { x: 0, z: 0, hidden: true }, items, ...den };
  const room = buildDenRoom(scene, new Group(), bare, onError);
  const parts: Object3D[] = [];
  scene.traverse(part => parts.push(part));
  return {
    room,
    onError,
    parts,
    marked: parts.filter(part => 'isMesh' in part && part.userData.denMemories),
  };
}

test('only the first lamps light the room, each at the brightness its owner chose', () => {
  // One lamp more than the limit. The first has brightness 2 and gives intensity 10, the others
  // have 1 and give 5, and the last gets no light.
  const lamps = Array.from({ length: GLOW_LIGHT_LIMIT + 1 }, (_, at) =>
    item('floorLamp', { brightness: at ? 1 : 2 }),
  );
  const lights = furnished(lamps)
    .parts.filter(part => part instanceof PointLight)
    .map(light => light.intensity);
  // The room's own light comes first.
  expect(lights.slice(1)).toEqual([10, 5, 5, 5, 5, 5]);
});

test('skips a piece that only newer versions know, and keeps the indexes of the other pieces', () => {
  const hologram = item('hologram' as DenItem['type']);
  const { marked } = furnished([item('rugRect'), hologram, item('photoBoard', { pins: [] })]);
  // The board is third in the den's own list, so its index stays 2 although the unknown piece
  // before it is dropped.
  expect(marked[0]?.userData).toMatchObject({ denBoard: 2 });
});

test('photo boards store their index for clicks, except for the automatic board', () => {
  const photo = { id: '1', authorId: 'sam', text: 'Soup', imageUrl: '/api/uploads/soup.webp', createdAt: '' };
  setDenPhotos([photo] as unknown as Parameters<typeof setDenPhotos>[0]);

  const [own] = furnished([item('sofa'), item('photoBoard', { pins: [] })]).marked;
  expect(own?.userData).toMatchObject({ denBoard: 1 });
  expect(pictures).toEqual([]);

  const { marked } = furnished([item('sofa')], { photoBoardInitialized: null });
  expect(marked.length).toBeGreaterThan(0);
  // The automatic board isn't in den.items, so its index is -1 and getMarks leaves denBoard out.
  expect(marked.filter(part => 'denBoard' in part.userData)).toEqual([]);
  expect(pictures.map(({ src }) => src)).toEqual([expect.stringContaining('/api/uploads/soup.webp')]);

  expect(furnished([item('sofa')], { photoBoardInitialized: true }).marked).toEqual([]);
});

test('draws pictures when they load and reports failures, but not after the den has closed', () => {
  const poster = item('poster', { imageUrl: '/api/uploads/a.png' });
  const open = furnished([poster]);
  pictures[0]?.dispatchEvent(new Event('error'));
  expect(open.onError.mock.calls).toEqual([['A poster image could not load.']]);

  const closed = furnished([poster]);
  closed.room.dispose();
  // Each den here requests one picture, so index 1 belongs to the den that was just closed.
  pictures[1]?.dispatchEvent(new Event('load'));
  pictures[1]?.dispatchEvent(new Event('error'));
  expect(closed.onError).not.toHaveBeenCalled();
  expect(drawn).not.toHaveBeenCalled();

  furnished([poster]);
  pictures[2]?.dispatchEvent(new Event('load'));
  expect(drawn).toHaveBeenCalledOnce();
});
