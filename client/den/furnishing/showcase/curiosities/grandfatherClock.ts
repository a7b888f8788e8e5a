/*
 * Builds a longcase clock and keeps its hands, pendulum and chime running. The builder adds the
 * fixed case and the painted dial, then separate groups for the moving parts, and registers an
 * animator that derives all their angles from the time it is given. Every clock from one
 * grandfatherClock call shares the record of the last struck hour, so the first one to notice a
 * new hour settles it for the rest.
 */
import { CircleGeometry, type Group, Shape, ShapeGeometry } from 'three';
import { FACING_FRONT, type Part, repeatAtCorners } from '#rooms/themes/kit/parts.ts';
import { type Context, centerText, fillDisc, strokeCircle, strokeLine } from '#scene/painting.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropBuilder } from '../../toolkit/propToolkit.ts';
import { arch, hoop, puck } from '../shapes.ts';
import type { ShowcaseKit } from '../showcaseKit.ts';
import { playChime } from '../sounds.ts';

const INK = '#2a2018';
/**
 * Starts with XII, because the index is also the number of twelfths to turn from the top of the
 * dial.
 */
const HOURS = ['XII', 'I', 'II', 'III', 'IIII', 'V', 'VI', 'VII', 'VIII', 'IX', 'X', 'XI'];
/** After a pause longer than this, the hour may have changed at any time in between, so the clock doesn't strike. */
const LATE_SECONDS = 5;
const DIAL: Triple = [0, 1.78, 0.176];

function paintDial(context: Context): void {
  // The painting uses 256 units on a canvas of 512 pixels, so everything below is drawn at double
  // resolution.
  context.scale(2, 2);
  context.fillStyle = '#f2e9d2';
  context.fillRect(0, 0, 256, 256);
  context.strokeStyle = INK;
  for (const [radius, width] of [
    [118, 3],
    [90, 1.5],
  ] as const) {
    context.lineWidth = width;
    strokeCircle(context, [128, 128], radius);
  }
  // Marks end at radius 117, against the outer ring. Minute 0 is on the right rather than at the
  // top, which makes no difference because the longer marks repeat every quarter turn.
  for (let minute = 0; minute < 60; minute++) {
    const isFifth = minute % 5 === 0;
    const angle = (2 * Math.PI * minute) / 60;
    const from = isFifth ? 108 : 112;
    context.lineWidth = isFifth ? 2 : 1;
    strokeLine(
      context,
      [from, 117].map(away => [128 + away * Math.cos(angle), 128 + away * Math.sin(angle)]),
    );
  }
  centerText(context, '700 24px Georgia, serif');
  context.fillStyle = INK;
  // Turning the canvas before writing makes the top of each numeral point outwards: III is drawn
  // after a quarter turn. Radius 99 lies between the inner ring at 90 and the marks from 108.
  // Without restore, the turns would add up.
  for (const [hour, numeral] of HOURS.entries()) {
    context.save();
    context.translate(128, 128);
    context.rotate((2 * Math.PI * hour) / 12);
    context.fillText(numeral, 0, -99);
    context.restore();
  }
  paintNightSky(context);
  context.fillStyle = '#c9a24b';
  fillDisc(context, [128, 128], 5);
}

function paintNightSky(context: Context): void {
  context.fillStyle = '#16243f';
  context.beginPath();
  // The upper half of a disc, from y 44 to 70, which fits below the inner ring's top edge at 38.
  context.arc(128, 70, 26, Math.PI, 0);
  context.fill();
  context.fillStyle = '#ffe9a0';
  for (const star of [
    [112, 62],
    [140, 56],
    [128, 48],
  ] as const)
    fillDisc(context, star, 2);
}

