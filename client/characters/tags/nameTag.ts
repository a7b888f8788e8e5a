import type { CharacterAppearance } from '#contract/people/character.ts';
import { TAG_EMOJIS, TAG_TITLES } from '#rules/appearance/extras.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { type Context, centerText, withStops } from '#scene/painting.ts';

type NameTagImage = {
  readonly canvas: HTMLCanvasElement;
  /** Width divided by height. */
  readonly aspect: number;
  /** Fraction of the height that the pill takes, from the top. The title is below it. */
  readonly pillShare: number;
};

const NAME_FONT = '600 32px system-ui, sans-serif';
const TITLE_FONT = '800 20px system-ui, sans-serif';
const PILL_HEIGHT = 52;
const TITLE_HEIGHT = 30;
/** Space around the tag for outlines and glows, in pixels. */
const MARGIN = 4;

/** Paints the tag that floats above a character. The appearance can be anything that another person sent. */
export function renderNameTag(name: string, appearance?: unknown): NameTagImage {
  const look = normalizeAppearance(appearance);
  const emoji = TAG_EMOJIS[look.tagEmoji];
  // Some fonts have a plain version of a few emoji. This selector asks for the coloured one.
  const label = emoji ? `${emoji}\uFE0F ${name}` : name;
  const title = TAG_TITLES[look.title]?.toUpperCase() ?? '';

  const canvas = document.createElement('canvas');
  const paint = canvas.getContext('2d');
  if (!paint) throw new Error('No canvas to paint a name tag on.');
  const measureWidth = (text: string, font: string) => {
    paint.font = font;
    return paint.measureText(text).width;
  };
  // A title has more space between its letters than `measureText` knows of.
  const titleWidth = Math.ceil(measureWidth(title, '600 20px system-ui, sans-serif') * 1.1);
  const width = Math.max(Math.ceil(measureWidth(label, NAME_FONT)) + 56, titleWidth + 56, 80);

  // Resizing the canvas clears it and resets its settings.
  canvas.width = width + 2 * MARGIN;
  canvas.height = PILL_HEIGHT + (title ? TITLE_HEIGHT : 0) + 2 * MARGIN;
  paint.translate(MARGIN, MARGIN);
  const isGlass = look.tagStyle === 3;
  const isNeon = look.tagStyle === 4;

  paintPill(paint, width, look);
  centerText(paint, NAME_FONT);
  paint.fillStyle = isGlass ? '#1d1b26' : '#ffffff';
  if (isNeon) glow(paint, look.tagColor, 12);
  paint.fillText(label, width / 2, 27);
  glow(paint, 'transparent', 0);

  if (title) {
    paint.font = TITLE_FONT;
    paint.letterSpacing = '2px';
    paint.fillStyle = isGlass ? '#ffffff' : look.tagColor;
    glow(paint, 'rgba(0, 0, 0, 0.75)', 6);
    paint.fillText(title, width / 2, 68);
  }
  return {
    canvas,
    aspect: canvas.width / canvas.height,
    pillShare: (PILL_HEIGHT + 2 * MARGIN) / canvas.height,
  };
}

function paintPill(paint: Context, width: number, look: CharacterAppearance): void {
  const pill = (inset: number) => {
    paint.beginPath();
    const height = PILL_HEIGHT - 2 * inset;
    paint.roundRect(inset, inset, width - 2 * inset, height, height / 2);
  };
  const fill = (style: string | CanvasGradient) => {
    pill(0);
    paint.fillStyle = style;
    paint.fill();
  };
  const outline = (inset: number, color: string, lineWidth: number) => {
    pill(inset);
    paint.strokeStyle = color;
    paint.lineWidth = lineWidth;
    paint.stroke();
  };
  switch (look.tagStyle) {
    case 1:
      fill(
        withStops(paint.createLinearGradient(0, 0, width, 0), [
          [0, look.tagColor],
          [1, darken(look.tagColor)],
        ]),
      );
      break;
    case 2:
      fill('rgba(10, 14, 12, 0.82)');
      outline(2, look.tagColor, 4);
      break;
    case 3:
      fill('rgba(255, 255, 255, 0.78)');
      outline(0, 'rgba(255, 255, 255, 0.95)', 2);
      break;
    case 4:
      fill('rgba(8, 6, 18, 0.88)');
      glow(paint, look.tagColor, 10);
      outline(2, look.tagColor, 3);
      break;
    default:
      fill('rgba(10, 14, 12, 0.82)');
  }
}

function glow(paint: Context, color: string, blur: number): void {
  paint.shadowColor = color;
  paint.shadowBlur = blur;
}

function darken(color: string): string {
  const channels = [1, 3, 5].map(at => Math.round(Number.parseInt(color.slice(at, at + 2), 16) * 0.55));
  return `rgb(${channels.join(', ')})`;
}
