import type { ComponentProps, ReactNode } from 'react';
import { classes } from '../classes.ts';
import './glass.css';

type GlassProps = ComponentProps<'div'> & {
  /** A low one for a name or a few words. */
  small?: boolean;
};

/** Dark glass for what lies over a picture. Buttons, fields and rows inside it take on its colours by themselves. */
export function Glass({ small, className, ...rest }: GlassProps) {
  return <div {...rest} className={classes('glass', small && 'small', className)} />;
}

/** A few words to press, on a picture. */
export function GlassButton({ className, ...rest }: ComponentProps<'button'>) {
  return <button type="button" {...rest} className={classes('glass small', className)} />;
}

/** The bar at the foot of a call, a film or a room: large `IconButton`s, in groups parted by `<hr />`. */
export function GlassBar({ label, className, ...rest }: ComponentProps<'div'> & { label: string }) {
  return <div {...rest} className={classes('glass controls', className)} role="toolbar" aria-label={label} />;
}

type TileProps = Omit<ComponentProps<'div'>, 'children'> & {
  /** On glass in the corner. */
  name?: ReactNode;
  speaking?: boolean;
  /** What shines through where there is no picture: the person's colour. */
  color?: string;
  /** A video or a picture, which fills the tile; anything else stands in its middle. */
  children?: ReactNode;
};

/** One person or one shared screen. */
export function Tile({ name, speaking, color, className, style, children, ...rest }: TileProps) {
  return (
    <div
      {...rest}
      className={classes('tile', speaking && 'speaking', className)}
      style={{ '--c': color, ...style }}
    >
      {children}
      {name && (
        <Glass small className="name">
          {name}
        </Glass>
      )}
    </div>
  );
}
