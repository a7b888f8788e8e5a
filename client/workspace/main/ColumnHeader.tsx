import { Bookmark, Hash, Menu, MessagesSquare, Pin, Search, Table2, Users, Volume2 } from 'lucide-react';
import { type ChannelTableMeta, useTableMeta } from '#chat/channelTable/tableMeta.ts';
import type { Channel } from '#contract/places/servers.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { closeDialog, openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { MEMBERS_OVER_CHAT, useMediaQuery, useWidthBelow } from '#core/page/widths.ts';
import { useIsServerKnown } from '#core/servers/serverLists.ts';
import { useSettings } from '#core/settings/settings.ts';
import { formatCount } from '#core/text/format.ts';
import { ColumnButton } from '#parts/ColumnButton.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { VoiceHeaderButtons, VoiceTopic } from './VoiceHeader.tsx';

const getTableText = ({ kind, count }: ChannelTableMeta) =>
  `${kind === 'Watchlist' ? kind : 'Table'} channel · ${formatCount(count, 'entry', 'entries')}`;

/**
 * Width in pixels below which some buttons are hidden. With all of them, only a few letters of the
 * channel's name would fit.
 */
const TIGHT_PX = 340;

/** The same for a voice channel, as a multiple of the text size, because one of its buttons has a label. */
const TIGHT_VOICE_FACTOR = 38;

/** Shows the name of the selected channel, and buttons for the columns beside it. */
export function ColumnHeader({ channel }: { channel: Channel | undefined }) {
  const isNarrow = useMediaQuery();
  const textSize = useSettings(state => state.fontSize);
  const isVoice = channel?.type === 'Voice';
  const [header, isTight] = useWidthBelow(isVoice ? TIGHT_VOICE_FACTOR * textSize : TIGHT_PX);
  const isKnown = useIsServerKnown();
  const isDrawerOpen = useNavigation(state => state.drawer === 'members');
  const isColumnShown = useSettings(state => state.showMembers);
  const isAside = useMediaQuery(MEMBERS_OVER_CHAT);
  const showsMembers = isAside ? isDrawerOpen : isColumnShown;
  const isCovered = useOpenDialogs(({ chatTools, thread }) => (chatTools ?? thread) !== undefined);
  const { openDrawer, closeDrawers } = useNavigation.getState();
  const toggleMembers = () => {
    if (!isAside) useSettings.getState().update({ showMembers: !isColumnShown });
    else if (isDrawerOpen) closeDrawers();
    else openDrawer('members');
  };
  const table = useTableMeta(tables => tables[channel?.id ?? '']);
  const Glyph = isVoice ? Volume2 : table ? Table2 : Hash;
  const topic = [table && getTableText(table), channel?.topic].filter(Boolean).join(' · ');
  return (
    <header ref={header} className="column-header">
      {isNarrow && (
        <ColumnButton label="Open channels" icon={<Menu />} onClick={() => openDrawer('channels')} />
      )}
      {channel && <Glyph className="glyph icon-large" />}
      <h1 className="heading truncate">{channel?.name ?? (isKnown && 'Select a channel')}</h1>
      {isVoice ? (
        <span className="topic truncate grow">
          <VoiceTopic channel={channel} />
        </span>
      ) : topic ? (
        <span className="topic truncate grow">{topic}</span>
      ) : (
        <span className="grow" />
      )}
      {isVoice && <VoiceHeaderButtons channel={channel} isTight={isTight} />}
      {channel?.type === 'Text' && <ChatToolButtons isNarrow={isNarrow || isTight} />}
      {channel && (
        <IconButton
          label={showsMembers ? 'Hide members' : 'Show members'}
          className={showsMembers && !isCovered ? 'on' : undefined}
          onClick={toggleMembers}
        >
          <Users />
        </IconButton>
      )}
    </header>
  );
}

const TOOLS = [
  ['threads', 'Threads', MessagesSquare],
  ['pins', 'Pinned messages', Pin],
  ['search', 'Search messages', Search],
  ['saved', 'Saved messages and reminders', Bookmark],
] as const;

/**
 * Buttons that open earlier messages in a panel. If there is only space for one button, the
 * panel's tabs lead to the others.
 */
function ChatToolButtons({ isNarrow }: { isNarrow: boolean }) {
  const openTab = useOpenDialogs(({ chatTools }) => chatTools?.tab);
  return TOOLS.filter(([tab]) => !isNarrow || tab === 'search').map(([tab, label, Glyph]) => (
    <IconButton
      key={tab}
      label={label}
      aria-controls={openTab ? 'chat-tools' : undefined}
      aria-haspopup="dialog"
      aria-pressed={openTab === tab}
      onClick={() => {
        // Close the thread panel, which uses the same space and doesn't close by itself while the user is typing in it.
        closeDialog('thread');
        if (openTab === tab) closeDialog('chatTools');
        else openDialog('chatTools', { tab });
      }}
    >
      <Glyph />
    </IconButton>
  ));
}
