/*
 * Turns a backdrop's id into a texture of 1024 by 768 pixels. The id selects a painter, which
 * receives a new brush and works from back to front: usually a gradient, then shapes, glows and
 * distant lights, with a dark vignette over the result. The painters share no state with each
 * other, but within one painting the random numbers form a single sequence, so adding or moving a
 * random call changes what is painted after it.
 */
import type { CanvasTexture } from 'three';
import { fillDisc, fillShape, withStops } from '#scene/painting.ts';
import { paintTexture } from '#scene/paintTexture.ts';
import { type Brush, createBrush, HEIGHT, WIDTH } from './backdropBrush.ts';
import type { BackdropId } from './backdrops.ts';

const WARM_LIGHTS = ['#ffd9a0', '#ffb870', '#ffe7c2'];

function paintCozyRoom({ paint, band, floor, blurred, ellipse, glow, farLights }: Brush): void {
  band(
    [0, 0.7 * HEIGHT],
    [
      [0, '#e8b98d'],
      [1, '#c9875c'],
    ],
  );
  // The share must match the end of the wall's band, here 0.7 * 768 = 537.6, or a strip between
  // them stays unpainted.
  floor(0.7, '#8a573c', '#5b3626');
  blurred(4, () => {
    paint.fillStyle = '#34446e';
    paint.fillRect(620, 110, 260, 280);
    paint.strokeStyle = '#f6e3cb';
    paint.lineWidth = 18;
    paint.strokeRect(620, 110, 260, 280);
    // The bars cross at (750, 250), the middle of the window: 620 + 260 / 2 and 110 + 280 / 2.
    paint.beginPath();
    paint.moveTo(750, 110);
    paint.lineTo(750, 390);
    paint.moveTo(620, 250);
    paint.lineTo(880, 250);
    paint.stroke();
    paint.fillStyle = '#7a4a33';
    paint.fillRect(80, 300, 300, 22);
    for (const [place, color] of ['#f0c26a', '#86b07f', '#d57b66', '#7c8fc7', '#c79ad6'].entries()) {
      // Books alternate between two heights. Subtracting the height from 300 stands them on the
      // board.
      const height = place % 2 ? 63 : 75;
      paint.fillStyle = color;
      paint.fillRect(105 + 52 * place, 300 - height, 38, height);
    }
    ellipse('#5f8a57', [930, 520], [70, 110]);
  });
  glow({ x: 750, y: 160, radius: 120, color: '#ffe2b0', alpha: 0.45 });
  glow({ x: 220, y: 420, radius: 300, color: '#ffd9a0', alpha: 0.4 });
  farLights({ count: 10, colors: WARM_LIGHTS, y: [60, 422.4], radius: [18, 40], alpha: [0.15, 0.3] });
}

function paintLibrary({ paint, band, floor, blurred, between, pick, glow, farLights }: Brush): void {
  band(
    [0, 0.74 * HEIGHT],
    [
      [0, '#4e3324'],
      [1, '#2a1b12'],
    ],
  );
  floor(0.74, '#3b261a', '#1f140d');
  const covers = ['#9c4848', '#466b9c', '#6a9c48', '#d1ac58', '#7a5a9c', '#b8744a', '#e0d3b8'];
  blurred(3.5, () => {
    // Shelves are 115 apart and boards 14 thick, so even a book of 98 ends 3 pixels below the
    // board above.
    for (let shelf = 0; shelf < 5; shelf += 1) {
      const y = 120 + 115 * shelf;
      paint.fillStyle = '#26170f';
      paint.fillRect(0, y, WIDTH, 14);
      // The step is the random width of each book, so a row ends wherever its last book passes the
      // right edge. The canvas cuts off the rest.
      for (let x = 0; x < WIDTH; ) {
        const width = between([16, 36]);
        const height = between([60, 98]);
        paint.fillStyle = pick(covers);
        paint.fillRect(x, y - height, width - 3, height);
        x += width;
      }
    }
  });
  glow({ x: 512, y: 291.84, radius: 520, color: '#ffcf8a', alpha: 0.3 });
  farLights({ count: 12, colors: WARM_LIGHTS, y: [40, 460.8], radius: [16, 36], alpha: [0.12, 0.28] });
}