/** Creates a clock hand that points up and has a spade-shaped tip. */
function handShape(length: number, half: number): ShapeGeometry {
  // The origin is the pivot, with a short tail below it. The half parameter is the largest half
  // width, reached at 66% of the length: a hand of 0.16 has its tail at -0.019 and is widest at
  // 0.106.
  const hand = new Shape();
  hand.moveTo(0, -0.12 * length);
  for (const [x, y] of [
    [0.35, 0],
    [0.35, 0.55],
    [1, 0.66],
    [0, 1],
    [-1, 0.66],
    [-0.35, 0.55],
    [-0.35, 0],
  ] as const)
    hand.lineTo(x * half, y * length);
  return new ShapeGeometry(hand);
}

function caseParts(showcase: ShowcaseKit, color: string): readonly Part[] {
  const { wood } = showcase;
  const brass = showcase.brass();
  const light = wood(color, { gloss: 0.6, vertical: true });
  const dark = wood(shade(color, 0.75), { gloss: 0.6 });
  // The front of the trunk is at z 0.15. The dark back panel ends at 0.153 and the glass pane
  // starts at 0.166, which leaves a narrow gap for the pendulum's rod at 0.156. Moving one of
  // these layers means checking the others.
  return [
    ...repeatAtCorners((left, front) => [
      'box',
      [0.08, 0.05, 0.08],
      [left * 0.25, 0.025, front * 0.14],
      dark,
      { corner: 0.015 },
    ]),
    ['box', [0.6, 0.2, 0.38], [0, 0.15, 0], dark, { corner: 0.015 }],
    ['box', [0.64, 0.04, 0.42], [0, 0.27, 0], light, { corner: 0.015 }],
    ['box', [0.44, 1.2, 0.3], [0, 0.89, 0], light, { corner: 0.012 }],
    ['box', [0.5, 0.04, 0.34], [0, 1.51, 0], light, { corner: 0.015 }],
    ['box', [0.54, 0.5, 0.34], [0, 1.78, 0], light, { corner: 0.012 }],
    ['box', [0.62, 0.05, 0.4], [0, 2.05, 0], dark, { corner: 0.018 }],
    ['shape', bonnet(), [0, 2.07, 0], light],
    ['cylinder', [0.01, 0.014, 0.1], [0, 2.32, 0], brass],
    ['ellipsoid', [0.03, 0.03, 0.03], [0, 2.4, 0], brass],
    ...SIDES.flatMap((side): Part[] => [
      ['cylinder', [0.013, 0.013, 0.22], [side * 0.27, 2.18, 0], brass],
      ['ellipsoid', [0.027, 0.027, 0.027], [side * 0.27, 2.3, 0], brass],
      ['shape', puck(0.026, 0.45), [side * 0.255, 1.78, 0.16], dark],
      ['shape', puck(0.03, 0.03), [side * 0.255, 2.005, 0.16], brass],
      ['shape', puck(0.03, 0.03), [side * 0.255, 1.555, 0.16], brass],
      ['box', [0.04, 0.94, 0.018], [side * 0.17, 0.88, 0.152], dark],
      ['box', [0.008, 0.86, 0.006], [side * 0.15, 0.88, 0.163], brass],
    ]),
    ...(
      [
        [1.33, 1.31],
        [0.43, 0.45],
      ] as const
    ).flatMap(([frame, trim]): Part[] => [
      ['box', [0.36, 0.04, 0.018], [0, frame, 0.152], dark],
      ['box', [0.3, 0.008, 0.006], [0, trim, 0.163], brass],
    ]),
    ['box', [0.31, 0.88, 0.01], [0, 0.87, 0.148], '#1a100b'],
    ['shape', puck(0.012, 0.03), [0.17, 0.88, 0.172], brass, { turn: FACING_FRONT }],
  ];
}

/** An arch pressed flat, because a round one is at least half as high as it is wide. */
const bonnet = () => arch([0.56, 0.4, 0.36], 0.02).scale(1, 0.5, 1);

