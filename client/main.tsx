/*
 * Starts the client: it installs the page-wide behaviour, applies the settings, begins restoring
 * the session and then renders the app. Slow work is started without waiting for it, so the first
 * render isn't held up. The shared styles are imported first, so that component styles follow them
 * and can override them.
 */
import '#ui/kit.css';
import { createRoot } from 'react-dom/client';
import { ignoreFailure } from '#core/async.ts';
import { ignoreSecondClicks } from '#core/input/doubleClicks.ts';
import { keepFocusOnMousePress } from '#core/input/mouseFocus.ts';
import { ignoreStrayKeys } from '#core/input/strayKeys.ts';
import { startPush } from '#core/notifications/push.ts';
import { api } from '#core/requests/api.ts';
import { useAuth } from '#core/session/auth.ts';
import { installBackgroundPause } from '#core/settings/motion.ts';
import { useSettings } from '#core/settings/settings.ts';
import { AppRoot, AuthScreen, SignedIn } from '#shell/AppRoot.tsx';
import { hideBrokenPictures } from '#shell/brokenPictures.ts';
import { CrashBoundary } from '#shell/CrashBoundary.tsx';
import { setupNativeShell } from '#shell/nativeShell.ts';
import { capturePendingLinks } from '#shell/pendingLinks.ts';
import { fixSafari } from '#shell/phoneQuirks.ts';
import { refuseStrayDrops } from '#shell/refuseDrops.ts';

/** Loads the first screen while the session is restored. */
const preloadScreen = async () => ((await api.hasSession()) ? SignedIn : AuthScreen).preload();

function bootRenderer() {
  capturePendingLinks();
  // Not awaited, so the steps below can't rely on it having finished.
  void setupNativeShell();
  startPush();
  installBackgroundPause();
  fixSafari();
  ignoreStrayKeys();
  ignoreSecondClicks();
  keepFocusOnMousePress();
  hideBrokenPictures();
  refuseStrayDrops();

  // Before anything is drawn, so that the first frame has the user's theme and the first requests are already running.
  useSettings.getState().apply();
  void useAuth.getState().bootstrap();
  // A failed preload costs only the head start, so it mustn't surface as an unhandled rejection.
  void ignoreFailure(preloadScreen(), 'it is loaded when it is shown');

  const root = document.getElementById('root');
  // Without the root element nothing is drawn, though all the steps above have already run.
  if (!root) return;
  // The boundary is outermost, so it also catches errors thrown while `AppRoot` itself renders.
  createRoot(root).render(
    <CrashBoundary>
      <AppRoot />
    </CrashBoundary>,
  );
}

bootRenderer();
