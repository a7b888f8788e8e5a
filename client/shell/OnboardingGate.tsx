/*
 * Picks one of three screens for a signed-in user: the e-mail check, the tour or the children. The
 * check comes first, so a pending room link waits until both steps are done.
 */
import { type ReactNode, useState } from 'react';
import { useAuth } from '#core/session/auth.ts';
import { readStored, writeStored } from '#core/storage.ts';
import { EmailVerifyGate, OnboardingTour } from '#signin/gates/lateGates.ts';
import { usePendingRoomLink } from './roomLink.ts';

/** What stands between signing in and the workspace: an unproven e-mail address, then the tour, once a device. */
export function OnboardingGate({ children }: { children: ReactNode }) {
  const user = useAuth(state => state.user);
  const [tourKey] = useState(`quorvel:onboarded:${user?.id ?? ''}`);
  const [isOnboarded, setIsOnboarded] = useState(() => readStored(tourKey) !== null);
  // A user without an address, or whose `emailVerified` is not exactly `false`, is not held up.
  const mustVerify = Boolean(user?.email) && user?.emailVerified === false;
  usePendingRoomLink(isOnboarded && !mustVerify);

  if (mustVerify) return <EmailVerifyGate />;
  if (isOnboarded) return children;
  const finishTour = () => {
    writeStored(tourKey, '1');
    setIsOnboarded(true);
  };
  return <OnboardingTour onDone={finishTour} />;
}
