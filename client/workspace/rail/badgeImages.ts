const SIZE = 32;
const ALERT = '#ed4245';

/** Returns a square drawing as a PNG data URL, or undefined if canvas drawing is unavailable. */
function createImage(draw: (canvas: CanvasRenderingContext2D) => void): string | undefined {
  const surface = document.createElement('canvas');
  surface.width = SIZE;
  surface.height = SIZE;
  const canvas = surface.getContext('2d');
  if (!canvas) return undefined;
  draw(canvas);
  return surface.toDataURL('image/png');
}

function addCircle(canvas: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  canvas.beginPath();
  canvas.arc(x, y, radius, 0, 2 * Math.PI);
}

/** Returns the picture with the number for the taskbar icon, or undefined if nothing is unread. */
export function badgeOverlayImage(count: number): string | undefined {
  if (count <= 0) return undefined;
  return createImage(canvas => {
    canvas.fillStyle = ALERT;
    addCircle(canvas, 16, 16, 16);
    canvas.fill();
    canvas.fillStyle = '#fff';
    canvas.font = 'bold 20px sans-serif';
    canvas.textAlign = 'center';
    canvas.textBaseline = 'middle';
    canvas.fillText(count > 9 ? '9+' : String(count), 16, 17);
  });
}

let logo: HTMLImageElement | undefined;

/** Loads the logo once. If loading fails, the next call tries again. */
async function loadLogoImage(): Promise<HTMLImageElement> {
  if (logo) return logo;
  const image = new Image();
  image.src = './logo.png';
  await image.decode();
  if (image.naturalWidth === 0) throw new Error('The logo has no size.');
  logo = image;
  return image;
}

/** Returns the tray icon: the logo, with a dot if something is unread. */
export async function trayBadgeImage(count: number): Promise<string | undefined> {
  const image = await loadLogoImage().catch(() => undefined);
  if (!image) return undefined;
  return createImage(canvas => {
    canvas.drawImage(image, 0, 0, SIZE, SIZE);
    if (count <= 0) return;
    addCircle(canvas, 25, 25, 7);
    canvas.fillStyle = ALERT;
    canvas.fill();
    canvas.strokeStyle = '#1a1b1e';
    canvas.lineWidth = 2;
    canvas.stroke();
  });
}
