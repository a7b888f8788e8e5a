/*
 * Builds confetti cannons and fires them. Building assembles the tripod, the leaning barrel and
 * some loose confetti, and remembers an empty object at the muzzle for each item. Firing reads
 * position and direction from that object's world matrix and hands them to a burst from a pool
 * shared by all cannons. A single frame callback moves every burst, so a cannon must be built
 * before it can fire, but needs no updates of its own.
 */
import {
  CircleGeometry,
  CylinderGeometry,
  type Group,
  type Object3D,
  PlaneGeometry,
  RepeatWrapping,
  Vector3,
} from 'three';
import type { DenItem } from '#contract/places/denLayout.ts';
import { FACING_FRONT, LYING_ACROSS, type Part } from '#rooms/themes/kit/parts.ts';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { lathe, type Profile } from '#scene/lathe.ts';
import { type Context, centerText, strokeLine, withStops } from '#scene/painting.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import { hoop, puck } from '../shapes.ts';
import { place, type ShowcaseKit } from '../showcaseKit.ts';
import { playPop } from '../sounds.ts';
import { type ConfettiBurst, createConfettiBurst } from './confettiBurst.ts';
import { CONFETTI_COLORS } from './flight.ts';

const RUBBER = '#1a1a1d';
const YELLOW = '#ffd23f';
/**
 * Starts again at the first colour when the list runs out.
 */
const paperColor = (at: number) => CONFETTI_COLORS[at % CONFETTI_COLORS.length] ?? YELLOW;

/**
 * Pairs of radius and height, from the closed back to the muzzle. The last points turn inwards
 * over the lip and down to the axis, which leaves a shallow hollow at the top.
 */
const BARREL: Profile = [
  [0, -0.18],
  [0.04, -0.18],
  [0.048, -0.16],
  [0.053, -0.12],
  [0.055, 0.1],
  [0.058, 0.32],
  [0.066, 0.5],
  [0.078, 0.6],
  [0.082, 0.62],
  [0.07, 0.62],
  [0, 0.6],
];
const HUB: Profile = [
  [0, 0],
  [0.045, 0],
  [0.05, 0.01],
  [0.05, 0.05],
  [0.04, 0.06],
  [0, 0.06],
];
/** Rotation that puts rings and discs across the barrel, which is modelled upright. */
const ACROSS = FACING_FRONT;
/**
 * Turns a disc that faces +z so that it faces up along the barrel.
 */
const OUT_OF_MUZZLE: Triple = [-Math.PI / 2, 0, 0];
const SIDEWAYS: Triple = [0, Math.PI / 2, 0];
/** How far the barrel leans forward, in radians. */
const AIM = 0.78;
/** Maximum number of shots in the air. After that, the oldest one is reused. */
const MAX_SHOTS = 8;

/** Paints the label around the barrel. The name is readable from both sides. */
function paintLabel(context: Context, color: string, dark: string): void {
  // The gradient begins and ends in the same colour, so no seam shows where the label's edges
  // meet.
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 512, 0), [
    [0, color],
    [0.5, dark],
    [1, color],
  ]);
  context.fillRect(0, 0, 512, 360);
  context.fillStyle = YELLOW;
  context.fillRect(0, 12, 512, 14);
  context.fillRect(0, 334, 512, 14);
  centerText(context, '800 62px system-ui, sans-serif');
  // The two names are half the label's width apart, which puts them on opposite sides of the
  // barrel. The quarter turns make them run along it.
  for (const [x, turn] of [
    [128, Math.PI / 2],
    [384, -Math.PI / 2],
  ] as const) {
    context.save();
    context.translate(x, 180);
    context.rotate(turn);
    context.fillStyle = '#ffffff';
    context.fillText('CONFETTI', 0, 4, 280);
    context.restore();
  }
}

