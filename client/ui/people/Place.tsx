/*
 * Renders an image, or the first letters of the name if `src` is empty, in a span that hands
 * colour and size to the CSS as custom properties. The caller's `style` comes last and can
 * override both.
 */
import type { ComponentProps } from 'react';
import { classes } from '../classes.ts';
import { firstLetters } from '../firstLetters.ts';

interface PlaceProps extends Omit<ComponentProps<'span'>, 'color'> {
  name: string;
  src?: string | null;
  color?: string | null;
  size?: number;
}

/** A server, room or game: always a soft square. */
export function Place({ name, src, color, size, className, style, ...rest }: PlaceProps) {
  return (
    <span
      {...rest}
      className={classes('place', className)}
      style={{ '--c': color, '--sz': size && `${size}px`, ...style }}
    >
      {src ? (
        <img src={src} alt="" draggable={false} />
      ) : (
        <span aria-hidden="true">{firstLetters(name)}</span>
      )}
    </span>
  );
}
