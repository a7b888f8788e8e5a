import { Gamepad2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { gameArtFor, repairGameArt, resolveGameArt } from '#core/games/gameArt.ts';
import { msSince } from '#core/msSince.ts';
import styles from './games.module.css';

/** Whoever comes back to the window has pictures looked up again, at most this often. */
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
export const KeyedGameIcon = ({ game, size = 32, localOnly = false }: GameIconProps) => (
  // Made anew, so that no picture of another game lingers.
  <GameIcon key={`${localOnly} ${game}`} game={game} size={size} localOnly={localOnly} />
);

function GameIcon({ game, size, localOnly }: Required<GameIconProps>) {
  const [art, setArt] = useState(() => gameArtFor(game));
  const [broken, setBroken] = useState<readonly string[]>([]);

  useEffect(() => {
    if (localOnly) return;
    let isShown = true;
    let lookedAt = 0;
    const look = async () => {
      lookedAt = Date.now();
      await resolveGameArt(game);
      if (isShown) setArt(gameArtFor(game));
    };
    const lookAgain = () => {
      if (msSince(lookedAt) < LOOK_AGAIN_MS) return;
      setBroken([]);
      void look();
    };
    void look();
    window.addEventListener('focus', lookAgain);
    return () => {
      isShown = false;
      window.removeEventListener('focus', lookAgain);
    };
  }, [game, localOnly]);

  const repair = async (image: string) => {
    setBroken(images => [...images, image]);
    if (await repairGameArt(game, image)) setArt(gameArtFor(game));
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
