/*
 * Draws store cards as a grid of buttons. A click passes the game's name, app id and picture to
 * the shared game details store, so the tiles need no callback from the list around them.
 */
import { useState } from 'react';
import type { SteamGameCard } from '#contract/library/games.ts';
import { useGameDetails } from '#core/games/gameDetails.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import styles from './gameTile.module.css';

function GameTile({ card }: { card: SteamGameCard }) {
  // A free game shows "Free" whatever its price says, and an empty price shows "Price
  // unavailable". A discount of 0 gets no badge.
  const { appId, name, image, price, discount, free } = card;
  // Remembers a failed picture so that the icon replaces it. The state belongs to one game,
  // because `GameTiles` keys the tiles by app id.
  const [isBroken, setBroken] = useState(false);
  return (
    <button
      type="button"
      className={styles.game}
      title={name}
      onClick={() => useGameDetails.getState().open(name, appId, image)}
    >
      <span className={styles.picture}>
        {image && !isBroken ? (
          <img src={getMediaUrl(image)} alt="" loading="lazy" onError={() => setBroken(true)} />
        ) : (
          <GameIcon game={name} size={48} />
        )}
      </span>
      <span className={styles.caption}>
        <b className="truncate">{name}</b>
        {discount > 0 && <span className={styles.discount}>-{discount}%</span>}
        <span>{free ? 'Free' : price || 'Price unavailable'}</span>
      </span>
    </button>
  );
}

export const GameTiles = ({ cards }: { cards: readonly SteamGameCard[] }) => (
  <div className={styles.tiles}>
    {cards.map(card => (
      <GameTile key={card.appId} card={card} />
    ))}
  </div>
);
