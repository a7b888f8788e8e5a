import { Unplug } from 'lucide-react';
import { useAuth } from '#core/session/auth.ts';
import { Banner } from '#ui/notices/Banner.tsx';

/** Explains above the sign-in card that the user is still signed in, but the server can't be reached. */
export function StillSignedIn() {
  const isWaiting = useAuth(state => state.isWaiting);
  return (
    isWaiting && (
      <Banner icon={<Unplug aria-hidden="true" />}>
        You're still signed in. Quorvel will open as soon as it can reach its server.
      </Banner>
    )
  );
}
