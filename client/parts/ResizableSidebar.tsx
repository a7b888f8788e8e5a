import type { ReactNode } from 'react';
import { useWindowWidth } from '#core/page/widths.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { ResizablePanel } from '#ui/frame/ResizablePanel.tsx';

const MIN_WIDTH = 240;
const MAX_WIDTH = 600;
const DEFAULT_WIDTH = 360;
/** Width of the rail, the gaps and the middle column at its minimum of 280 pixels. */
const OTHER_COLUMNS_WIDTH = 380;
/** Width of `.sidecolumn`, which shrinks a little in narrow windows. */
const getSideColumnWidth = (windowWidth: number) => Math.max(236, Math.min(272, windowWidth / 4));
/** Extra width for the middle column until the user resizes the panel. */
const EXTRA_MIDDLE_WIDTH = 200;

/**
 * Returns the minimum and maximum width of the panel in a window of this width, and its width before the user resizes it.
 */
function getWidths(windowWidth: number) {
  const room = windowWidth - OTHER_COLUMNS_WIDTH - getSideColumnWidth(windowWidth);
  const max = Math.max(160, Math.min(MAX_WIDTH, room));
  return {
    min: Math.min(MIN_WIDTH, max),
    max,
    first: Math.min(DEFAULT_WIDTH, Math.max(MIN_WIDTH, room - EXTRA_MIDDLE_WIDTH)),
  };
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
  const { min, max, first } = getWidths(useWindowWidth());
  const wanted = useSettings(state => state.sidebarWidths[userId]?.[panel]) ?? first;
  const width = Math.round(Math.max(min, Math.min(max, wanted)));
  const saveWidth = (next: number) => {
    const { sidebarWidths } = useSettings.getState();
    const ownWidths = { ...sidebarWidths[userId], [panel]: next };
    useSettings.getState().update({ sidebarWidths: { ...sidebarWidths, [userId]: ownWidths } });
  };
  return (
    <ResizablePanel
      name={panel}
      side={side}
      min={min}
      max={max}
      defaultWidth={DEFAULT_WIDTH}
      width={width}
      onWidth={saveWidth}
      className={className}
    >
      {children}
    </ResizablePanel>
  );
}
