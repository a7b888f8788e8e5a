import type { ReactNode } from 'react';
import { useAuth } from '#core/session/auth.ts';
import { currentSettings, useSettings } from '#core/settings/settings.ts';
import { useWindowWidth } from '#core/widths.ts';
import { ResizablePanel } from '#ui/frame/ResizablePanel.tsx';

const MIN = 240;
const MAX = 600;
const DEFAULT_WIDTH = 360;
/** The rail, the gaps, and 280 pixels for the middle. */
const BESIDE = 380;
/** The width of `.sidecolumn`, which gives way a little in narrow windows. */
const besideIt = (windowWidth: number) => Math.max(236, Math.min(272, windowWidth / 4));
/** What the middle has more than that until somebody wants another width. */
const COMFORT = 200;

/** How wide the panel can be in a window of this width, and how wide it is before anybody has drawn it. */
function widthsIn(windowWidth: number) {
  const room = windowWidth - BESIDE - besideIt(windowWidth);
  const max = Math.max(160, Math.min(MAX, room));
  return { min: Math.min(MIN, max), max, first: Math.min(DEFAULT_WIDTH, Math.max(MIN, room - COMFORT)) };
}

type ResizableSidebarProps = {
  /** Also the name under which its width is kept. */
  panel: 'members' | 'activity';
  side: 'left' | 'right';
  className?: string;
  children: ReactNode;
};

/** A side column whose width each user of the device keeps for themselves. */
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
      defaultWidth={DEFAULT_WIDTH}
      width={width}
      onWidth={keep}
      className={className}
    >
      {children}
    </ResizablePanel>
  );
}
