/*
 * Renders the window's minimise, maximise and close buttons, which call the desktop bridge passed
 * in as `frame`. The middle button takes its label and icon from a local copy of the window's
 * maximized state.
 */
import { Copy, Minus, Square, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { DesktopBridge } from '#core/desktopBridge.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';

/** The desktop window has no frame, so these stand in for its buttons. */
export function WindowControls({ frame }: { frame: NonNullable<DesktopBridge['window']> }) {
  const [isMaximized, setIsMaximized] = useState(false);
  useEffect(() => {
    void frame.isMaximized().then(setIsMaximized);
    // The request above gives the state at mount, and this subscription gives later changes. Its
    // stop function is the effect's cleanup.
    return frame.onMaximized(setIsMaximized);
  }, [frame]);
  return (
    <>
      <IconButton label="Minimise" onClick={() => frame.minimize()}>
        <Minus className="s" />
      </IconButton>
      <IconButton label={isMaximized ? 'Restore' : 'Maximise'} onClick={() => frame.toggleMaximize()}>
        {isMaximized ? <Copy className="xs" /> : <Square className="xs" />}
      </IconButton>
      <IconButton label="Close" onClick={() => frame.close()}>
        <X className="s" />
      </IconButton>
    </>
  );
}
