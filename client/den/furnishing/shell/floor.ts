import { RepeatWrapping } from 'three';
import { addSheet, FACING_UP } from '#rooms/themes/kit/sheets.ts';
import { FLOOR_STYLE_SURFACES, paintFloor } from '../surfaces/paintFloor.ts';
import { type DenSite, USUAL_HALF } from './site.ts';

/** How often the pattern repeats in a den of the usual size. */
const REPEAT = 2.5;

export function layFloor({ den, half, kit, tools }: DenSite): void {
  // The edge around the floor, visible from above.
  kit.box([2 * half + 0.4, 0.24, 2 * half + 0.4], [0, -0.13, 0], '#2a1d16');

  const style = den.floorStyle ?? 'planks';
  const map = tools.painted(`floor ${style} ${den.floor}`, [512, 512], context =>
    paintFloor(style, context, den.floor, kit.random),
  );
  map.wrapS = map.wrapT = RepeatWrapping;
  map.repeat.setScalar((REPEAT * half) / USUAL_HALF);
  map.anisotropy = 8;
  const material = kit.surface(
    { map, bumpMap: map, ...(FLOOR_STYLE_SURFACES[style] ?? FLOOR_STYLE_SURFACES.planks) },
    0,
  );
  addSheet(kit, { size: [2 * half, 2 * half], material, at: [0, 0, 0], turn: FACING_UP });
}
