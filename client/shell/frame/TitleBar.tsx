import {
  Armchair,
  ArrowLeft,
  Copy,
  House,
  Minus,
  Settings,
  ShieldCheck,
  Sparkles,
  Square,
  X,
} from 'lucide-react';
import { useEffect, useState } from 'react';
import type { DesktopBridge } from '#contract/desktop.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { type HeaderView, useHeader } from '#core/navigation/header.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { themePalette } from '#core/settings/themes.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { Brand } from '#ui/Logo.tsx';
import { Count } from '#ui/marks/Count.tsx';
import styles from './titleBar.module.css';

const UpdateChip = lazyComponent(() => import('../updates/UpdateChip.tsx'));

/** The top edge of the window. Shows the current view, and the window's controls in the desktop app. */
export function TitleBar() {
  const { view, onBack, onWhatsNew, homeNotif } = useHeader();
  const { window: frame, updates } = getDesktopBridge();
  return (
    <header className={joinClasses('titlebar', styles.bar, frame && 'framed')}>
      <BrowserBar />
      <Brand />
      <span className="view">
        {onBack && (
          <IconButton label="Back" onClick={onBack}>
            <ArrowLeft className="icon-small" />
          </IconButton>
        )}
        {view && (
          <>
            <ViewIcon kind={view.kind} />
            <span className="truncate">{view.title}</span>
            {view.kind === 'home' && <Count n={homeNotif} />}
          </>
        )}
      </span>
      <span className="win">
        {updates && <UpdateChip />}
        {onWhatsNew && (
          <IconButton label="What's New" onClick={onWhatsNew}>
            <Sparkles className="icon-small" />
          </IconButton>
        )}
        {frame && <WindowControls frame={frame} />}
      </span>
    </header>
  );
}

/** The icon next to a view's title. Servers have none. */
function ViewIcon({ kind }: Pick<HeaderView, 'kind'>) {
  switch (kind) {
    case 'room':
      return <Armchair className="icon-small" aria-hidden="true" />;
    case 'home':
    case 'den':
      return <House className="icon-small" aria-hidden="true" />;
    case 'settings':
      return <Settings className="icon-small" aria-hidden="true" />;
    case 'admin':
      return <ShieldCheck className="icon-small" aria-hidden="true" />;
    default:
      return null;
  }
}

/**
 * Replaces the system's window buttons, because the desktop window has no frame. The buttons don't take the focus, so the
 * user can continue typing when the window opens again.
 */
function WindowControls({ frame }: { frame: NonNullable<DesktopBridge['window']> }) {
  const [isMaximized, setIsMaximized] = useState(false);
  useEffect(() => {
    void frame.isMaximized().then(setIsMaximized);
    return frame.onMaximized(setIsMaximized);
  }, [frame]);
  return (
    <>
      <IconButton label="Minimize" onMouseDown={keepFocus} onClick={() => frame.minimize()}>
        <Minus className="icon-small" />
      </IconButton>
      <IconButton
        onMouseDown={keepFocus}
        label={isMaximized ? 'Restore' : 'Maximize'}
        onClick={() => frame.toggleMaximize()}
      >
        {isMaximized ? <Copy className="icon-tiny" /> : <Square className="icon-tiny" />}
      </IconButton>
      <IconButton label="Close" onMouseDown={keepFocus} onClick={() => frame.close()}>
        <X className="icon-small" />
      </IconButton>
    </>
  );
}

/** The colour at the top of the sky behind the sign-in card. */
const SKY = '#1b1438';

/** Gives the browser's or phone's own bar above the page the colour of the top of the page. */
function BrowserBar() {
  const isPhone = useMediaQuery();
  const hasSky = useAuth(state => state.status === 'unauthenticated');
  const ground = isPhone ? '--bg-main' : '--bg-app';
  const color = useSettings(
    ({ theme, customColors }) => (theme === 'custom' && customColors[ground]) || themePalette(theme)[ground],
  );
  return <meta name="theme-color" content={isPhone && hasSky ? SKY : color} />;
}
