import { type Context, centerText } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import { initials } from '#ui/people/initials.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { addSheet } from '../kit/sheets.ts';

const FRAME = '#3a2e22';

type Picture = {
  readonly width: number;
  readonly height: number;
  readonly y: number;
  readonly z: number;
  readonly frame: number;
  /** The width of the texture in pixels. */
  readonly pixels: number;
  /** The URL of the server's picture, if it has one. */
  readonly url: string | null | undefined;
  paint(context: Context, image: HTMLImageElement | null): void;
};

/** Fills the canvas with an image, like `object-fit: cover`. */
function drawCovering(context: Context, image: HTMLImageElement): void {
  const { width, height } = context.canvas;
  const scale = Math.max(width / image.width, height / image.height);
  const [wide, high] = [image.width * scale, image.height * scale];
  context.drawImage(image, (width - wide) / 2, (height - high) / 2, wide, high);
}

/** Draws the server's icon or, without one, the initials of its name. */
function drawServerIcon(context: Context, image: HTMLImageElement | null, name?: string): void {
  context.clearRect(0, 0, 256, 256);
  if (image) {
    drawCovering(context, image);
    return;
  }
  context.fillStyle = '#2b3d33';
  context.fillRect(0, 0, 256, 256);
  if (!name) return;
  centerText(context, 'bold 96px system-ui,sans-serif');
  context.fillStyle = '#64e6ac';
  context.fillText(initials(name), 128, 128);
}

/** Paints a picture immediately, and again when its image has loaded. */
function hangPicture(kit: RoomKit, picture: Picture, isClosed: () => boolean): void {
  const { width, height, y, z, frame, pixels, url } = picture;
  let repaint: (image: HTMLImageElement) => void = () => undefined;
  const texture = kit.canvasTexture(
    pixels,
    context => {
      picture.paint(context, null);
      repaint = image => picture.paint(context, image);
    },
    Math.round((pixels * height) / width),
  );
  texture.anisotropy = 4;
  const surface = kit.surface({ map: texture, transparent: true, roughness: 0.65, depthWrite: false }, 0);
  addSheet(kit, { size: [width, height], material: surface, at: [0, y, z], turn: [0, Math.PI, 0] });
  for (const side of SIDES) {
    kit.box([width + 2 * frame, frame, 0.04], [0, y + (side * (height + frame)) / 2, z + 0.01], FRAME);
    kit.box([frame, height, 0.04], [(side * (width + frame)) / 2, y, z + 0.01], FRAME);
  }
  if (!url) return;
  const image = new Image();
  image.crossOrigin = 'anonymous';
  image.onload = () => {
    if (isClosed()) return;
    repaint(image);
    texture.needsUpdate = true;
  };
  image.src = url;
}

export type ServerPictures = {
  readonly name: string;
  readonly iconUrl: string | null;
  readonly bannerUrl: string | null;
};

/** Adds the server's banner and icon to the wall. If an image can't be loaded, the wall shows a placeholder. */
export function hangServerPictures(kit: RoomKit, isClosed: () => boolean, server?: ServerPictures): void {
  hangPicture(
    kit,
    {
      width: 5.2,
      height: 1.5,
      y: 3.55,
      z: 12.88,
      frame: 0.06,
      pixels: 512,
      url: server?.bannerUrl,
      paint(context, image) {
        context.fillStyle = '#1e2d26';
        context.fillRect(0, 0, context.canvas.width, context.canvas.height);
        if (image) drawCovering(context, image);
      },
    },
    isClosed,
  );
  hangPicture(
    kit,
    {
      width: 1.3,
      height: 1.3,
      y: 1.9,
      z: 12.87,
      frame: 0.05,
      pixels: 256,
      url: server?.iconUrl,
      paint: (context, image) => drawServerIcon(context, image, server?.name),
    },
    isClosed,
  );
}
