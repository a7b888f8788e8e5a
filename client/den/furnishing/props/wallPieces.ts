/*
 * Builds a poster and a neon sign from painted or uploaded textures. The painters here do not
 * scale their context, so their coordinates are canvas pixels and must match the sizes passed to
 * painted: 128 by 190 for the poster, 256 by 116 for the sign. An uploaded poster instead gets a
 * larger canvas with a plain background, which is then handed to showPicture.
 */
import { DEFAULT_POSTER_CROP } from '#rules/den/pictures.ts';
import type { PropFamily } from '../toolkit/propToolkit.ts';

type Context = CanvasRenderingContext2D;

/** What uploaded pictures lie on. */
const BEHIND_PICTURES = '#172d32';

/** Evening behind the mountains. */
function paintDefaultPoster(context: Context, color: string, random: () => number): void {
  const sky = context.createLinearGradient(0, 0, 0, 190);
  sky.addColorStop(0, '#1b1230');
  sky.addColorStop(0.6, color);
  sky.addColorStop(1, '#f2c14e');
  context.fillStyle = sky;
  context.fillRect(0, 0, 128, 190);
  context.fillStyle = '#ffffff';
  // Stars are squares of two pixels, kept to the upper 60 rows, above the disc.
  for (let star = 0; star < 14; star++) context.fillRect(random() * 128, random() * 60, 2, 2);
  context.fillStyle = '#fff3c4';
  context.beginPath();
  context.arc(64, 100, 28, 0, 2 * Math.PI);
  context.fill();
  context.fillStyle = '#1b1230';
  // Starts a new path. Otherwise the fill below would include the disc again and paint it dark.
  context.beginPath();
  // The first lineTo of an empty path only sets the starting point, so no moveTo is needed. The
  // outline begins and ends at the bottom corners, and fill closes it.
  for (const [x, y] of [
    [0, 190],
    [0, 130],
    [34, 100],
    [62, 135],
    [92, 95],
    [128, 140],
    [128, 190],
  ] as const)
    context.lineTo(x, y);
  context.fill();
}

function paintNeon(context: Context, color: string): void {
  context.fillStyle = '#14151a';
  context.fillRect(0, 0, 256, 116);
  context.font = 'bold 54px sans-serif';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.lineWidth = 6;
  context.lineCap = context.lineJoin = 'round';
  // The shadow is set after the background, so only the letters cast a glow in their own colour.
  context.strokeStyle = context.shadowColor = color;
  context.shadowBlur = 14;
  context.strokeText('GAME ON', 128, 58, 230);
}

/** What hangs on a wall: pictures, signs, mirror and clock. */
export const wallPieces: PropFamily = tools => {
  const { add, addHalos, glow, painted, surface, unlit } = tools;

  return {
    poster(group, { imageUrl, imageCrop }, color) {
      const map = imageUrl
        ? tools.canvasTexture([620, 920], context => {
            context.fillStyle = BEHIND_PICTURES;
            context.fillRect(0, 0, 620, 920);
          })
        : painted(`poster ${color}`, [128, 190], context => paintDefaultPoster(context, color, tools.random));
      // The texture must exist before the picture can be drawn into it, hence this second test of
      // imageUrl.
      if (imageUrl)
        tools.showPicture(map, {
          imageUrl,
          crop: imageCrop ?? DEFAULT_POSTER_CROP,
          failure: 'A poster image could not load.',
        });
      const picture = surface({ map, roughness: 0.7 }, 0);
      add(group, [
        ['box', [0.7, 1, 0.03], [0, 1.7, 0], '#2a2018', { corner: 0.01 }],
        ['plane', [0.62, 0.92], [0, 1.7, 0.017], picture, { shadow: false }],
      ]);
    },
    neonSign(group, _item, color) {
      const map = painted(`neon ${color}`, [256, 116], context => paintNeon(context, color));
      add(group, [
        ['box', [1.1, 0.5, 0.02], [0, 2.1, 0], '#14151a', { corner: 0.01 }],
        ['plane', [1.06, 0.48], [0, 2.1, 0.012], unlit({ map }), { shadow: false }],
      ]);
      addHalos(group, { at: [0, 2.1, 0.05], size: 2.2, color, strength: 0.25 });
      glow(group, { at: [0, 2.1, 0.4], color, intensity: 1.4, distance: 3 });
    },
  };
};