/** Paints the confetti in the muzzle. */
function paintLoad(context: Context): void {
  // The fixed seed gives the same picture each time. Every piece draws x, y and then its turn, so
  // changing the order of these calls changes the picture.
  const random = seededLcg(3);
  context.fillStyle = '#1a1612';
  context.fillRect(0, 0, 128, 128);
  for (let piece = 0; piece < 160; piece++) {
    context.save();
    context.translate(128 * random(), 128 * random());
    context.rotate(3 * random());
    context.fillStyle = paperColor(piece);
    context.fillRect(-6, -3, 12, 6);
    context.restore();
  }
}

function paintGauge(context: Context): void {
  const line = (angle: number, from: number, to: number) =>
    strokeLine(
      context,
      [from, to].map(away => [32 + away * Math.cos(angle), 32 + away * Math.sin(angle)]),
    );
  context.fillStyle = '#f4f1e6';
  context.fillRect(0, 0, 64, 64);
  context.strokeStyle = '#222222';
  context.lineWidth = 2;
  // Nine ticks run from 0.8π to 2.16π, which leaves the bottom of the dial open. The needle at
  // 1.35π points up and to the left.
  for (let tick = 0; tick < 9; tick++) line(Math.PI * (0.8 + 0.17 * tick), 24, 29);
  context.strokeStyle = '#d8362b';
  context.lineWidth = 3;
  line(1.35 * Math.PI, 0, 22);
}

/** A leg that extends along x. */
const legParts = (steel: ReturnType<ShowcaseKit['steel']>): readonly Part[] => [
  ['cylinder', [0.011, 0.014, 0.66], [0.12, 0.31, 0], steel, { turn: [0, 0, Math.atan2(0.24, 0.62)] }],
  ['shape', puck(0.022, 0.03, 14), [0.245, 0.015, 0], RUBBER],
];

function barrelParts(showcase: ShowcaseKit, color: string): readonly Part[] {
  const { painted, physical, surface } = showcase;
  const [chrome, steel] = [showcase.chrome(), showcase.steel()];
  const polish = physical('#d5dae2', {
    metalness: 0.75,
    roughness: 0.3,
    envMapIntensity: 1.1,
    clearcoat: 0.3,
  });
  // The colour is part of the name, so cannons of different colours get different labels. The load
  // and the gauge look the same on every cannon and have fixed names.
  const label = painted(`confetti ${color}`, [512, 360], context =>
    paintLabel(context, color, shade(color, 0.7)),
  );
  label.wrapS = RepeatWrapping;
  const load = painted('confetti load', [128, 128], paintLoad);
  const gauge = painted('pressure gauge', [64, 64], paintGauge);
  // All positions are relative to the barrel's pivot, with y along the barrel. The label's radius
  // of 0.0595 is just larger than the barrel's over the stretch from 0.07 to 0.33, so the label
  // wraps it without sinking in.
  return [
    ['shape', lathe(BARREL, 40), [0, 0, 0], polish],
    [
      'shape',
      new CylinderGeometry(0.0595, 0.0595, 0.26, 40, 1, true),
      [0, 0.2, 0],
      surface({ map: label, roughness: 0.45 }, 0),
    ],
    ...[-0.065, -0.045, -0.025].map(
      (y): Part => ['shape', hoop(0.056, 0.006), [0, y, 0], RUBBER, { turn: ACROSS }],
    ),
    ['shape', hoop(0.081, 0.007), [0, 0.62, 0], chrome, { turn: ACROSS }],
    [
      'shape',
      new CircleGeometry(0.073, 32),
      [0, 0.622, 0],
      surface({ map: load }, 0),
      { turn: OUT_OF_MUZZLE },
    ],
    ['shape', puck(0.018, 0.07), [0.07, -0.1, 0], chrome, { turn: LYING_ACROSS }],
    [
      'shape',
      new CircleGeometry(0.028, 24),
      [0.108, -0.1, 0],
      surface({ map: gauge }, 0),
      { turn: SIDEWAYS },
    ],
    ['shape', hoop(0.028, 0.004), [0.106, -0.1, 0], chrome, { turn: SIDEWAYS }],
    ['box', [0.014, 0.075, 0.028], [0, -0.02, 0.07], '#d8362b', { corner: 0.005, turn: [-0.35, 0, 0] }],
    ['ring', [0.03, 0.004, Math.PI], [0, -0.055, 0.07], steel, { turn: SIDEWAYS }],
  ];
}

