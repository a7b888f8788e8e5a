import type { ReactNode } from 'react';
import { useAuth } from '#core/session/auth.ts';
import { currentSettings, useSettings } from '#core/settings/settings.ts';
import { useWindowWidth } from '#core/widths.ts';
import { ResizablePanel } from '#ui/frame/ResizablePanel.tsx';

const MIN = 240;
const MAX = 600;
const USUAL = 360;
/** Width of the rail and the gaps, and 280 pixels for the middle column. */
const BESIDE = 380;
/** Width of `.sidecolumn`, which shrinks a little in narrow windows. */
const besideIt = (windowWidth: number) => Math.max(236, Math.min(272, windowWidth / 4));
/** Extra width for the middle column until the user resizes the panel. */
const COMFORT = 200;

/**
 * Returns the minimum and maximum width of the panel in a window of this width, and its width before the user resizes it.
 */
function widthsIn(windowWidth: number) {
  const room = windowWidth - BESIDE - besideIt(windowWidth);
  const max = Math.max(160, Math.min(MAX, room));
  return { min: Math.min(MIN, max), max, first: Math.min(USUAL, Math.max(MIN, room - COMFORT)) };
}

type ResizableSidebarProps = {
  /** The panel's width is saved under this name. */
  panel: 'members' | 'activity';
  side: 'left' | 'right';
  className?: string;
  children: ReactNode;
};

/** A resizable side column. Its width is saved for each user of the device. */
export function ResizableSidebar({ panel, side, className, children }: ResizableSidebarProps) {
  const userId = useAuth(state => state.user?.id ?? '');
  const { min, max, first } = widthsIn(useWindowWidth());
  const wanted = useSettings(state => state.sidebarWidths[userId]?.[panel]) ?? first;
  const width = Math.round(Math.max(min, Math.min(max, wanted)));
  const keep = (next: number) => {
    const { sidebarWidths } = currentSettings();
    const own = { ...sidebarWidths[userId], [panel]: next };
    useSettings.getState().update({ sidebarWidths: { ...sidebarWidths, [userId]: own } });
  };
  return (
    <ResizablePanel
      name={panel}
      side={side}
      min={min}
      max={max}
      usual={USUAL}
      width={width}
      onWidth={keep}
      className={className}
    >
      {children}
    </ResizablePanel>
  );
}
