const SIZE = 32;
const ALERT = '#ed4245';

/** A square canvas as a PNG data address; undefined where the platform cannot draw. */
function drawn(draw: (canvas: CanvasRenderingContext2D) => void): string | undefined {
  const surface = document.createElement('canvas');
  surface.width = SIZE;
  surface.height = SIZE;
  const canvas = surface.getContext('2d');
  if (!canvas) return undefined;
  draw(canvas);
  return surface.toDataURL('image/png');
}

function disc(canvas: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  canvas.beginPath();
  canvas.arc(x, y, radius, 0, 2 * Math.PI);
}

/** The count for the taskbar icon; none when nothing waits. */
export function badgeOverlayImage(count: number): string | undefined {
  if (count <= 0) return undefined;
  return drawn(canvas => {
    canvas.fillStyle = ALERT;
    disc(canvas, 16, 16, 16);
    canvas.fill();
    canvas.fillStyle = '#fff';
    canvas.font = 'bold 20px sans-serif';
    canvas.textAlign = 'center';
    canvas.textBaseline = 'middle';
    canvas.fillText(count > 9 ? '9+' : String(count), 16, 17);
  });
}

let logo: HTMLImageElement | undefined;

/** The logo, decoded once. One that did not load is asked for again the next time. */
async function loadLogoImage(): Promise<HTMLImageElement> {
  if (logo) return logo;
  const image = new Image();
  image.src = './logo.png';
  await image.decode();
  if (image.naturalWidth === 0) throw new Error('The logo has no size.');
  logo = image;
  return image;
}

/** The tray icon: the logo, with a dot while something waits. */
export async function trayBadgeImage(count: number): Promise<string | undefined> {
  const image = await loadLogoImage().catch(() => undefined);
  if (!image) return undefined;
  return drawn(canvas => {
    canvas.drawImage(image, 0, 0, SIZE, SIZE);
    if (count <= 0) return;
    disc(canvas, 25, 25, 7);
    canvas.fillStyle = ALERT;
    canvas.fill();
    canvas.strokeStyle = '#1a1b1e';
    canvas.lineWidth = 2;
    canvas.stroke();
  });
}
