/*
 * Builds a jukebox from painted textures, fixed cabinet parts and a few materials whose colours
 * change over time. The paint functions fill canvases that become textures, `cabinetParts` and
 * `neonParts` return lists of parts, and `jukebox` adds them to the group. It keeps the neon,
 * bubble and glow objects so that one animator can recolour them together. That animator reads
 * `musicOn` on every call, so the lights and the record follow the music without rebuilding
 * anything.
 */
import { Color, CylinderGeometry, type MeshBasicMaterial, NoColorSpace, RepeatWrapping } from 'three';
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import {
  type Context,
  centerText,
  fillDisc,
  fillEllipse,
  type Point,
  strokeCircle,
  withStops,
} from '#scene/painting.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import type { PropBuilder } from '../toolkit/propToolkit.ts';
import { arch, archFace, puck, tube } from './shapes.ts';
import { place, type ShowcaseKit } from './showcaseKit.ts';

const BLACK = '#101013';
const LABELS = ['#c9362b', '#e8b64e', '#3a74c8'];
/**
 * Each number is both a button's place in the row and its instance index.
 */
const BUTTONS = [0, 1, 2, 3, 4, 5, 6, 7];

function paintEllipse(context: Context, color: string, at: Point, size: Point): void {
  context.fillStyle = color;
  fillEllipse(context, at, size);
}

/**
 * Paints the view behind the glass in 256 by 256 units, which the scale stretches over the
 * 512-pixel canvas.
 */
function paintRecords(context: Context): void {
  context.scale(2, 2);
  context.fillStyle = withStops(context.createRadialGradient(128, 96, 20, 128, 110, 170), [
    [0, '#ffc766'],
    [0.5, '#d98a2b'],
    [1, '#5a2e12'],
  ]);
  context.fillRect(0, 0, 256, 256);
  for (let record = 0; record < 9; record++) {
    const x = 30 + 24 * record;
    // Each record is a stack of narrow ellipses, painted from back to front: shadow, pale rim,
    // disc, inner ring, label and hole. The next record starts 24 units further right.
    paintEllipse(context, 'rgba(60,24,6,.45)', [x + 5, 92], [11, 52]);
    paintEllipse(context, '#5b5258', [x - 1, 90], [11, 52]);
    paintEllipse(context, '#17141a', [x, 90], [10.5, 51.5]);
    paintEllipse(context, '#2b262e', [x + 1, 90], [7, 34]);
    paintEllipse(context, LABELS[record % 3] ?? BLACK, [x + 1, 90], [4.5, 19]);
    paintEllipse(context, '#f2e9d0', [x + 1, 90], [1, 4]);
  }
  context.fillStyle = '#3a1d0a';
  // The shelf comes after the records because their lower ends reach 142 and the shadows 144, so
  // its top edge at 141 cuts them off cleanly.
  context.fillRect(14, 141, 228, 7);
  context.fillStyle = '#f0b45c';
  context.fillRect(14, 141, 228, 1.5);
  context.fillStyle = withStops(context.createLinearGradient(0, 148, 0, 256), [
    [0, 'rgba(30,12,4,.55)'],
    [1, 'rgba(30,12,4,.2)'],
  ]);
  context.fillRect(0, 148, 256, 108);
}

function paintVinyl(context: Context): void {
  context.scale(2, 2);
  context.fillStyle = '#0d0d0f';
  context.fillRect(0, 0, 128, 128);
  for (let radius = 22; radius < 62; radius += 2.2) {
    context.strokeStyle = `rgba(255,255,255,${0.04 + 0.01 * (radius % 5)})`;
    strokeCircle(context, [64, 64], radius);
  }
  context.fillStyle = 'rgba(255,240,225,.05)';
  // Six wedges of growing width overlap on each side, so their faint light adds up towards the
  // middle and fades at the borders.
  for (const side of [0, Math.PI])
    for (let width = 0.06; width < 0.4; width += 0.06) {
      context.beginPath();
      context.moveTo(64, 64);
      context.arc(64, 64, 62, side - width, side + width);
      context.fill();
    }
  paintEllipse(context, '#c9362b', [64, 64], [20, 20]);
  paintEllipse(context, '#f2e9d0', [64, 72], [9, 3]);
  paintEllipse(context, '#f2e9d0', [64, 64], [3, 3]);
}

