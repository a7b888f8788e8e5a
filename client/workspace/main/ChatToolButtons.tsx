/*
 * Renders toggle buttons for the tabs of the chat tools panel. The pressed state comes from the
 * open dialogs, not from local state, so it stays right when the panel is opened or closed
 * elsewhere.
 */
import { Bookmark, MessagesSquare, Pin, Search } from 'lucide-react';
import { closeDialog, isBuilt, openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { useMediaQuery } from '#core/widths.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';

/**
 * The first item is the tab's id, which is compared with the open tab and passed to openDialog.
 */
const TOOLS = [
  ['threads', 'Threads', MessagesSquare],
  ['pins', 'Pinned messages', Pin],
  ['search', 'Search messages', Search],
  ['saved', 'Saved messages and reminders', Bookmark],
] as const;

/** Lead to what was said before. Phones have room for one; from there the panel leads on. */
export function ChatToolButtons() {
  const isPhone = useMediaQuery();
  const openTab = useOpenDialogs(({ chatTools }) => chatTools?.tab);
  // Must stay below the hooks, which have to run on every render.
  if (!isBuilt('chatTools')) return null;
  return TOOLS.filter(([tab]) => !isPhone || tab === 'search').map(([tab, label, Glyph]) => (
    <IconButton
      key={tab}
      label={label}
      aria-controls="chat-tools"
      aria-pressed={openTab === tab}
      onClick={() => (openTab === tab ? closeDialog('chatTools') : openDialog('chatTools', { tab }))}
    >
      <Glyph />
    </IconButton>
  ));
}
