/*
 * Button that opens the soundboard of the server the user is talking in, importing the board's
 * code lazily. The board is keyed by the server, so changing servers discards its search text and
 * any unfinished form.
 */
import { Drum } from 'lucide-react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useAuth } from '#core/session/auth.ts';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';
import { useVoice } from '../stores/voice.ts';

const Soundboard = lazyComponent(() => import('./Soundboard.tsx'));

/** Opens the server's soundboard. Hidden in a den, which doesn't have one. */
export function SoundboardButton() {
  const serverId = useVoice(state => state.serverId);
  const userId = useAuth(state => state.user?.id);
  if (!serverId || !userId) return null;
  return (
    <OpenerButton
      label="Soundboard"
      panel={(at, close) => (
        <Soundboard key={serverId} at={at} serverId={serverId} userId={userId} onClose={close} />
      )}
    >
      <Drum />
    </OpenerButton>
  );
}