function paintBubbles(context: Context): void {
  // Gives a repeatable fraction from 0 up to 1 for a seed, so the bubbles land in the same places
  // each time. The added 7, 3 and 40 pick different values for radius, opacity and height.
  const part = (seed: number) => Math.abs((Math.sin(91.7 * seed) * 43758.5453) % 1);
  context.fillStyle = '#8a8a8a';
  context.fillRect(0, 0, 32, 128);
  for (let bubble = 0; bubble < 18; bubble++) {
    const radius = 2 + 3 * part(bubble + 7);
    context.fillStyle = `rgba(255,255,255,${0.5 + 0.5 * part(bubble + 3)})`;
    // The centre stays between 6 and 26 and the radius below 5, so no bubble is cut off at the
    // left or right edge.
    fillDisc(context, [6 + 20 * part(bubble), 128 * part(bubble + 40)], radius);
  }
}

function paintTitle(context: Context): void {
  context.scale(2, 2);
  context.fillStyle = '#16100c';
  context.fillRect(0, 0, 256, 56);
  context.fillStyle = context.strokeStyle = '#e8b64e';
  centerText(context, 'italic 800 36px Georgia, serif');
  context.fillText('Jukebox', 128, 30);
  context.lineWidth = 2;
  context.strokeRect(4, 4, 248, 48);
}

/** Returns the points of an arch: up on the left, over the top and down on the right. */
function archPath(center: number, radius: number, foot: number, z: number): readonly Triple[] {
  // The angle falls from π to 0, so the points run from left to right. Step 14 is the top of the
  // arch, at `center + radius`.
  const top = Array.from({ length: 29 }, (_, step): Triple => {
    const angle = Math.PI * (1 - step / 28);
    return [radius * Math.cos(angle), center + radius * Math.sin(angle), z];
  });
  return [[-radius, foot, z], ...top, [radius, foot, z]];
}

/**
 * Returns the parts that keep their look while the jukebox runs.
 */
