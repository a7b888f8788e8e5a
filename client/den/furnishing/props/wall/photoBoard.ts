/*
 * Builds a cork board with photo cards in two rows of six. Each card has a canvas of its own,
 * painted at once with paper, a dark window and the caption. If the pin has an image, showPicture
 * then gets that texture with the window as its target. The cork is one painted texture shared
 * under a fixed key.
 */
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { DEFAULT_PHOTO_CROP } from '#rules/den/pictures.ts';
import { cutText } from '#rules/text/cutText.ts';
import type { Context } from '#scene/painting.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';

/**
 * Two rows of six fill the board. A third row would be centred at y -0.95, below the board's lower
 * edge at -0.71.
 */
const MAX_PHOTOS = 12;
const CAPTION_LENGTH = 40;
const PIN_COLORS = ['#c0392b', '#e1b12c', '#2e86de'];
const CENTRE_HEIGHT = 2.05;
/** The position of the photo on its card. */
const WINDOW = { x: 14, y: 14, w: 228, h: 228 };

/**
 * The window leaves 14 pixels free on three sides and 58 below, where the caption goes. It stays
 * dark when there is no picture.
 */
function paintCard(context: Context, caption: string): void {
  context.fillStyle = '#fbf8f1';
  context.fillRect(0, 0, 256, 300);
  context.fillStyle = '#2b2622';
  context.fillRect(WINDOW.x, WINDOW.y, WINDOW.w, WINDOW.h);
  context.font = '22px "Segoe Print", "Comic Sans MS", cursive';
  context.textAlign = 'center';
  context.fillStyle = '#3b332c';
  // The last argument squeezes a long caption into 236 pixels, so that it stays on the card.
  context.fillText(cutText(caption, CAPTION_LENGTH), 128, 278, 236);
}

function paintCork(context: Context): void {
  // A fixed seed gives the same cork each time and leaves the toolkit's random sequence untouched.
  const random = seededLcg(12);
  context.fillStyle = '#b98a5a';
  context.fillRect(0, 0, 512, 256);
  for (let crumb = 0; crumb < 2600; crumb++) {
    context.fillStyle = ['#a87a4b', '#c99c6c', '#8f643b', '#d2a97a'][crumb % 4] ?? '#a87a4b';
    context.fillRect(random() * 512, random() * 256, 1 + 3 * random(), 1 + 2 * random());
  }
}

/** The board with the owner's photos. The automatic board is built from an item, too, with the den's photos as its pins. */
export const photoBoard: PropFamily = tools => ({
  photoBoard(group, { pins }, color) {
    const { add, canvasTexture, random, showPicture, surface } = tools;
    group.name = 'den-photo-board';
    // Raises the whole group, so the heights below count from the board's centre.
    group.position.y += CENTRE_HEIGHT;
    const cork = surface({ map: tools.painted('cork', [512, 256], paintCork), roughness: 1 }, 1);
    add(group, [
      ['box', [3.3, 1.42, 0.05], [0, 0, 0], '#b98a5a', { corner: 0.02 }],
      ['plane', [3.26, 1.38], [0, 0, 0.0258], cork],
      ['box', [3.42, 1.54, 0.03], [0, 0, -0.02], color, { corner: 0.01 }],
    ]);
    (pins ?? []).slice(0, MAX_PHOTOS).forEach(({ imageUrl, caption, imageCrop }, at) => {
      const texture = canvasTexture([256, 300], context => paintCard(context, caption ?? ''));
      if (imageUrl) showPicture(texture, { imageUrl, crop: imageCrop ?? DEFAULT_PHOTO_CROP, rect: WINDOW });
      // Index 7, for example, is column 1 of row 1, at x -0.81 and y -0.31.
      const [x, y] = [-1.35 + 0.54 * (at % 6), 0.33 - 0.64 * Math.floor(at / 6)];
      // Each card tilts by up to 0.08 radians either way.
      const card: Part = [
        'plane',
        [0.42, 0.49],
        [x, y, 0.035],
        surface({ map: texture, roughness: 0.9 }, 0),
        { turn: [0, 0, (random() - 0.5) * 0.16] },
      ];
      const pin = PIN_COLORS[at % 3] ?? '#c0392b';
      add(group, [
        card,
        ['cylinder', [0.018, 0.018, 0.02], [x, y + 0.22, 0.05], pin, { turn: FACING_FRONT }],
      ]);
    });
  },
});
