/*
 * Loads a picture and paints its cropped part on a canvas. One effect loads the image into the
 * state, and another draws it, again whenever the crop or the size changes.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { ImageCrop } from '#contract/places/denLayout.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { canDraw, drawCroppedImage } from './drawCroppedImage.ts';

type CroppedPictureProps = {
  /** Accessible name of the picture. */
  readonly label: string;
  readonly url: string;
  readonly crop: ImageCrop;
  readonly width: number;
  readonly height: number;
  onError(): void;
};

/** Shows an uploaded picture in its frame, drawn exactly as in the 3D room. */
export function CroppedPicture({ label, url, crop, width, height, onError }: CroppedPictureProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [image, setImage] = useState<HTMLImageElement | null>(null);
  // Lets the loading effect call the latest `onError` without depending on it, so a new function
  // doesn't load the picture again.
  const fail = useEffectEvent(onError);
  useEffect(() => {
    const loading = new Image();
    loading.crossOrigin = 'anonymous';
    loading.onload = () => (canDraw(loading) ? setImage(loading) : fail());
    loading.onerror = () => fail();
    loading.src = getMediaUrl(url);
    return () => {
      // Without this, a late result for the previous URL could still replace the new picture.
      loading.onload = null;
      loading.onerror = null;
      setImage(null);
    };
  }, [url]);

  // Taken apart so that a new `crop` object with equal values doesn't cause another drawing.
  const { fit, zoom, x, y } = crop;
  useEffect(() => {
    const paint = canvas.current?.getContext('2d');
    if (paint && image && width && height) drawCroppedImage(paint, image, { fit, zoom, x, y });
  }, [image, width, height, fit, zoom, x, y]);
  return <canvas ref={canvas} width={width} height={height} role="img" aria-label={label} />;
}