const cabinetParts = (showcase: ShowcaseKit, color: string): readonly Part[] => {
  const { cloth, physical, unlit, painted } = showcase;
  const [chrome, steel] = [showcase.chrome(), showcase.steel()];
  const lacquer = physical(color, {
    roughness: 0.3,
    clearcoat: 1,
    clearcoatRoughness: 0.18,
    envMapIntensity: 0.55,
  });
  const records = unlit({ map: painted('jukebox records', [512, 512], paintRecords) });
  const title = unlit({ map: painted('jukebox title', [512, 112], paintTitle) });
  // Depths near the front are stacked closely and have to keep their order. The cabinet ends at z
  // 0.25, its black panel at 0.267, the record picture lies at 0.272 and the turntable ends at
  // 0.293. The spinning record ends at 0.301, just behind the thin arm, which starts at 0.302.
  return [
    ['box', [0.98, 0.07, 0.56], [0, 0.035, 0], BLACK, { corner: 0.02 }],
    ['box', [0.9, 0.03, 0.02], [0, 0.085, 0.27], chrome, { corner: 0.008 }],
    ['shape', arch([0.92, 1.53, 0.5], 0.035), [0, 0.07, 0], lacquer],
    ['shape', arch([0.76, 0.83, 0.03], 0.012), [0, 0.545, 0.252], BLACK],
    ['shape', archFace(0.7, 0.8), [0, 0.56, 0.272], records],
    ['shape', puck(0.19, 0.012, 36), [0, 0.72, 0.287], '#2c2c32', { turn: FACING_FRONT }],
    ['shape', puck(0.02, 0.02), [0.2, 0.9, 0.282], chrome, { turn: FACING_FRONT }],
    ['box', [0.01, 0.2, 0.008], [0.155, 0.82, 0.306], chrome, { corner: 0.003, turn: [0, 0, -0.5] }],
    ['box', [0.018, 0.034, 0.012], [0.108, 0.735, 0.306], BLACK, { corner: 0.004, turn: [0, 0, -0.5] }],
    ['shape', tube(archPath(1.01, 0.38, 0.545, 0.297), 0.013, [56, 8]), [0, 0, 0], chrome],
    ['box', [0.66, 0.06, 0.14], [0, 0.5, 0.292], chrome, { corner: 0.012 }],
    ['box', [0.6, 0.012, 0.1], [0, 0.533, 0.292], BLACK],
    ['box', [0.07, 0.03, 0.02], [0.28, 0.5, 0.367], chrome, { corner: 0.005 }],
    ['box', [0.04, 0.006, 0.022], [0.28, 0.5, 0.368], BLACK],
    ['box', [0.7, 0.32, 0.03], [0, 0.27, 0.262], BLACK, { corner: 0.01 }],
    ['plane', [0.64, 0.27], [0, 0.27, 0.28], cloth('#8a7a58', 7)],
    ...[0.17, 0.22, 0.27, 0.32, 0.37].map(
      (y): Part => ['box', [0.66, 0.012, 0.018], [0, y, 0.288], chrome, { corner: 0.004 }],
    ),
    // The title is in front of the arch of light, which would otherwise run through it.
    ['box', [0.36, 0.095, 0.06], [0, 1.45, 0.284], chrome, { corner: 0.015 }],
    ['plane', [0.34, 0.075], [0, 1.45, 0.315], title],
    ...SIDES.flatMap((side): Part[] => [
      ['box', [0.012, 1.23, 0.012], [side * 0.461, 0.55, 0.232], steel],
      ['shape', puck(0.044, 0.03), [side * 0.438, 0.44, 0.287], chrome],
      ['shape', puck(0.044, 0.03), [side * 0.438, 1.34, 0.287], chrome],
    ]),
  ];
};

type Lights = Readonly<Record<'neon' | 'shine' | 'bubbles', MeshBasicMaterial>>;

/**
 * Returns the glowing parts and the glass around them. The three light materials come from the
 * caller, which goes on changing their colours.
 */
const neonParts = ({ glass }: ShowcaseKit, { neon, shine, bubbles }: Lights): readonly Part[] => {
  // Both tubes follow this path: a thin bright core and a wider, fainter one around it that serves
  // as its shine.
  const path = archPath(1.01, 0.435, 0.46, 0.287);
  const sleeve = glass('#fff0f6', 0.16);
  return [
    ['shape', tube(path, 0.012, [56, 6]), [0, 0, 0], neon],
    ['shape', tube(path, 0.026, [56, 8]), [0, 0, 0], shine],
    ['shape', arch([0.7, 0.8, 0.008], 0.003), [0, 0.56, 0.316], glass('#fff3e0', 0.05)],
    ...SIDES.flatMap((side): Part[] => [
      ['shape', new CylinderGeometry(0.03, 0.03, 0.88, 20), [side * 0.438, 0.88, 0.287], bubbles],
      ['shape', new CylinderGeometry(0.04, 0.04, 0.92, 20, 1, true), [side * 0.438, 0.88, 0.287], sleeve],
    ]),
  ];
};

const LAMPLIGHT = new Color('#ffb070');
const BUTTON_LIGHT = new Color('#ffb347');

