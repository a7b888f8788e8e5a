/*
 * Builds the ceiling as one group that holds a textured sheet, the beams of the chosen style and
 * the hanging lamp. hangCeiling settles style and colour first, because the texture, its key and
 * the beams all depend on them. It returns the group, so that the caller can show or hide
 * everything together.
 */
import { CylinderGeometry, DoubleSide, type Group, RepeatWrapping } from 'three';
import type { Part } from '#rooms/themes/kit/parts.ts';
import { addSheet, FACING_DOWN } from '#rooms/themes/kit/sheets.ts';
import { denPendant } from '#rules/den/room/pendant.ts';
import { DEFAULT_CEILING_COLOR } from '#rules/den/room/styles.ts';
import { paintCeiling } from '../surfaces/paintCeiling.ts';
import { shade } from '../toolkit/colors.ts';
import { type DenSite, USUAL_HALF, WALL_HEIGHT } from './site.ts';

const BOARDS_COLOR = '#9a6b43';
/**
 * How often the texture repeats across a room of the usual size.
 */
const REPEAT = 4;

/** Returns the positions of the beams: two metres apart, starting two metres from the wall. */
const getBeamPositions = (half: number) => Array.from({ length: half - 1 }, (_, beam) => 2 + 2 * beam - half);

function beamParts(style: string, color: string, half: number): readonly Part[] {
  const length = 2 * half;
  // A half of 4 gives -2, 0 and 2, so the last beam is also two metres from its wall. This holds
  // for whole numbers only.
  const at = getBeamPositions(half);
  // The beams run along z and ignore the ceiling's color. One lower beam crosses them and overlaps
  // them by 6 cm, so no gap shows.
  if (style === 'beams')
    return [
      ...at.map((x): Part => ['box', [0.2, 0.18, length], [x, 3.31, 0], '#6b4a30', { corner: 0.02 }]),
      ['box', [length, 0.16, 0.22], [0, 3.2, 0], '#5a3b26', { corner: 0.02 }],
    ];
  // Using each position in both directions makes a grid: three positions give six ribs.
  if (style === 'coffered') {
    const rib = shade(color, 0.78);
    return at.flatMap((place): Part[] => [
      ['box', [0.14, 0.12, length], [place, 3.34, 0], rib, { corner: 0.01 }],
      ['box', [length, 0.12, 0.14], [0, 3.34, place], rib, { corner: 0.01 }],
    ]);
  }
  return [];
}

/** Adds the lamp that hangs from the ceiling, unless the owner has removed it. */
function hangPendant({ den, kit, tools }: DenSite, ceiling: Group): void {
  const { x, z, hidden } = denPendant(den);
  if (hidden) return;
  // The shade is an open cone, so its inside must be drawn as well.
  const brass = kit.surface({ color: '#c98a2e', roughness: 0.5, metalness: 0.3, side: DoubleSide });
  // The cord ends at 2.5, inside the shade, which spans 2.23 to 2.53. The bulb hangs 4 cm out of
  // it.
  tools.add(ceiling, [
    ['cylinder', [0.008, 0.008, 0.9], [x, 2.95, z], '#2a2018'],
    ['ellipsoid', [0.09, 0.09, 0.09], [x, 2.28, z], '#fff1cc', { glow: true }],
  ]);
  const shape = tools.cachedGeometry('pendant', () => new CylinderGeometry(0.12, 0.42, 0.3, 36, 1, true));
  kit.mesh(shape, brass, [x, 2.38, z], ceiling);
  tools.addHalos(ceiling, { at: [x, 2.24, z], size: 1.9, color: '#ffc27a' });
}

/** Builds the ceiling and everything attached to it, which would hide the room in the view from above. */
export function hangCeiling(site: DenSite): Group {
  const { den, half, kit, mood, tools } = site;
  const ceiling = kit.keepTogether(kit.group(0, 0, 0));
  const style = den.ceilingStyle ?? 'beams';
  // The owner's colour comes first, and only then does the style decide.
  const color = den.ceilingColor ?? (style === 'wood' ? BOARDS_COLOR : DEFAULT_CEILING_COLOR);
  const map = tools.painted(`ceiling ${style} ${color}`, [256, 256], context =>
    paintCeiling(style, context, color, kit.random),
  );
  // Without repeat wrapping, the texture's edge pixels would be stretched over the rest of the
  // sheet.
  map.wrapS = map.wrapT = RepeatWrapping;
  // Grows with the room, so that the pattern keeps its size.
  map.repeat.setScalar((REPEAT * half) / USUAL_HALF);
  const material = kit.surface(
    {
      map,
      bumpMap: map,
      bumpScale: 0.3,
      roughness: 1,
      // Imitates lamp light that the floor reflects.
      emissive: mood.light,
      emissiveMap: map,
      emissiveIntensity: 0.16 * mood.fill,
    },
    0,
  );
  addSheet(kit, {
    size: [2 * half, 2 * half],
    material,
    at: [0, WALL_HEIGHT, 0],
    turn: FACING_DOWN,
    parent: ceiling,
  });
  const beams = beamParts(style, color, half);
  // Coffered ribs stay plain, and other styles pass an empty list.
  tools.add(ceiling, style === 'beams' ? tools.wooden(beams) : beams);
  hangPendant(site, ceiling);
  return ceiling;
}
