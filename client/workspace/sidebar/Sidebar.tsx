/*
 * Builds the column for the current server: its header, then a scrolling list with the channel
 * search, the next event and the channels, and OwnPanel below, outside the scrolling part.
 * Channels is keyed by server and starts afresh on each switch, so the search text lives in a
 * store outside the component. An observer on the list's height keeps the current channel in view.
 */
import { X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { create } from 'zustand';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { useServers } from '#core/servers/servers.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { ContainedColumn } from '#ui/notices/ContainedColumn.tsx';
import { ChannelList } from './channels/ChannelList.tsx';
import { NextEvent } from './NextEvent.tsx';
import { OwnPanel } from './OwnPanel.tsx';
import { ServerHeader } from './ServerHeader.tsx';
import styles from './sidebar.module.css';

export default function Sidebar() {
  const serverId = useServers(state => state.currentId);
  // A null id means no server only once loading is done. Without that check the column could
  // disappear while the servers are still on their way.
  const isEmpty = useServers(state => state.loaded && state.currentId === null);
  const isPhone = useMediaQuery();
  if (isEmpty) return null;
  return (
    <aside className="sheet sidecolumn" aria-label="Channels">
      {isPhone && (
        <IconButton
          label="Close menu"
          className={styles.close}
          onClick={useNavigation.getState().closeDrawers}
        >
          <X />
        </IconButton>
      )}
      <div className="sidelist">
        <ContainedColumn record={serverId}>
          <ServerHeader />
          <Channels key={serverId} serverId={serverId} />
        </ContainedColumn>
      </div>
      <OwnPanel />
    </aside>
  );
}

/** The search text and its server. A visit to Home keeps the search, another server clears it. */
const useChannelSearch = create<{ readonly serverId: string | null; readonly text: string }>()(() => ({
  serverId: null,
  text: '',
}));

/**
 * Keeps the current channel and the people in it visible when the list becomes shorter, for example because a
 * call's controls appear below.
 */
function useCurrentVisible() {
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const element = list.current;
    if (!element) return;
    // The observer reports once right after it starts. With 0 here, that first report can't look
    // like shrinking and only records the height.
    let last = 0;
    const sizes = new ResizeObserver(() => {
      const { clientHeight } = element;
      const current = element.querySelector('[aria-current]');
      if (current && clientHeight < last) {
        const top = current.getBoundingClientRect().top - element.getBoundingClientRect().top;
        // Follows the channel only if it was in view at the old height. When the list shrinks from
        // 600 to 400 pixels, a channel at 500 is scrolled back in. One at -50 or 700 was out of
        // view already, so the user's scroll position is left alone.
        if (top >= 0 && top < last)
          (current.closest('.lit-card') ?? current).scrollIntoView({ block: 'nearest' });
      }
      last = clientHeight;
    });
    sizes.observe(element);
    return () => sizes.disconnect();
  }, []);
  return list;
}

function Channels({ serverId }: { serverId: string | null }) {
  const list = useCurrentVisible();
  // Text stored for another server reads as empty at once, so the old search never filters the new
  // channels. The effect updates the store only after that render.
  const search = useChannelSearch(state => (state.serverId === serverId ? state.text : ''));
  useEffect(() => {
    if (useChannelSearch.getState().serverId !== serverId) useChannelSearch.setState({ serverId, text: '' });
  }, [serverId]);
  return (
    <div ref={list} className={`scroll ${styles.list}`}>
      <SearchField
        label="Find a channel"
        placeholder="Search channels"
        value={search}
        onChange={text => useChannelSearch.setState({ serverId, text })}
      />
      <NextEvent />
      <ChannelList search={search} />
    </div>
  );
}
