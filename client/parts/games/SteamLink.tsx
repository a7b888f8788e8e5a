/*
 * Draws a small button that opens the store page for a game's Steam app ID. The ID is read again
 * once the game's art has been resolved, and nothing is drawn while there is none.
 */
import { Gamepad2 } from 'lucide-react';
import { resolveGameArt, steamAppIdFor } from '#core/games/gameArt.ts';
import { openSteamStore } from '#core/games/steamStore.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';

/** Opens a game's page in the Steam store. Renders nothing if the game isn't sold there. */
export function SteamLink({ game }: { game: string }) {
  const { data: appId } = useLoaded(game, {
    load: async () => {
      await resolveGameArt(game);
      return steamAppIdFor(game);
    },
    cached: steamAppIdFor(game),
  });
  if (!appId) return null;
  const label = `Open ${game} on Steam`;
  return (
    <Button
      size="small"
      title={label}
      aria-label={label}
      onClick={event => {
        // Keeps the click from also reaching handlers on elements around the button.
        event.stopPropagation();
        openSteamStore(appId);
      }}
    >
      <Gamepad2 className="icon-small" />
      <span>Steam</span>
    </Button>
  );
}
