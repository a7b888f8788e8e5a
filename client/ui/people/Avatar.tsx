import type { ComponentProps } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { Picture } from './Picture.tsx';

type AvatarProps = Omit<ComponentProps<'span'>, 'color'> & {
  name: string;
  /** URL of the picture. If it is missing or can't be loaded, the initials are shown on the colour. */
  src?: string | null;
  color?: string | null;
  /** In pixels. Defaults to the size set in CSS. */
  size?: number;
  speaking?: boolean;
};

/** The picture of a person, always round. Pass a status dot or another badge as a child. */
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
      className={joinClasses('avatar', speaking && 'speaking', className)}
      style={{ '--c': color, '--sz': size && `${size}px`, ...style }}
    >
      <Picture name={name} src={src} />
      {children}
    </span>
  );
}
