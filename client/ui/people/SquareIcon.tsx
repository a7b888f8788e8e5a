/*
 * Wraps `Picture`, which chooses between image and initials, in a span that carries colour and
 * size as custom properties. Without a `size`, `--sz` is not set, so the CSS decides.
 */
import type { ComponentProps } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { Picture } from './Picture.tsx';

type SquareIconProps = Omit<ComponentProps<'span'>, 'color'> & {
  name: string;
  src?: string | null;
  color?: string | null;
  size?: number;
};

/** The icon of a server, room or game, always a rounded square. */
export function SquareIcon({ name, src, color, size, className, style, ...rest }: SquareIconProps) {
  return (
    <span
      {...rest}
      className={joinClasses('square-icon', className)}
      style={{ '--c': color, '--sz': size && `${size}px`, ...style }}
    >
      <Picture name={name} src={src} />
    </span>
  );
}
