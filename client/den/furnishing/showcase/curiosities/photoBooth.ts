/*
 * Builds a photo booth with an open front between two curtains. The builder combines the cabin
 * from cabinParts with the details that depend on painted textures or special materials, such as
 * the sign, the instruction card and the lens, and finally adds halos and a light. Nothing in it
 * is animated.
 */
import { type BufferGeometry, CircleGeometry, PlaneGeometry } from 'three';
import { LYING_ACROSS, type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import { lathe, type Profile } from '#scene/lathe.ts';
import { type Context, centerText } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import type { PropBuilder } from '../../toolkit/propToolkit.ts';
import { hoop } from '../shapes.ts';
import type { ShowcaseKit } from '../showcaseKit.ts';

const BLACK = '#17171b';
const VELVET = '#b8323f';
const STOOL: Profile = [
  [0, 0],
  [0.13, 0],
  [0.12, 0.02],
  [0.03, 0.05],
  [0.03, 0.38],
  [0.2, 0.4],
  [0.2, 0.42],
  [0, 0.42],
];
/**
 * Starts at 0.41, just below the stool's top at 0.42, so the two overlap without a gap. Both
 * profiles are placed at the same position and must keep matching heights.
 */
const CUSHION: Profile = [
  [0, 0.41],
  [0.2, 0.415],
  [0.225, 0.45],
  [0.2, 0.49],
  [0, 0.5],
];

function paintSign(context: Context): void {
  // Doubles the resolution: the sign is laid out in 256 by 80 units on a canvas of 512 by 160
  // pixels.
  context.scale(2, 2);
  context.fillStyle = '#1b1218';
  context.fillRect(0, 0, 256, 80);
  context.strokeStyle = '#ff6a8a';
  context.lineWidth = 6;
  context.strokeRect(6, 6, 244, 68);
  centerText(context, '800 46px system-ui, sans-serif');
  context.fillStyle = '#ffd36b';
  context.fillText('PHOTO', 128, 42);
}

function paintCard(context: Context): void {
  // The layout of 128 by 160 units has the same proportions as the card's plane of 0.2 by 0.25, so
  // the text keeps its shape.
  context.scale(2, 2);
  context.fillStyle = '#f4ecd8';
  context.fillRect(0, 0, 128, 160);
  centerText(context, '800 16px system-ui, sans-serif');
  context.fillStyle = '#7a2f3a';
  context.fillText('STRIKE A POSE', 64, 26, 116);
  centerText(context, '13px system-ui, sans-serif');
  context.fillStyle = '#2a2018';
  for (const [text, y] of [
    ['1. Sit down', 56],
    ['2. Look at the lens', 78],
    ['3. Smile!', 100],
    ['Photo goes on a board', 130],
  ] as const)
    context.fillText(text, 64, y, 116);
}

function curtainShape(): BufferGeometry {
  // The 24 columns give each of the three folds eight segments, enough to look round. One row is
  // enough, because the folds are the same at every height.
  const curtain = new PlaneGeometry(0.3, 1.95, 24, 1);
  const places = curtain.getAttribute('position');
  for (let at = 0; at < places.count; at++)
    places.setZ(at, 0.028 * Math.sin((6 * Math.PI * places.getX(at)) / 0.3));
  // The plane's own normals all point forwards. Without new ones, the folds would be lit as if the
  // curtain were flat.
  curtain.computeVertexNormals();
  return curtain;
}

function cabinParts(showcase: ShowcaseKit, color: string): readonly Part[] {
  const { physical, surface } = showcase;
  const chrome = showcase.chrome();
  const paint = physical(color, {
    roughness: 0.35,
    clearcoat: 0.8,
    clearcoatRoughness: 0.15,
    envMapIntensity: 0.3,
  });
  // Side 2 is DoubleSide in three.js: the curtains are single sheets that can be seen from inside
  // the booth as well.
  const velvet = surface({ color: VELVET, roughness: 0.85, side: 2 }, 1);
  // The base's top is at 0.06, which is where the stool stands. Each curtain covers x from 0.29 to
  // 0.59 on its side, leaving an opening of 0.58 in the middle, and ends just below the rail at
  // 2.1.
  return [
    ['box', [1.3, 0.06, 1.2], [0, 0.03, 0], BLACK, { corner: 0.015 }],
    ['box', [1.2, 2.1, 0.05], [0, 1.11, -0.58], paint],
    ['box', [1.34, 0.1, 1.24], [0, 2.2, 0], paint, { corner: 0.03 }],
    ...repeatAtCorners((left, front) => [
      'cylinder',
      [0.02, 0.02, 2.16],
      [left * 0.62, 1.1, front * 0.58],
      chrome,
    ]),
    ...SIDES.flatMap((side): Part[] => [
      ['box', [0.05, 2.1, 1.2], [side * 0.6, 1.11, 0], paint],
      ['shape', curtainShape(), [side * 0.44, 1.1, 0.6], velvet],
    ]),
    ['cylinder', [0.012, 0.012, 1.2], [0, 2.1, 0.6], chrome, { turn: LYING_ACROSS }],
    ['shape', lathe(STOOL, 32), [0, 0.06, -0.2], chrome],
    ['shape', lathe(CUSHION, 32), [0, 0.06, -0.2], VELVET, { soft: true }],
  ];
}

export function photoBooth(showcase: ShowcaseKit): PropBuilder {
  const { add, glow, painted, physical, surface, unlit } = showcase;

  return (group, _item, color) => {
    const chrome = showcase.chrome();
    const lens = physical('#101826', { roughness: 0.02, clearcoat: 1, iridescence: 0.8, envMapIntensity: 1 });
    const sign = unlit({ map: painted('photo booth sign', [512, 160], paintSign) });
    const card = surface({ map: painted('photo booth card', [256, 320], paintCard), roughness: 0.8 }, 0);
    // Flat parts sit a few thousandths in front of what carries them. The sign at 0.531 clears its
    // box, which ends at 0.53, and the lens and its ring clear the panel, which ends at -0.54. The
    // card is turned to face inwards from the right wall, whose inner face is at 0.575.
    add(group, [
      ...cabinParts(showcase, color),
      ['box', [1.1, 0.3, 0.16], [0, 2.4, 0.45], BLACK, { corner: 0.03 }],
      ['plane', [1.02, 0.22], [0, 2.4, 0.531], sign],
      ['box', [0.36, 0.26, 0.02], [0, 1.52, -0.55], BLACK, { corner: 0.008 }],
      ['shape', new CircleGeometry(0.07, 32), [0, 1.52, -0.538], lens],
      ['shape', hoop(0.075, 0.008), [0, 1.52, -0.536], chrome],
      ['box', [0.44, 0.1, 0.012], [0, 1.78, -0.545], unlit({ color: '#fff3d8' })],
      ['plane', [0.2, 0.25], [0.573, 1.4, 0.1], card, { turn: [0, -Math.PI / 2, 0] }],
      ['box', [0.05, 0.16, 0.12], [-0.55, 1.1, 0.25], chrome, { corner: 0.01 }],
      ['box', [0.008, 0.05, 0.008], [-0.523, 1.13, 0.25], '#050505'],
    ]);
    // One halo belongs to the bright panel above the lens, the other to the sign outside.
    showcase.addHalos(
      group,
      { at: [0, 1.75, -0.4], size: 1.1, color: '#ffe9b8', strength: 0.35 },
      { at: [0, 2.4, 0.6], size: 1.7, color: '#ff6a8a', strength: 0.2 },
    );
    // Placed well in front of the bright panel on the back wall, so that the light falls on the
    // interior.
    glow(group, { at: [0, 1.85, 0.1], color: '#ffe9b8', intensity: 1.2, distance: 3 });
  };
}
