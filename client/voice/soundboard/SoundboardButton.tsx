import { Drum } from 'lucide-react';
import { useState } from 'react';
import { lazyComponent } from '#core/lazyComponent.ts';
import { useAuth } from '#core/session/auth.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useVoice } from '../stores/voice.ts';

const Soundboard = lazyComponent(() => import('./Soundboard.tsx'));

/** Opens the server's soundboard. In a den, which has none, it is not there. */
export function SoundboardButton({ className }: { readonly className?: string }) {
  const serverId = useVoice(state => state.serverId);
  const userId = useAuth(state => state.user?.id);
  const [openAt, setOpenAt] = useState<Element | null>(null);
  if (!serverId || !userId) return null;
  return (
    <>
      <IconButton
        label="Soundboard"
        className={className}
        aria-haspopup="dialog"
        aria-expanded={openAt !== null}
        onClick={event => setOpenAt(openAt ? null : event.currentTarget)}
      >
        <Drum />
      </IconButton>
      {openAt && (
        <Soundboard
          key={serverId}
          at={openAt}
          serverId={serverId}
          userId={userId}
          onClose={() => setOpenAt(null)}
        />
      )}
    </>
  );
}
