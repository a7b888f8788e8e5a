import { Gamepad2 } from 'lucide-react';
import type { CSSProperties } from 'react';
import { resolveGameArt, steamAppIdFor } from '#core/games/gameArt.ts';
import { openSteamStore } from '#core/games/steamStore.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';

type SteamLinkProps = {
  game: string;
  compact?: boolean;
  style?: CSSProperties;
};

/** Opens a game's page in the Steam store. Renders nothing if the game isn't sold there. */
export function SteamLink({ game, compact, style }: SteamLinkProps) {
  const { data: appId } = useLoaded(game, {
    load: async () => {
      await resolveGameArt(game);
      return steamAppIdFor(game);
    },
    known: steamAppIdFor(game),
  });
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
      <span>{compact ? 'Steam' : 'View on Steam'}</span>
    </Button>
  );
}
