import { type ReactNode, useEffect, useState } from 'react';
import { parseWatchLink } from '#core/navigation/watchLinks.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { WEB_APP_ORIGIN } from '#core/platform/origins.ts';
import { useAuth } from '#core/session/auth.ts';
import { readStored, writeStored } from '#core/storage.ts';
import { AuthScreen } from '#signin/AuthScreen.tsx';
import { EmailVerifyGate, OnboardingTour } from '#signin/gates/lateGates.ts';
import { Tooltips } from '#ui/layers/Tooltips.tsx';
import { BootSplash } from './BootSplash.tsx';
import { clearCrashCount } from './crashRestart.ts';
import { TitleBar } from './frame/TitleBar.tsx';
import { usePendingRoomLink } from './roomLink.ts';
import { MobileUpdateBanner } from './updates/MobileUpdateBanner.tsx';
import { useWorkspaceCode } from './workspaceCode.ts';

/** After this long the app counts as running, and a later crash as a new one. */
const STEADY_MS = 8_000;

/** The whole window: the frame, the screen for the session's state, and what lies over every screen. */
export function AppRoot() {
  useEffect(() => {
    const timer = setTimeout(clearCrashCount, STEADY_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <div className="app app-root">
      <div className="backdrop" aria-hidden="true" />
      <TitleBar />
      <MobileUpdateBanner />
      {/* The workspace fills it. */}
      <div id="banners" />
      <div className="screen">
        <Screen />
      </div>
      <Tooltips />
    </div>
  );
}

function Screen() {
  const status = useAuth(state => state.status);
  const Workspace = useWorkspaceCode(status);
  useWatchLink(status === 'authenticated');
  if (status === 'unauthenticated') return <AuthScreen />;
  if (!Workspace) return <BootSplash />;
  return (
    <OnboardingGate>
      <Workspace />
    </OnboardingGate>
  );
}

/** Opens the title or collection whose share link brought the user here, each time somebody is signed in. */
function useWatchLink(isSignedIn: boolean): void {
  useEffect(() => {
    // The desktop application has another origin than the links, but the same path and query.
    const target = isSignedIn && parseWatchLink(WEB_APP_ORIGIN + location.pathname + location.search);
    if (target) useWatchTarget.getState().open(target);
  }, [isSignedIn]);
}

/** What stands between signing in and the workspace: an unproven e-mail address, then the tour, once a device. */
function OnboardingGate({ children }: { children: ReactNode }) {
  const user = useAuth(state => state.user);
  const [tourKey] = useState(`quorvel:onboarded:${user?.id ?? ''}`);
  const [isOnboarded, setIsOnboarded] = useState(() => readStored(tourKey) !== null);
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
