import { useEffect } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { hasBackButton, isNativeAndroid } from '#core/platform/platform.ts';
import { useAuth } from '#core/session/auth.ts';
import { Tooltips } from '#ui/layers/Tooltips.tsx';
import { BootSplash } from './BootSplash.tsx';
import { subscribeBrowserBack } from './browserBack.ts';
import { clearCrashCount } from './crashRestart.ts';
import { TitleBar } from './frame/TitleBar.tsx';
import { ReloadBanner } from './updates/ReloadBanner.tsx';

/**
 * Most people are already signed in, so the sign-in screen doesn't load at the start. It loads a little later, because
 * signing out must not need the network.
 */
export const AuthScreen = lazyComponent(() => import('#signin/AuthScreen.tsx'), 'soon', <BootSplash />);

export const SignedIn = lazyComponent(() => import('./SignedIn.tsx'), undefined, <BootSplash />);

const MobileUpdateBanner = lazyComponent(() => import('./updates/MobileUpdateBanner.tsx'));

/** After this long, the app counts as running, and earlier crashes no longer count. */
const STABLE_AFTER_MS = 8_000;

/** The whole window: the frame, the current screen, and everything that can appear over it. */
export function AppRoot() {
  useEffect(() => {
    const timer = setTimeout(clearCrashCount, STABLE_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => (hasBackButton() ? subscribeBrowserBack() : undefined), []);
  return (
    <div className="app app-root">
      <div className="backdrop" aria-hidden="true" />
      <TitleBar />
      {isNativeAndroid && <MobileUpdateBanner />}
      <ReloadBanner />
      {/* The workspace shows its banners here. */}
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
  useEffect(() => {
    // Load the rest of the app while the user types their name and password.
    if (status === 'unauthenticated') SignedIn.preload();
  }, [status]);
  if (status === 'unauthenticated') return <AuthScreen />;
  return status === 'authenticated' ? <SignedIn /> : <BootSplash />;
}