function addPendulum(showcase: ShowcaseKit, group: Group): Group {
  const { add, addGroup, animated, brass } = showcase;
  // The group sits at the upper end of the rod and the parts hang below it, so turning the group
  // about z swings them from the top.
  const pendulum = addGroup(group, [0, 1.28, 0.156]);
  add(pendulum, [
    ['box', [0.008, 0.6, 0.003], [0, -0.3, 0], brass()],
    ['shape', puck(0.07, 0.006, 36), [0, -0.62, 0], brass(), { turn: FACING_FRONT }],
  ]);
  return animated(pendulum);
}

/** A clock that shows each user's local time. It strikes once an hour, even if there are several clocks in a den. */
export function grandfatherClock(showcase: ShowcaseKit): PropBuilder {
  const { add, addGroup, animated, animators, brass, glass, painted, surface } = showcase;
  // Starting with the current hour keeps a newly built clock from striking at once.
  let lastStruckHour = new Date().getHours();
  let lastCheckedAt = 0;

  function strike(hour: number, seconds: number): void {
    // Must be worked out before lastCheckedAt is overwritten, or the pause would always be zero.
    const isOnTime = seconds - lastCheckedAt < LATE_SECONDS;
    lastCheckedAt = seconds;
    if (hour === lastStruckHour) return;
    // Stored even if the chime is then skipped, so a missed hour isn't made up later. When the
    // hour goes from 14 to 15, the first clock plays 3 strokes and the others return above.
    lastStruckHour = hour;
    // If no frame was drawn on the hour, it is too late to strike now.
    if (isOnTime && !document.hidden) playChime(hour % 12 || 12);
  }

  return (group, _item, color) => {
    const dial = surface({ map: painted('clock dial', [512, 512], paintDial), roughness: 0.55 }, 0);
    const pane = glass('#e8f2ff', 0.06);
    add(group, [
      ...caseParts(showcase, color),
      ['shape', new CircleGeometry(0.205, 48), DIAL, dial],
      ['shape', hoop(0.208, 0.01), [0, 1.78, 0.18], brass()],
      ['box', [0.29, 0.84, 0.004], [0, 0.87, 0.168], pane],
      ...SIDES.flatMap((side): Part[] => [
        ['shape', puck(0.026, 0.22), [side * 0.09, 0.98, 0.14], brass()],
        ['cylinder', [0.002, 0.002, 0.22], [side * 0.09, 1.2, 0.156], brass()],
      ]),
    ]);
    // The hour hand comes first and the minute hand second, as the destructuring below expects.
    // Their different z values keep them clear of each other and of the dial at 0.176.
    const hands = (
      [
        [0.11, 0.016, 0.184],
        [0.16, 0.011, 0.187],
      ] as const
    ).map(([length, half, z]) => {
      const hand = addGroup(group, [0, 1.78, z]);
      add(hand, [['shape', handShape(length, half), [0, 0, 0], '#0e0b08']]);
      return animated(hand);
    });
    const pendulum = addPendulum(showcase, group);
    const [hourHand, minuteHand] = hands;
    // One Date is reused for all frames of this clock.
    const time = new Date();
    animators.push(seconds => {
      // The animator's seconds count from the Unix epoch, so they give the real time of day, which
      // getHours turns into local time.
      time.setTime(1000 * seconds);
      const hours = time.getHours();
      const minutes = time.getMinutes() + time.getSeconds() / 60;
      // Positive turns about z run anticlockwise when seen from the front, hence the minus sign.
      // At 15:30 the hour hand is at -360 * 3.5 / 12 = -105 degrees.
      if (hourHand) hourHand.rotation.z = (-2 * Math.PI * ((hours % 12) + minutes / 60)) / 12;
      if (minuteHand) minuteHand.rotation.z = (-2 * Math.PI * minutes) / 60;
      // A full swing takes two seconds, passing the middle on every whole second, and reaches
      // about 7 degrees to either side.
      pendulum.rotation.z = 0.12 * Math.sin(Math.PI * seconds);
      strike(hours, seconds);
    });
  };
}
