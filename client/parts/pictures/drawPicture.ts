type DrawingOptions = {
  readonly width: number;
  readonly height: number;
  /** Media type. Browsers that can't write it return a PNG. */
  readonly type?: string;
  /** Quality of a JPEG or WebP, from 0 to 1. */
  readonly quality?: number;
};

/** Calls `draw` with an empty canvas of this size, and returns the picture as a file. */
export function drawPicture(
  { width, height, type = 'image/png', quality = 0.95 }: DrawingOptions,
  draw: (pen: CanvasRenderingContext2D) => void,
): Promise<Blob> {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const pen = canvas.getContext('2d');
  const failure = new Error("This browser can't open that image.");
  if (!pen) return Promise.reject(failure);
  draw(pen);
  return new Promise((resolve, reject) => {
    canvas.toBlob(blob => (blob ? resolve(blob) : reject(failure)), type, quality);
  });
}
