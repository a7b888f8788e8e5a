/*
 * Turns a table of furniture into the layout of Maya's den. `rows` lists the pieces and fills in
 * the pictures and photo pins; `createMayasDen` passes each row through `placeDenItem` and then
 * lays the row's special fields over the result, so these win over what placement sets. The same
 * inner walls are used for placement and in the finished layout, so pieces line up with what is
 * shown. The origin is the middle of the room, and north is negative z.
 */
import type { DenItem, DenItemType, DenLayout, DenWall, PhotoPin } from '#contract/places/denLayout.ts';
import { placeDenItem } from '#rules/den/placement/placeDenItem.ts';

/** Type, position, rotation and special fields of a piece of furniture. Pieces snap to their walls. */
type Row = readonly [type: DenItemType, x: number, z: number, rot?: number, own?: Partial<DenItem>];

/**
 * Coordinates run from -8 to 8, half the size each way. The inner walls and the positions in
 * `rows` are written for this size and have to move with it.
 */
const SIZE = 16;

/** The walls of a kitchen in the north-east and a bedroom in the south-east. */
const walls: readonly DenWall[] = [
  { x1: 3.5, z1: -8, x2: 3.5, z2: -6 },
  { x1: 3.5, z1: -6, x2: 3.5, z2: -4, door: true },
  { x1: 3.5, z1: -4, x2: 3.5, z2: -1.5 },
  { x1: 3.5, z1: -1.5, x2: 8, z2: -1.5 },
  { x1: 3.5, z1: 1.5, x2: 8, z2: 1.5 },
  { x1: 3.5, z1: 1.5, x2: 3.5, z2: 3.5 },
  { x1: 3.5, z1: 3.5, x2: 3.5, z2: 5, door: true, style: 'wood' },
  { x1: 3.5, z1: 5, x2: 3.5, z2: 8 },
];

/**
 * Shared by the sofa and the bed, so that they match.
 */
const SOFA = '#2f5a52';
/**
 * Shared by the armchair and the window seat.
 */
const SUN = '#c98a2e';
const BRICK = '#a8553a';

/**
 * Rows are rebuilt on each call because they contain the given pictures and pins. A row without a
 * rotation goes into placement with 0.
 */
function rows(frames: readonly string[], pins: readonly PhotoPin[]): readonly Row[] {
  // Taken by position: the picture in the north-west, the one in the bedroom, then the poster.
  // With a shorter list, the rest get an undefined `imageUrl`.
  const [first, second, poster] = frames;
  // A piece beside an inner wall has to be listed on the correct side of it. The wall at x 3.5 has
  // the record player at 3.2, in the main room, and the mirror at 3.8, in the bedroom.
  return [
    ['rugRect', -1, -4, 0, { color: BRICK, variant: 'geometric' }],
    ['sofa', -1, -2, 2, { color: SOFA }],
    ['coffeeTable', -1, -4, 0],
    ['armchair', -3.5, -4, 1, { color: SUN }],
    ['ottoman', 1.5, -4, 0],
    ['tvStand', 0, -7.8],
    ['floorLamp', 1.5, -2],
    ['tallPlant', 2.5, -7.3],
    ['confettiCannon', -3.5, -7.2],
    ['fireplace', -7.8, -4.5],
    ['bookshelf', -7.8, -2],
    ['trophyCase', -7.8, -6.5],
    ['rugRound', -5.5, -4.5, 0, { color: '#d9a441' }],
    ['beanbag', -5.5, -5.5],
    ['catBed', -5.5, -3],
    ['photoBoard', -7.8, 1.5, 1, { pins }],
    ['socialRadar', -7.8, 4.5],
    ['recordPlayer', 3.2, -2.5, 3],
    ['gameTable', -1, 4],
    ['fishTank', 3.3, 2.5],
    ['telescope', -6.5, 6.5, 0],
    ['mailbox', 2.5, 7, 2],
    ['photoBooth', -4, 7, 2],
    ['windowSeat', -1, 7.4, 2, { color: SUN }],
    ['stringLights', -1, 7.8],
    ['figTree', -7, 0, 0, { planted: '2026-10-01' }],
    ['plant', 1, 7.3],
    ['wallArt', -5, -7.8, 0, { imageUrl: first }],
    ['clock', -2, -7.8],
    // The kitchen.
    ['fridge', 4.5, -7.8],
    ['kitchenCounter', 5.5, -7.8],
    ['kitchenSink', 7.8, -6],
    ['stove', 7.8, -5],
    ['kitchenCounter', 7.8, -4],
    ['diningTable', 5.5, -4.5, 1],
    ['diningChair', 4.5, -4.5, 1],
    ['diningChair', 6.5, -4.5, 3],
    ['wallShelf', 5.5, -1.8],
    // Between the kitchen and the bedroom.
    ['jukebox', 7.8, 0],
    ['poster', 5, -1.2, 0, { imageUrl: poster }],
    ['arcade', 5.5, 1.2],
    // The bedroom.
    ['bed', 7.8, 4.5, 3, { color: SOFA }],
    ['nightstand', 7.8, 6.5],
    ['wardrobe', 5, 1.8],
    ['wallMirror', 3.8, 6.5],
    ['rugRound', 5.5, 5, 0, { color: '#6f5a8f', variant: 'shag' }],
    ['lavaLamp', 4.5, 7.3],
    ['wallArt', 7.8, 2.5, 3, { imageUrl: second }],
  ];
}

/** Maya's den. `frames` are the pictures in its frames and poster, and `pins` the photos on its board. */
export const createMayasDen = (frames: readonly string[], pins: readonly PhotoPin[]): DenLayout => ({
  preset: 'readingNook',
  wall: '#2f4a44',
  floor: '#8a6446',
  mood: 'golden',
  view: 'sea',
  size: SIZE,
  photoBoardInitialized: true,
  items: rows(frames, pins).map(([type, x, z, rot = 0, own]) => ({
    ...placeDenItem({ size: SIZE, walls }, { type, x, z, rot }),
    ...own,
  })),
  walls,
  windows: [
    { x: -5, w: 2.2, wall: 'S' },
    { x: -1, w: 3.2, wall: 'S' },
    { x: 5.5, w: 2.2, wall: 'S' },
    { x: 5, w: 1.2, wall: 'E' },
  ],
  pendant: { x: -1, z: -4 },
});
