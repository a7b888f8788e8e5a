/*
 * Lays out the Home sidebar: the search, the section dock, the list of direct messages, a banner
 * for a call on another device, and the user panel that the caller passes in. The search text
 * lives in the sidebar component, because the field writes it and the list filters by it. The
 * conversations themselves come from a shared store, which the heading and the list read
 * separately. Phones get a different arrangement, with a button for the servers and the dock below
 * the list.
 */
import { Activity, Menu, UserPlus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { DirectConversation } from '#contract/chat/direct.ts';
import { isUnavailable } from '#core/loading/loader.ts';
import { conversations, useConversations } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { openConversation } from '#core/navigation/goTo.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { NO_ACTIVITY_PANEL, useMediaQuery } from '#core/page/widths.ts';
import { createPersonFilter } from '#core/people/person.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useClock } from '#core/time/useClock.ts';
import { ColumnButton } from '#parts/ColumnButton.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { ContainedColumn } from '#ui/notices/ContainedColumn.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { type ListPosition, LongList } from '#ui/rows/LongList.tsx';
import { CallElsewhere } from '#voice/Elsewhere.tsx';
import { useCall } from '#voice/stores/call.ts';
import { addFriend } from '../friends/friendsPage.ts';
import { HomeLoadError } from '../HomeLoadError.tsx';
import { ConversationRow } from './ConversationRow.tsx';
import { SectionDock } from './SectionDock.tsx';
import styles from './sidebar.module.css';

/**
 * Filters without sorting, so the matches keep the order of the full list.
 */
function findConversations(conversations: readonly DirectConversation[], search: string) {
  const matches = createPersonFilter(search);
  return conversations.filter(({ user }) => matches(user));
}

/**
 * `place` is handed through to the long list untouched. Its owner is outside the sidebar.
 */
type HomeSidebarProps = {
  userPanel: ReactNode;
  place: ListPosition;
};

export function HomeSidebar({ userPanel, place }: HomeSidebarProps) {
  // Without an argument the hook asks about phone width. It moves the dock: inside the top block
  // on wide windows, under the whole list on phones, and never both.
  const isPhone = useMediaQuery();
  const [search, setSearch] = useState('');
  // If the call's conversation is open, it already shows a banner for the call.
  const callId = useCall(({ elsewhere }) => elsewhere?.conversationId);
  // With no conversation open, `activeId` is null, and the first check keeps that from ever
  // counting as a match. The banner below is then left to `CallElsewhere`.
  const isOpenHere = useSocial(({ activeId }) => activeId !== null && activeId === callId);
  return (
    <aside className="sheet sidecolumn" aria-label="Home">
      <div className="sidelist">
        <header className={styles.head}>
          {isPhone && <ServersButton />}
          <div className="grow">
            <small>Your little corner</small>
            <h2 className="heading">Home</h2>
          </div>
        </header>
        <div className={styles.top}>
          <SearchField label="Find a conversation" value={search} onChange={setSearch} />
          {!isPhone && <SectionDock />}
          <ListLabel />
        </div>
        <ContainedColumn record={search}>
          <Conversations search={search} place={place} />
        </ContainedColumn>
        {/* Below the list, because above it the banner would move the rows under the mouse. */}
        {!isOpenHere && <CallElsewhere onOpen={openConversation} />}
      </div>
      {isPhone && <SectionDock />}
      {userPanel}
    </aside>
  );
}

/** On phones, opens the drawer with the servers. */
function ServersButton() {
  // Reads the store at the time of the click, so the button needs no subscription to navigation.
  const openServers = () => useNavigation.getState().openDrawer('channels');
  return <ColumnButton label="Servers" icon={<Menu />} onClick={openServers} />;
}

function ListLabel() {
  // Counts all conversations, not just those that match the search. A dash shows until the list is
  // loaded, so that 0 means there really are none.
  const count = conversations.store(({ data }) => data?.length ?? '–');
  // Windows this narrow have no activity panel, so the button that toggles it is left out.
  const isNarrow = useMediaQuery(NO_ACTIVITY_PANEL);
  const showsActivity = useSettings(state => state.showActivity);
  return (
    <div className={`section-label ${styles.label}`}>
      <h3 className="grow truncate">Direct messages / {count}</h3>
      {!isNarrow && (
        <IconButton
          label={showsActivity ? 'Hide activity' : 'Show activity'}
          className={showsActivity ? 'on' : undefined}
          onClick={() => useSettings.getState().update({ showActivity: !showsActivity })}
        >
          <Activity className="icon-small" />
        </IconButton>
      )}
      <IconButton label="Find or add a friend" onClick={addFriend}>
        <UserPlus className="icon-small" />
      </IconButton>
    </div>
  );
}

/**
 * Tells apart four cases: still loading, failed, loaded but empty, and loaded with rows. The first
 * three share the branch for an empty list, and the last one may still have no matches for the
 * search.
 */
function Conversations({ search, place }: { search: string; place: ListPosition }) {
  const all = useConversations();
  // An empty `all` can also mean that nothing has loaded yet. This tells the two apart, so that
  // "No conversations yet" doesn't flash up during loading.
  const isKnown = conversations.store(({ data }) => data !== undefined);
  const hasFailed = conversations.store(isUnavailable);
  const isPhone = useMediaQuery();
  const openId = useSocial(state => state.activeId);
  // Updates the relative times in the rows.
  useClock(30_000);
  const found = findConversations(all, search);
  // Tests the full list, not the filtered one. With 12 conversations and a search that fits none,
  // `found` is empty but `all` isn't, so the code goes on to "No matching conversations."
  if (all.length === 0) {
    return (
      <div className={`scroll ${styles.list}`}>
        {isKnown && <p className={styles.note}>No conversations yet.</p>}
        {!isKnown && !hasFailed && <Skeleton rows={4} />}
        {/* Wide windows show this error beside the list. */}
        {hasFailed && isPhone && <HomeLoadError />}
      </div>
    );
  }
  // `LongList` gets the display name as the text of each item. The search goes through the person
  // filter instead, so the two needn't agree on what they match.
  return (
    <div className={`scroll ${styles.list}`}>
      {found.length === 0 && <p className={styles.note}>No matching conversations.</p>}
      <LongList
        aria-label="Direct messages"
        place={place}
        items={found}
        getText={({ user }) => user.displayName}
        row={conversation => (
          <ConversationRow
            key={conversation.id}
            conversation={conversation}
            isOpen={conversation.id === openId}
          />
        )}
      />
    </div>
  );
}
