/*
 * Decides what a signed-in user sees, with the e-mail check before the tour and the tour before
 * the workspace. Pending links are held back until the workspace can show. The finished tour is
 * remembered in storage under a key with the user's id, so each account on a device has its own.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { useAuth } from '#core/session/auth.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { EmailVerifyGate, OnboardingTour } from '#signin/gates/lazyGates.ts';
import { focusMain } from '#ui/layers/focus/focusNear.ts';
import { Workspace } from '#workspace/Workspace.tsx';
import { usePendingLinks } from './pendingLinks.ts';

/** The workspace. Before entering it, users confirm their e-mail address, and see the tour once on each device. */
export default function SignedIn() {
  const user = useAuth(state => state.user);
  const [tourKey] = useState(`quorvel:onboarded:${user?.id ?? ''}`);
  const [isOnboarded, setIsOnboarded] = useState(() => readStored(tourKey) !== null);
  const mustVerify = Boolean(user?.email) && user?.emailVerified === false;
  usePendingLinks(isOnboarded && !mustVerify);

  if (mustVerify) return <EmailVerifyGate />;
  if (isOnboarded) return <Workspace />;
  const finishTour = () => {
    writeStored(tourKey, '1');
    // Renders the workspace at once. With a normal update, `focusMain` would run while the tour is
    // still on screen.
    flushSync(() => setIsOnboarded(true));
    focusMain();
  };
  return <OnboardingTour onDone={finishTour} />;
}
