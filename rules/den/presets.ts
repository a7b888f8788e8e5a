/*
 * Builds the table of themed den layouts from compact rows and hands out copies of the default
 * one. Each theme goes through `preset`, which expands its rows into full items, appends a photo
 * board and marks the board as initialized. The table is made once, when the module loads, so its
 * layouts are shared objects; `defaultDen` clones its layout so that changes don't reach the
 * table. No theme sets a size, so the positions have to fit the default room of 12 m.
 */
import type {
  DenItem,
  DenItemType,
  DenLayout,
  DenPresetId,
  QuarterTurns,
} from '#contract/places/denLayout.ts';

/**
 * `data` is a whole layout, which `validateDen` and `denEntrySpots` can take without anything
 * being filled in.
 */
type DenPreset = { readonly label: string; readonly data: DenLayout };

/** Type, position, rotation, and the colour if it isn't the usual one. */
type Row = readonly [type: DenItemType, x: number, z: number, rot?: QuarterTurns, color?: string];

/**
 * The fields that each theme has to choose for its room. Size, windows and pendant are left out,
 * so their readers fall back to the defaults.
 */
type Room = Pick<DenLayout, 'wall' | 'floor' | 'mood' | 'view'>;

/**
 * Items keep the order of the rows. `denSeats` numbers seats in that order, so moving a row with
 * seats renumbers them. `id` has to repeat the key in the table, because the type accepts any
 * preset id.
 */
function preset(id: DenPresetId, label: string, room: Room, rows: readonly Row[]): DenPreset {
  // A missing colour leaves out the `color` key altogether, as spreading `undefined` adds nothing.
  // For example, `['plant', 2.2, 0.9]` becomes type plant at x 2.2 and z 0.9 with `rot` 0.
  const pieces = rows.map(
    ([type, x, z, rot = 0, color]): DenItem => ({ type, x, z, rot, ...(color && { color }) }),
  );
  // Near the west wall, turned towards larger x. In a 12 m room, -5.81 is just within the limit of
  // 5.9 from `innerBound`. Each call creates its own `pins`, so themes don't share a list.
  const photoBoard: DenItem = { type: 'photoBoard', x: -5.81, z: 3, rot: 1, pins: [] };
  return {
    label,
    data: { preset: id, ...room, items: [...pieces, photoBoard], photoBoardInitialized: true },
  };
}

/** The themes for dens. The last piece of each is a photo board. New dens have the first theme. */
// biome-ignore format: rooms read best with several pieces on a line
export const DEN_PRESETS: Readonly<Record<DenPresetId, DenPreset>> = {
  readingNook: preset('readingNook', 'Reading nook', { wall: '#2f4a44', floor: '#8a6446', mood: 'warm', view: 'forest' }, [
    ['rugRect', 0, -1, 0, '#a8553a'], ['rugRound', 0, -1.2, 0, '#d9a441'], ['fireplace', 0, -5.55], ['candles', 1.3, -4.9],
    ['sofa', 0, 1.2, 2, '#2f5a52'], ['coffeeTable', 0, -1.2], ['armchair', -2.3, -1.6, 1, '#c98a2e'], ['floorLamp', -2.4, 0.6],
    ['plant', 2.2, 0.9], ['recordPlayer', 2.3, -2.9, 3], ['catBed', 1.6, 2.4], ['plushie', -1.3, 4.9, 2],
    ['wallShelf', -2.4, -5.8], ['wallShelf', 2.4, -5.8, 0, '#3f2d22'], ['bed', 4.75, -3.5, 3, '#2f5a52'], ['nightstand', 5.6, -1.9, 3],
    ['wardrobe', -4.1, -5.5], ['desk', 5.2, 1.6, 3], ['gamingChair', 4.1, 1.6, 1], ['wallArt', 5.85, 3.6, 3],
    ['bookshelf', -5.65, -3.4, 1], ['bookshelf', -5.65, -1.9, 1], ['windowSeat', -3, 5.4, 2, '#c98a2e'], ['windowSeat', 3, 5.4, 2, '#a8553a'],
    ['stringLights', 0, 5.8, 2], ['tallPlant', -5.2, 5.2], ['plant', 5.2, 5.2], ['plant', -5.2, 1], ['clock', -5.85, 0, 1],
  ]),
  rainyCabin: preset('rainyCabin', 'Rainy cabin', { wall: '#5a4434', floor: '#6e4e36', mood: 'dusk', view: 'rain' }, [
    ['rugRect', 0, -1], ['fireplace', 0, -5.7], ['armchair', -1.4, -2.6, 0, '#7d3b2f'], ['armchair', 1.4, -2.6, 0, '#7d3b2f'],
    ['sideTable', 0, -2.6], ['candles', 0, -2.6], ['beanbag', 3, 1], ['bookshelf', 5.7, -2, 3],
    ['floorLamp', -3, -3.8], ['plant', -5.2, 5.2], ['clock', -5.85, 0, 1], ['sofa', 0, 3.5, 2, '#5b4636'],
  ]),
  rooftop: preset('rooftop', 'Rooftop', { wall: '#3b3f4a', floor: '#6d6a66', mood: 'night', view: 'city' }, [
    ['rugRect', 0, 0, 1, '#2f5a5a'], ['sofa', -2, 0, 1, '#2f4858'], ['beanbag', 1.5, -1.2, 3], ['beanbag', 1.5, 1.2, 3, '#b0643f'],
    ['coffeeTable', -0.5, 0, 1], ['candles', -0.5, 0], ['tallPlant', -5.2, -5.2], ['tallPlant', 5.2, -5.2],
    ['plant', 5.2, 5.2], ['floorLamp', -4, 3], ['floorLamp', 4, -3],
  ]),
  cafe: preset('cafe', 'Cafe', { wall: '#e2cfb4', floor: '#7b5a41', mood: 'golden', view: 'city' }, [
    ['desk', -3, -4, 0, '#5b3c26'], ['armchair', -3, -2.8, 2], ['sideTable', 2, -2], ['armchair', 2, -3.1, 0, '#9b5b3b'],
    ['armchair', 2, -0.9, 2, '#9b5b3b'], ['sideTable', 2, 2.5], ['beanbag', 2, 3.6, 2], ['sofa', -4.6, 2, 1, '#6f4e37'],
    ['bookshelf', 5.7, 0, 3], ['wallArt', -5.85, -1, 1], ['plant', 5.2, -5.2], ['floorLamp', -5.2, -5.2], ['clock', 0, -5.85],
  ]),
  greenhouse: preset('greenhouse', 'Greenhouse', { wall: '#cfe0c6', floor: '#a08a6a', mood: 'golden', view: 'garden' }, [
    ['rugRound', 0, 0, 0, '#5f7d4a'], ['armchair', -1.3, 1, 2, '#c9b48a'], ['armchair', 1.3, 1, 2, '#c9b48a'], ['sideTable', 0, -0.3],
    ['tallPlant', -5.2, -5.2], ['tallPlant', 5.2, -5.2], ['tallPlant', -5.2, 5.2], ['tallPlant', 5.2, 5.2],
    ['plant', -2.5, -4.5], ['plant', 0, -4.5], ['plant', 2.5, -4.5], ['plant', -4.5, 0],
    ['plant', 4.5, 0], ['beanbag', 0, 3.4, 2], ['floorLamp', 3, 3],
  ]),
};

/** Returns a new copy of the default den, which the caller can change. */
export const defaultDen = (): DenLayout => structuredClone(DEN_PRESETS.readingNook.data);
