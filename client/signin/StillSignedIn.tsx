import { Unplug } from 'lucide-react';
import { useState } from 'react';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';

/** Explains above the sign-in card that the user is still signed in, but the server can't be reached. */
export function StillSignedIn() {
  const isWaiting = useAuth(state => state.isWaiting);
  const [isTrying, setTrying] = useState(false);
  const tryAgain = async () => {
    setTrying(true);
    await useAuth.getState().tryAgain();
    setTrying(false);
  };
  return (
    isWaiting && (
      <Banner
        icon={<Unplug aria-hidden="true" />}
        end={
          <Button size="small" busy={isTrying && 'Trying…'} onClick={tryAgain}>
            Try again
          </Button>
        }
      >
        You're still signed in. Quorvel will open as soon as it can reach its server.
      </Banner>
    )
  );
}
