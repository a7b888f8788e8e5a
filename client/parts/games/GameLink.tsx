import type { ReactNode } from 'react';
import { useGameDetails } from '#core/games/gameDetails.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './games.module.css';

type GameLinkProps = {
  /** Without a game, only the content is shown. */
  game: string | null | undefined;
  className?: string;
  children: ReactNode;
};

/** A button that opens a game's details. Don't use it inside another button. */
export function GameLink({ game, className, children }: GameLinkProps) {
  if (!game) return children;
  return (
    <button
      type="button"
      className={joinClasses(styles.link, className)}
      title={`About ${game}`}
      onClick={event => {
        // Don't pass the click on to the row around the button, because that opens something else.
        event.stopPropagation();
        useGameDetails.getState().open(game);
      }}
    >
      {children}
    </button>
  );
}
