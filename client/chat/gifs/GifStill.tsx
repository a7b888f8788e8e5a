import { type ComponentProps, useRef } from 'react';
import { useSettings } from '#core/settings/settings.ts';
import styles from './gifStill.module.css';
import { isGifUrl } from './isGifUrl.ts';

type GifStillProps = ComponentProps<'img'> & {
  readonly src: string;
  readonly alt: string;
  /** Media type. */
  readonly type: string | null;
};

/** A picture. Those who want it so see a GIF as a still until they point at it, which saves long chats much work. */
export function GifStill({ type, ...image }: GifStillProps) {
  const isStill = useSettings(state => state.gifAutoplay === 'hover') && isGifUrl(image.src, type);
  // biome-ignore lint/a11y/useAltText: it is among the given ones
  return isStill ? <Still {...image} /> : <img {...image} />;
}

function Still({ alt, onLoad, ...image }: Omit<GifStillProps, 'type'>) {
  const canvas = useRef<HTMLCanvasElement>(null);
  return (
    <span className={styles.still}>
      {/* Browsers do not move what is hidden. */}
      <img
        {...image}
        alt={alt}
        // Otherwise there is nothing to see for a moment when one points at it.
        decoding="sync"
        onLoad={event => {
          onLoad?.(event);
          const { currentTarget: gif } = event;
          if (!canvas.current) return;
          canvas.current.width = gif.naturalWidth;
          canvas.current.height = gif.naturalHeight;
          // Of a picture that moves, this draws the first frame.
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
