import { Gamepad2 } from 'lucide-react';
import { useState } from 'react';
import { gameArtFor, repairGameArt, resolveGameArt } from '#core/games/gameArt.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { getMsSince } from '#core/time/getMsSince.ts';
import styles from './games.module.css';

/** When the user returns to the window, missing pictures are requested again, at most this often. */
const MIN_RELOAD_MS = 60_000;

type GameIconProps = {
  /** Name of a game or program. */
  game: string;
  /** In pixels. */
  size: number;
  /** True to request no picture, because that would reveal a game that the user hides. */
  localOnly?: boolean;
};

/** A game's picture, or a controller on the game's colour. Show the name beside it. */
export function GameIcon({ game, size, localOnly = false }: GameIconProps) {
  const [broken, setBroken] = useState<readonly string[]>([]);
  const { data: art = gameArtFor(game), replace } = useLoaded(localOnly ? null : game, {
    load: async () => {
      await resolveGameArt(game);
      return gameArtFor(game);
    },
    follow(reload) {
      let loadedAt = Date.now();
      const reloadMissing = () => {
        if (getMsSince(loadedAt) < MIN_RELOAD_MS) return;
        loadedAt = Date.now();
        setBroken([]);
        reload();
      };
      window.addEventListener('focus', reloadMissing);
      return () => window.removeEventListener('focus', reloadMissing);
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
