/*
 * Shows a player's initials in a span that gets its colour and pixel size as CSS variables. It is
 * hidden from screen readers, so callers also print the name.
 */
import type { ReactNode } from 'react';
import { getWordInitials } from '#ui/people/initials.ts';
import type { PlayerInfo } from '../table/players.ts';

type PlayerChipProps = {
  readonly player: Pick<PlayerInfo, 'name' | 'color'>;
  readonly size: number;
  readonly children?: ReactNode;
};

/**
 * A null or empty color becomes undefined, so --c is not set.
 */
export const PlayerChip = ({ player: { name, color }, size, children }: PlayerChipProps) => (
  <span className="avatar" style={{ '--c': color || undefined, '--sz': `${size}px` }} aria-hidden="true">
    {getWordInitials(name)}
    {children}
  </span>
);
