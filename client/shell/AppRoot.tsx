import { type ReactNode, useEffect, useState } from 'react';
import { lazyComponent } from '#core/lazyComponent.ts';
import { hasBackButton, isNativeAndroid } from '#core/platform/platform.ts';
import { useAuth } from '#core/session/auth.ts';
import { readStored, writeStored } from '#core/storage.ts';
import { AuthScreen } from '#signin/AuthScreen.tsx';
import { EmailVerifyGate, OnboardingTour } from '#signin/gates/lateGates.ts';
import { Tooltips } from '#ui/layers/Tooltips.tsx';
import { BootSplash } from './BootSplash.tsx';
import { hearBrowserBack } from './browserBack.ts';
import { clearCrashCount } from './crashRestart.ts';
import { TitleBar } from './frame/TitleBar.tsx';
import { usePendingLinks } from './pendingLinks.ts';
import { useWorkspaceCode } from './workspaceCode.ts';

const MobileUpdateBanner = lazyComponent(() => import('./updates/MobileUpdateBanner.tsx'));

/** After this long the app counts as running, and a later crash as a new one. */
const STEADY_MS = 8_000;

/** The whole window: the frame, the screen for the session's state, and what lies over every screen. */
export function AppRoot() {
  useEffect(() => {
    const timer = setTimeout(clearCrashCount, STEADY_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => (hasBackButton() ? hearBrowserBack() : undefined), []);
  return (
    <div className="app app-root">
      <div className="backdrop" aria-hidden="true" />
      <TitleBar />
      {isNativeAndroid && <MobileUpdateBanner />}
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
  if (status === 'unauthenticated') return <AuthScreen />;
  if (!Workspace) return <BootSplash />;
  return (
    <OnboardingGate>
      <Workspace />
    </OnboardingGate>
  );
}

/** What stands between signing in and the workspace: an unproven e-mail address, then the tour, once a device. */
function OnboardingGate({ children }: { children: ReactNode }) {
  const user = useAuth(state => state.user);
  const [tourKey] = useState(`quorvel:onboarded:${user?.id ?? ''}`);
  const [isOnboarded, setIsOnboarded] = useState(() => readStored(tourKey) !== null);
  const mustVerify = Boolean(user?.email) && user?.emailVerified === false;
  usePendingLinks(isOnboarded && !mustVerify);

  if (mustVerify) return <EmailVerifyGate />;
  if (isOnboarded) return children;
  const finishTour = () => {
    writeStored(tourKey, '1');
    setIsOnboarded(true);
  };
  return <OnboardingTour onDone={finishTour} />;
}