function paintSunset({ band, glow, disc, blurred, ellipse }: Brush): void {
  band(
    [0, 576],
    [
      [0, '#6b74c9'],
      [0.32, '#e58fa8'],
      [0.58, '#ffc48a'],
      [1, '#ffe1a8'],
    ],
  );
  glow({ x: 512, y: 476.16, radius: 260, color: '#fff0c4', alpha: 0.9 });
  disc('#fff4d6', 512, 476.16, 54);
  blurred(6, () => {
    for (const [x, y, scale] of [
      [180, 180, 1],
      [760, 130, 1.3],
      [520, 240, 0.8],
    ] as const) {
      ellipse('#ffffff8c', [x, y], [90 * scale, 20 * scale]);
      // The offset scales with the ellipses, so small and large clouds keep the same shape.
      ellipse('#ffffff8c', [x + 34 * scale, y - 16 * scale], [52 * scale, 22 * scale]);
    }
    // Both hills have their centres below the picture, so only their tops show. This one rises to
    // 783.36 - 230 = 553.36, above the end of the sky at 576.
    ellipse('#7fae76', [225.28, 783.36], [520, 230]);
    ellipse('#5f9a63', [737.28, 829.44], [640, 280]);
  });
}

function paintCampfire({ paint, random, between, band, disc, blurred, floor, glow, farLights }: Brush): void {
  band(
    [0, HEIGHT],
    [
      [0, '#0b1020'],
      [0.55, '#19223a'],
      [0.8, '#2b2420'],
    ],
  );
  for (let star = 0; star < 70; star += 1) {
    paint.globalAlpha = between([0.25, 0.8]);
    disc('#ffffff', between([0, WIDTH]), between([0, 0.4 * HEIGHT]), between([0.4, 1.7]));
  }
  // Discs use the current alpha and don't reset it, so the pines would otherwise be as faint as
  // the last star.
  paint.globalAlpha = 1;
  blurred(2.5, () => {
    paint.fillStyle = '#070b14';
    // Neighbouring pines are at most 92 + 30 = 122 apart and 140 wide at the foot, so their feet
    // overlap and leave no gaps.
    for (let pine = 0; pine < 12; pine += 1) {
      const x = 92 * pine + 30 * random();
      fillShape(paint, [
        [x - 70, 599.04],
        [x, between([268.8, 384])],
        [x + 70, 599.04],
      ]);
    }
  });
  // Comes after the pines to cover their blurred feet, which end at the same height: 0.78 * 768 =
  // 599.04.
  floor(0.78, '#2a211b', '#120d0a');
  glow({ x: 512, y: 729.6, radius: 520, color: '#ff8a3c', alpha: 0.6 });
  farLights({
    count: 18,
    colors: ['#ffb066', '#ff8a3c', '#ffd08a'],
    y: [345.6, 691.2],
    radius: [6, 18],
    alpha: [0.25, 0.55],
  });
}

function paintGameRoom({ paint, band, glow, farLights }: Brush): void {
  band(
    [0, HEIGHT],
    [
      [0, '#2b1650'],
      [0.7, '#1a0d33'],
      [1, '#0e0720'],
    ],
  );
  const horizon = 460.8;
  paint.strokeStyle = '#a06bff47';
  paint.lineWidth = 2;
  paint.beginPath();
  // The lines are 22 apart at the horizon and 110 at the bottom, which makes the floor seem to
  // recede.
  for (let line = -12; line <= 12; line += 1) {
    paint.moveTo(WIDTH / 2 + 22 * line, horizon);
    paint.lineTo(WIDTH / 2 + 110 * line, HEIGHT);
  }
  for (let line = 0; line < 9; line += 1) {
    // Squaring crowds the lines near the horizon: they lie 0, 4.5, 18 and 40.5 below it, and the
    // last one 288, still inside the picture.
    const y = horizon + 4.5 * line ** 2;
    paint.moveTo(0, y);
    paint.lineTo(WIDTH, y);
  }
  paint.stroke();
  glow({ x: 220, y: 190, radius: 300, color: '#ff5fb0', alpha: 0.35 });
  glow({ x: 820, y: 230, radius: 300, color: '#4fd8ff', alpha: 0.3 });
  farLights({
    count: 16,
    colors: ['#ff7ac0', '#6fe0ff', '#a98bff'],
    y: [30, 422.4],
    radius: [14, 40],
    alpha: [0.12, 0.3],
  });
}

