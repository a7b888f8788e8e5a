import { Gamepad2 } from 'lucide-react';
import { type CSSProperties, useEffect, useState } from 'react';
import { resolveGameArt, steamAppIdFor } from '#core/games/gameArt.ts';
import { openSteamStore } from '#core/games/steamStore.ts';
import { Button } from '#ui/controls/Button.tsx';

type SteamLinkProps = {
  game: string;
  compact?: boolean;
  style?: CSSProperties;
};

/** Leads to a game's page in the store; nothing for a game that is not sold there. */
export function SteamLink({ game, compact, style }: SteamLinkProps) {
  const [, setLooked] = useState<string>();
  useEffect(() => {
    let isShown = true;
    void resolveGameArt(game).then(() => isShown && setLooked(game));
    return () => {
      isShown = false;
    };
  }, [game]);
  // Read anew at every rendering, and the end of the search causes one.
  const appId = steamAppIdFor(game);
  if (!appId) return null;
  const label = `Open ${game} on Steam`;
  return (
    <Button
      size="small"
      style={style}
      title={label}
      aria-label={label}
      onClick={event => {
        event.stopPropagation();
        openSteamStore(appId);
      }}
    >
      <Gamepad2 className="icon-small" />
      {compact ? 'Steam' : 'View on Steam'}
    </Button>
  );
}