/** A few pieces of confetti that always lie around the cannon. */
function looseParts({ x, z }: DenItem): readonly Part[] {
  // The seed comes from the cannon's position, so the pieces lie the same way after a rebuild and
  // differently once it has moved. At x 1 and z 2 the seed is 36.
  const random = seededLcg(Math.round(17 * x + 5 * z + 9));
  return Array.from({ length: 16 }, (_, piece): Part => {
    const [angle, away, turn] = [6.28 * random(), 0.22 + 0.5 * random(), 3 * random()];
    // Each piece lies 0.0002 higher than the one before, so overlapping pieces don't flicker.
    // Distances from the middle range from 0.22 to 0.72.
    const at = [away * Math.cos(angle), 0.004 + 0.0002 * piece, away * Math.sin(angle)] as const;
    return [
      'shape',
      new PlaneGeometry(0.045, 0.028),
      at,
      paperColor(piece),
      { turn: [-Math.PI / 2, 0, turn] },
    ];
  });
}

/** Creates the cannons, which fill the den with confetti for everyone at the same time. */
export function createConfettiCannons(showcase: ShowcaseKit) {
  /** The position and direction of each cannon's muzzle. */
  const muzzles = new Map<DenItem, Object3D>();
  // Ordered by when they were last fired, oldest first.
  const shots: ConfettiBurst[] = [];
  // These two vectors are overwritten by every shot, so nothing may hold on to them.
  const from = new Vector3();
  const aim = new Vector3();

  // Takes a finished burst if there is one. Otherwise it creates a new one while there are fewer
  // than the maximum, and then falls back to the oldest. With eight in the air, `free` is -1, so
  // index 0 is taken and its flight is cut short. Pushing the burst to the end keeps the list in
  // firing order.
  function nextShot(): ConfettiBurst {
    const free = shots.findIndex(shot => shot.isOver());
    const isFull = shots.length === MAX_SHOTS;
    const [shot = createConfettiBurst(showcase)] =
      free >= 0 || isFull ? shots.splice(Math.max(0, free), 1) : [];
    shots.push(shot);
    return shot;
  }

  showcase.frames.push(step => {
    for (const shot of shots) shot.update(step);
  });
  return {
    fire(item: DenItem): void {
      const muzzle = muzzles.get(item);
      // Items that haven't been built are ignored, without a sound.
      if (!muzzle) return;
      playPop();
      // Brings the matrices of the muzzle and its parents up to date, as they may have changed
      // since the last render. Column 1 is the muzzle's y axis, which points out of the barrel.
      muzzle.updateWorldMatrix(true, false);
      nextShot().fire(
        from.setFromMatrixPosition(muzzle.matrixWorld),
        aim.setFromMatrixColumn(muzzle.matrixWorld, 1),
      );
    },
    build(group: Group, item: DenItem, color: string): void {
      const { add, addGroup } = showcase;
      const steel = showcase.steel();
      // The legs stand a third of a circle apart.
      for (const leg of [0, 1, 2])
        add(addGroup(group, [0, 0, 0], [0, -(2 * Math.PI * leg) / 3 - 0.5, 0]), legParts(steel));
      add(group, [
        ['shape', lathe(HUB), [0, 0.585, 0], steel],
        ...SIDES.map(
          (side): Part => ['box', [0.012, 0.1, 0.07], [side * 0.062, 0.66, 0], steel, { corner: 0.005 }],
        ),
        ...looseParts(item),
      ]);
      // The pivot sits between the two side plates. Everything added to this group leans towards
      // +z with it, including the muzzle, which lies 0.02 beyond the lip.
      const barrel = addGroup(group, [0, 0.68, 0], [AIM, 0, 0]);
      add(barrel, barrelParts(showcase, color));
      const muzzle = place([0, 0.64, 0]);
      barrel.add(muzzle);
      // The item object itself is the key, so firing needs the same object, not an equal copy.
      // Building it again replaces its muzzle.
      muzzles.set(item, muzzle);
    },
  };
}
