import { ArrowLeft, House, Settings, Sparkles, Volume2 } from 'lucide-react';
import { desktopBridge } from '#core/desktopBridge.ts';
import { useHeader } from '#core/navigation/header.ts';
import { classes } from '#ui/classes.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Brand } from '#ui/Logo.tsx';
import { Count } from '#ui/marks/Count.tsx';
import { UpdateChip } from '../updates/UpdateChip.tsx';
import { BrowserBar } from './BrowserBar.tsx';
import styles from './titleBar.module.css';
import { WindowControls } from './WindowControls.tsx';

/** The top edge of the window: what is on screen, and in the desktop application the window's own controls. */
export function TitleBar() {
  const { view, onBack, onWhatsNew, homeNotif } = useHeader();
  const frame = desktopBridge().window;
  return (
    <header className={classes('titlebar', styles.bar, frame && 'framed')}>
      <BrowserBar />
      <Brand />
      <span className="view">
        {onBack && (
          <IconButton label="Back" onClick={onBack}>
            <ArrowLeft className="s" />
          </IconButton>
        )}
        {view && (
          <>
            <ViewIcon kind={view.kind} />
            <span className="cut">{view.title}</span>
            {view.kind === 'home' && <Count n={homeNotif} />}
          </>
        )}
      </span>
      <span className="win">
        <UpdateChip />
        {onWhatsNew && (
          <IconButton label="What's New" onClick={onWhatsNew}>
            <Sparkles className="s" />
          </IconButton>
        )}
        {frame && <WindowControls frame={frame} />}
      </span>
    </header>
  );
}

/** The sign of a kind of view, beside its title. A server has none. */
function ViewIcon({ kind }: { kind: string }) {
  switch (kind) {
    case 'voice':
      return <Volume2 className="s" aria-hidden="true" />;
    case 'home':
      return <House className="s" aria-hidden="true" />;
    case 'settings':
      return <Settings className="s" aria-hidden="true" />;
    case 'text':
      return <span aria-hidden="true">#</span>;
    default:
      return null;
  }
}
