import { Gamepad2 } from 'lucide-react';
import { useState } from 'react';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { gameArtFor, repairGameArt, resolveGameArt } from '#core/games/gameArt.ts';
import { msSince } from '#core/time/msSince.ts';
import styles from './games.module.css';

/** At the return to the window, missing pictures are looked up again, at most this often. */
const LOOK_AGAIN_MS = 60_000;

type GameIconProps = {
  /** The name of a game or program. */
  game: string;
  /** In pixels. */
  size?: number;
  /** Nobody is asked for its picture: for what the user hides. */
  localOnly?: boolean;
};

/** A game's picture, or its colour with a controller on it. The name stands beside it. */
export function GameIcon({ game, size = 32, localOnly = false }: GameIconProps) {
  const [broken, setBroken] = useState<readonly string[]>([]);
  const { data: art = gameArtFor(game), replace } = useLoaded(localOnly ? null : game, {
    load: async () => {
      await resolveGameArt(game);
      return gameArtFor(game);
    },
    follow(look) {
      let lookedAt = Date.now();
      const lookAgain = () => {
        if (msSince(lookedAt) < LOOK_AGAIN_MS) return;
        lookedAt = Date.now();
        setBroken([]);
        look();
      };
      window.addEventListener('focus', lookAgain);
      return () => window.removeEventListener('focus', lookAgain);
    },
  });
  const repair = async (image: string) => {
    setBroken(images => [...images, image]);
    if (await repairGameArt(game, image)) replace(gameArtFor(game));
  };
  const { color, image, fit } = art;
  return (
    <span className={styles.icon} style={{ '--c': color, '--sz': `${size}px` }} aria-hidden="true">
      {image && !localOnly && !broken.includes(image) ? (
        <img src={image} alt="" draggable={false} data-fit={fit} onError={() => repair(image)} />
      ) : (
        <Gamepad2 style={{ '--icon': `${Math.round(size * 0.56)}px` }} />
      )}
    </span>
  );
}