/** A jukebox. Its lights move while the den's music plays. */
export const jukebox =
  (showcase: ShowcaseKit): PropBuilder =>
  (group, _item, color) => {
    const { add, addGroup, animated, animators, glow, painted, physical, state, unlit } = showcase;
    const rising = painted('jukebox bubbles', [32, 128], paintBubbles);
    // The offset below keeps falling without a limit, so the texture has to repeat. Otherwise the
    // bubbles would run out and the edge pixels would stretch over the tube.
    rising.wrapT = RepeatWrapping;
    // The greys are used as plain brightness factors for the neon colour. Decoding them as sRGB
    // would make the background much darker.
    rising.colorSpace = NoColorSpace;
    const neon = unlit({});
    const bubbles = unlit({ map: rising });
    const shine = unlit({ opacity: 0.4, ...ADDED_LIGHT });
    const lamps = unlit({});
    add(group, [...cabinetParts(showcase, color), ...neonParts(showcase, { neon, shine, bubbles })]);
    const vinyl = physical('#ffffff', {
      map: painted('jukebox vinyl', [256, 256], paintVinyl),
      roughness: 0.25,
      clearcoat: 0.8,
    });
    // The record has its own group, centred on the turntable, so that turning the group around z
    // spins the disc in place.
    const record = addGroup(group, [0, 0.72, 0.298]);
    add(record, [
      ['shape', new CylinderGeometry(0.17, 0.17, 0.006, 40), [0, 0, 0], vinyl, { turn: FACING_FRONT }],
    ]);
    animated(record);
    // Eight buttons, 0.07 apart, run from -0.245 to 0.245 and are therefore centred on the
    // cabinet.
    const places = BUTTONS.map(n => place([-0.245 + 0.07 * n, 0.543, 0.292]));
    const buttons = showcase.many(group, places, { shape: puck(0.016, 0.012, 14), material: lamps });
    const light = glow(group, { at: [0, 1, 1.1], color: '#ff9a5c', intensity: 1.4, distance: 3.6 });

    showcase.addHalos(group, { at: [0, 1, 0.3], size: 2.4, color: '#ff9a5c', strength: 0.22 });

    // One colour is reused for all buttons, since `setColorAt` copies its values into the instance
    // buffer.
    const lit = new Color();
    animators.push((seconds, step) => {
      const { musicOn } = state;
      const pulse = Math.abs(Math.sin(6.5 * seconds));
      // The hue goes round once in 5 seconds with music and once in 25 without. `setHSL` wraps
      // values above 1, so the time can keep growing.
      neon.color
        .setHSL(seconds * (musicOn ? 0.2 : 0.04), 1, 0.5)
        .multiplyScalar(musicOn ? 0.85 + 0.45 * pulse : 0.9);
      bubbles.color.copy(neon.color);
      shine.color.copy(neon.color);
      // Lowering the offset moves the picture up. Adding up steps lets the speed change with the
      // music without making the bubbles jump.
      rising.offset.y -= step * (musicOn ? 0.8 : 0.22);
      // A negative turn is clockwise from the front, and 3.5 radians per second is about 33 turns
      // a minute. Without music the record stops at its current angle.
      if (musicOn) record.rotation.z -= 3.5 * step;
      if (light) {
        light.color.copy(neon.color).lerp(LAMPLIGHT, 0.6);
        light.intensity = musicOn ? 1.5 + 0.8 * pulse : 1.2;
      }
      for (const n of BUTTONS) {
        // Each button lags its neighbour by 0.8 radians, so a wave of light runs along the row,
        // with brightness between 0.3 and 1.2.
        const wave = 0.5 + 0.5 * Math.sin(5 * seconds + 0.8 * n);
        buttons.setColorAt(n, lit.copy(BUTTON_LIGHT).multiplyScalar(musicOn ? 0.3 + 0.9 * wave : 0.3));
      }
      // The colour buffer exists only after the first `setColorAt`, and three.js uploads changes
      // only when this flag is set.
      if (buttons.instanceColor) buttons.instanceColor.needsUpdate = true;
    });
  };