function paintNightSky({ paint, random, between, band, glow, disc, blurred, ellipse }: Brush): void {
  band(
    [0, HEIGHT],
    [
      [0, '#060a1c'],
      [0.55, '#14204a'],
      [1, '#2a3a72'],
    ],
  );
  glow({ x: 204.8, y: 268.8, radius: 380, color: '#8f6bff', alpha: 0.22 });
  for (let star = 0; star < 160; star += 1) {
    const x = between([0, WIDTH]);
    const y = between([0, 0.78 * HEIGHT]);
    // About one star in twelve is large. Those use one random number fewer, which shifts the
    // values of all later stars.
    const radius = random() < 0.08 ? 1.8 : between([0.35, 1.25]);
    glow({ x, y, radius: 4 * radius, color: '#dfe6ff', alpha: between([0.15, 0.45]) });
    // Must follow the glow, which sets the alpha back to 1 when it ends.
    paint.globalAlpha = between([0.5, 1]);
    disc('#ffffff', x, y, radius);
    paint.globalAlpha = 1;
  }
  const moon = { x: 757.76, y: 230.4 };
  glow({ ...moon, radius: 230, color: '#f5ecc8', alpha: 0.35 });
  // The inner circle is shifted up and to the left, so the moon looks lit from there. The outer
  // radius of 46 matches the disc filled with it.
  paint.fillStyle = withStops(paint.createRadialGradient(moon.x - 14, moon.y - 14, 4, moon.x, moon.y, 46), [
    [0, '#fffdf2'],
    [0.7, '#f2ead0'],
    [1, '#d9cfae'],
  ]);
  fillDisc(paint, [moon.x, moon.y], 46);
  for (const [x, y, radius] of [
    [-12, 8, 9],
    [14, -10, 6],
    [8, 18, 5],
  ] as const)
    disc('#b8ad8a4d', moon.x + x, moon.y + y, radius);
  // Painted last, so the hills hide the stars that fall behind them.
  blurred(3, () => {
    ellipse('#0b1230', [307.2, 806.4], [620, 220]);
    ellipse('#0b1230', [870.4, 844.8], [520, 230]);
  });
}

/**
 * The type requires a painter for every id except 'none', so a new backdrop doesn't compile
 * without one.
 */
const PAINTINGS: Readonly<Record<Exclude<BackdropId, 'none'>, (brush: Brush) => void>> = {
  studio({ band, glow, farLights }) {
    band(
      [0, HEIGHT],
      [
        [0, '#5a6185'],
        [0.6, '#3a3f5c'],
        [1, '#232638'],
      ],
    );
    glow({ x: 512, y: 322.56, radius: 520, color: '#ffffff', alpha: 0.22 });
    farLights({
      count: 14,
      colors: ['#cfdcff', '#ffd6ea'],
      y: [40, 460.8],
      radius: [30, 70],
      alpha: [0.05, 0.12],
    });
  },
  cozy: paintCozyRoom,
  library: paintLibrary,
  sunset: paintSunset,
  campfire: paintCampfire,
  gameroom: paintGameRoom,
  night: paintNightSky,
};

/** Paints a backdrop, a little out of focus and darker towards the corners. */
export const paintBackdrop = (id: Exclude<BackdropId, 'none'>): CanvasTexture =>
  paintTexture(WIDTH, HEIGHT, paint => {
    PAINTINGS[id](createBrush(paint));
    // The middle stays clear up to a radius of 268.8. The corners are 640 from the centre, about
    // 79% of the way to the outer circle, so they get roughly a third of full black.
    paint.fillStyle = withStops(paint.createRadialGradient(512, 384, 268.8, 512, 384, 737.28), [
      [0, '#00000000'],
      [1, '#0000006b'],
    ]);
    paint.fillRect(0, 0, WIDTH, HEIGHT);
  });
