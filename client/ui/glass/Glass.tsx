import type { ComponentProps, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import './glass.css';

type GlassProps = ComponentProps<'div'> & {
  /** For a name or a few words. */
  small?: boolean;
};

/** Dark glass over a picture. Buttons, fields and rows inside it use its colours automatically. */
export function Glass({ small, className, ...rest }: GlassProps) {
  return <div {...rest} className={joinClasses('glass', small && 'small', className)} />;
}

export function GlassButton({ className, ...rest }: ComponentProps<'button'>) {
  return <button type="button" {...rest} className={joinClasses('glass small', className)} />;
}

/** The bar at the bottom of a call, film or room. Contains large `IconButton`s, grouped with `<hr />`. */
export function GlassBar({ label, className, ...rest }: ComponentProps<'div'> & { label: string }) {
  return (
    <div {...rest} className={joinClasses('glass controls', className)} role="toolbar" aria-label={label} />
  );
}

type TileProps = Omit<ComponentProps<'div'>, 'children'> & {
  speaking?: boolean;
  /** Background colour, visible if there is no picture. */
  color?: string;
  /** A video or picture that fills the tile. Anything else is centred. */
  children?: ReactNode;
};

/** A tile for one person or one shared screen. */
export function Tile({ speaking, color, className, style, children, ...rest }: TileProps) {
  return (
    <div
      {...rest}
      className={joinClasses('tile', speaking && 'speaking', className)}
      style={{ '--c': color, ...style }}
    >
      {children}
    </div>
  );
}
