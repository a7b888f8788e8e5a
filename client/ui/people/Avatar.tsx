import type { ComponentProps } from 'react';
import { classes } from '../classes.ts';
import { Picture } from './Picture.tsx';

type AvatarProps = Omit<ComponentProps<'span'>, 'color'> & {
  name: string;
  /** The picture's address. Without one, or when it cannot be loaded, the name's first letters stand on the colour. */
  src?: string | null;
  color?: string | null;
  /** In pixels; the style sheet decides when it is left out. */
  size?: number;
  speaking?: boolean;
};

/** A person: always round. A presence dot or another badge goes inside. */
export function Avatar({
  name,
  src,
  color,
  size,
  speaking,
  className,
  style,
  children,
  ...rest
}: AvatarProps) {
  return (
    <span
      {...rest}
      className={classes('avatar', speaking && 'speaking', className)}
      style={{ '--c': color, '--sz': size && `${size}px`, ...style }}
    >
      <Picture name={name} src={src} />
      {children}
    </span>
  );
}
