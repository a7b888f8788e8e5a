/*
 * Paints a city at night on a square canvas and hangs it behind a window frame. The picture is
 * built from back to front: sky, distant city, stars, then near buildings, so each layer covers
 * the ones before it. The near layer draws its random numbers from the room kit, while the distant
 * city has a generator of its own.
 */
import { MeshBasicMaterial, type Texture } from 'three';
import { type Context, withStops } from '#scene/painting.ts';
import { addBoxes, type BoxRow } from '../kit/boxes.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { seededLcg } from '../kit/seededLcg.ts';
import { addSheet } from '../kit/sheets.ts';

const SIZE = 1024;

/**
 * Paints the distant part of the city: streets that light up the haze, and buildings whose windows are too small to see.
 */
function paintFarCity(context: Context): void {
  // A separate generator with a fixed seed, so changes to the distant city don't shift the numbers
  // that place the stars and near buildings.
  const random = seededLcg(7);
  // Above the first stop, at about y = 430, a canvas gradient continues with its first colour.
  // That is transparent here, so filling the whole canvas leaves the upper sky as it was.
  context.fillStyle = withStops(context.createLinearGradient(0, 0.42 * SIZE, 0, SIZE), [
    [0, 'rgba(91,47,107,0)'],
    [0.6, 'rgba(104,52,118,.75)'],
    [1, 'rgba(176,78,112,.95)'],
  ]);
  context.fillRect(0, 0, SIZE, SIZE);
  for (let building = 0; building < 23; building++) {
    // Starts half a step to the left of the near row, so the gaps between near buildings show
    // distant buildings and not their gaps.
    const left = 48 * building - 24;
    const height = 300 + random() * 330;
    context.fillStyle = '#2e1f4c';
    context.fillRect(left, SIZE - height, 42, height);
    for (let y = SIZE - height + 14; y < SIZE; y += 24)
      for (const x of [6, 15, 24, 33]) {
        // About a quarter of the windows are lit. Only a lit window takes a second number, for its
        // colour, so changing this limit alters everything drawn after it.
        if (random() < 0.76) continue;
        context.fillStyle = random() > 0.3 ? '#a8776e' : '#7f90bf';
        context.fillRect(left + x, y, 3, 8);
      }
  }
}

/** Paints the city at night. Always uses the random numbers in the same order, so that everyone sees the same city. */
function paintSkyline(context: Context, random: () => number): void {
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, SIZE), [
    [0, '#050b22'],
    [1, '#202648'],
  ]);
  context.fillRect(0, 0, SIZE, SIZE);
  paintFarCity(context);
  context.fillStyle = '#a8a9cd';
  for (let star = 0; star < 65; star++) context.fillRect(random() * SIZE, random() * 700, 1.5, 1.5);
  for (let building = 0; building < 22; building++) {
    const left = 48 * building;
    // From 180 up to just under 670 pixels, so the roofs lie between y = 354 and y = 844.
    const height = 180 + random() * 490;
    context.fillStyle = building % 3 === 0 ? '#101321' : '#080b17';
    context.fillRect(left, SIZE - height, 44, height);
    for (let y = 1040 - height; y < 1020; y += 28)
      for (const x of [7, 19, 31]) {
        if (random() <= 0.52) continue;
        context.fillStyle = random() > 0.3 ? '#e5c792' : '#8b94ad';
        context.fillRect(left + x, y, 4, 9);
      }
  }
}

const FRAME: readonly BoxRow[] = [
  ...[-6.55, -2.2, 2.2, 6.55].map((z): BoxRow => [[0.14, 3.5, 0.12], [9.75, 3.1, z], '#17141f', 0.02]),
  ...[1.4, 4.8].map((y): BoxRow => [[0.24, 0.12, 13.3], [9.75, y, 0], '#17141f', 0.02]),
  [[0.4, 0.1, 13.4], [9.65, 1.38, 0], '#292033', 0.03],
];

export function openWindow(kit: RoomKit): void {
  const city: Texture = kit.canvasTexture(SIZE, context => paintSkyline(context, kit.random));
  city.anisotropy = 8;
  // A basic material ignores the lights in the room, so the city keeps its painted brightness.
  const view = kit.track(new MeshBasicMaterial({ map: city }));
  // The square picture covers a sheet of 12.8 by 3.2, so everything in it appears four times as
  // wide in proportion: a building of 44 pixels becomes 0.55 wide.
  addSheet(kit, { size: [12.8, 3.2], material: view, at: [9.86, 3.1, 0], turn: [0, -Math.PI / 2, 0] });
  addBoxes(kit, FRAME);
}
