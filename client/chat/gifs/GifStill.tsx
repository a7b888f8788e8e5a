import { type ComponentProps, useRef } from 'react';
import { useSettings } from '#core/settings/settings.ts';
import styles from './gifStill.module.css';
import { isGifUrl } from './isGifUrl.ts';

type GifStillProps = ComponentProps<'img'> & {
  readonly src: string;
  readonly alt: string;
  /** Media type, such as `image/gif`. */
  readonly type: string | null;
};

/** A picture. Depending on the user's settings, GIFs only play on hover, which saves CPU time in long chats. */
export function GifStill({ type, ...image }: GifStillProps) {
  const isStill = useSettings(state => state.gifAutoplay === 'hover') && isGifUrl(image.src, type);
  // biome-ignore lint/a11y/useAltText: `image` contains it
  return isStill ? <Still {...image} /> : <img {...image} />;
}

function Still({ alt, onLoad, ...image }: Omit<GifStillProps, 'type'>) {
  const canvas = useRef<HTMLCanvasElement>(null);
  return (
    <span className={styles.still}>
      {/* The GIF is hidden until the mouse or the focus is on it, because browsers don't animate hidden pictures. */}
      <img
        {...image}
        alt={alt}
        // With asynchronous decoding, the GIF would be blank for a moment on hover.
        decoding="sync"
        onLoad={event => {
          onLoad?.(event);
          const { currentTarget: gif } = event;
          if (!canvas.current) return;
          canvas.current.width = gif.naturalWidth;
          canvas.current.height = gif.naturalHeight;
          // `drawImage` only draws the first frame of a GIF.
          canvas.current.getContext('2d')?.drawImage(gif, 0, 0);
        }}
      />
      <canvas ref={canvas} role="img" aria-label={alt || 'GIF'} />
      <span className={styles.badge} aria-hidden="true">
        GIF
      </span>
    </span>
  );
}
