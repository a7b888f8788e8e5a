import type { ReactNode } from 'react';
import { useAuth } from '#core/session/auth.ts';
import { currentSettings, useSettings } from '#core/settings/settings.ts';
import { ResizablePanel } from '#ui/frame/ResizablePanel.tsx';

const WIDTHS = { min: 240, max: 600, usual: 360 };

interface ResizableSidebarProps {
  /** Also the name under which its width is kept. */
  panel: 'members' | 'activity';
  side: 'left' | 'right';
  className?: string;
  children: ReactNode;
}

/** A side column whose width each user of the device keeps for themselves. */
export function ResizableSidebar({ panel, side, className, children }: ResizableSidebarProps) {
  const userId = useAuth(state => state.user?.id ?? '');
  const width = useSettings(state => state.sidebarWidths[userId]?.[panel] ?? WIDTHS.usual);
  const keep = (next: number) => {
    const { sidebarWidths } = currentSettings();
    const own = { ...sidebarWidths[userId], [panel]: next };
    useSettings.getState().update({ sidebarWidths: { ...sidebarWidths, [userId]: own } });
  };
  return (
    <ResizablePanel name={panel} side={side} {...WIDTHS} width={width} onWidth={keep} className={className}>
      {children}
    </ResizablePanel>
  );
}
