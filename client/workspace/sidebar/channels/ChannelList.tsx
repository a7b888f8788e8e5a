/*
 * Draws the channels of the current server as foldable groups. The lists of channels and
 * categories go with the search text through `getChannelGroups`, and each group that comes back
 * becomes a section with an optional label and a list of rows. The notices for failure, loading
 * and an empty result are worked out apart from the groups, so channels that are already known
 * stay visible below a failure notice. Folding is kept by `useFoldedGroups`, and a search
 * overrides it without changing it.
 */
import { memo, useMemo } from 'react';
import { isUnavailable } from '#core/loading/loader.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { usePermissions } from '#core/servers/currentServer.ts';
import {
  reloadLists,
  useCurrentList,
  useHasListFailed,
  useIsServerKnown,
} from '#core/servers/serverLists.ts';
import { serverList, useServers } from '#core/servers/servers.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Failure } from '#ui/notices/Failure.tsx';
import { LongList } from '#ui/rows/LongList.tsx';
import { FoldingLabel } from '#ui/rows/SectionLabel.tsx';
import styles from '../sidebar.module.css';
import { getChannelGroups } from './channelGroups.ts';
import { useFoldedGroups } from './foldedGroups.ts';
import { TextChannel } from './TextChannel.tsx';
import { VoiceChannel } from './VoiceChannel.tsx';

/** The current server's channels in their groups, or the ones that match the search. */
export const ChannelList = memo(function ChannelList({ search }: { search: string }) {
  const channels = useCurrentList('channels');
  const categories = useCurrentList('categories');
  const serverId = useServers(state => state.currentId);
  const failed = useHasListFailed(serverId, 'channels');
  const hasNoServers = serverList.store(isUnavailable);
  const isKnown = useIsServerKnown();
  const [folded, toggle] = useFoldedGroups();
  const isLabelled = useSettings(state => state.showSectionLabels);
  const isSearching = search.trim() !== '';
  // Grouping filters and sorts the lists, so it runs again only when one of its inputs changes,
  // not when a group is folded or another channel is selected.
  const groups = useMemo(
    () => getChannelGroups(channels, categories, search),
    [channels, categories, search],
  );
  const selectedId = useNavigation(state => state.selectedChannelId);
  // Don't claim that there are no channels, because there may be some that only others can see.
  const noneText = usePermissions()?.isStaff ? 'No channels yet.' : 'No channels to show.';
  // Without a search, categories stay in `groups` even when they have no channels, so this looks
  // inside the groups instead of counting them. `every` is also true for no groups at all.
  // `isKnown` keeps the note away while the lists are still loading.
  const isEmpty = isKnown && groups.every(group => group.channels.length === 0);

  return (
    <>
      {(failed || hasNoServers) && (
        <Failure text="Couldn’t load channels." onRetry={() => tryAgain(serverId)} />
      )}
      {!isKnown && !failed && !hasNoServers && <LoadingRows />}
      {isEmpty && !failed && (
        <p className={styles.note}>{isSearching ? 'No matching channels.' : noneText}</p>
      )}
      {groups.map(group => {
        // A group without a label is always open, because there is nothing to unfold it with.
        const isOpen = isSearching || !isLabelled || !folded[group.key];
        // During a search each group is open, so that no match stays hidden. A press on a label
        // still changes what is stored then, but it shows only once the search is cleared.
        return (
          <section key={group.key} className={styles.group} aria-label={group.label}>
            {isLabelled && (
              <FoldingLabel
                open={isOpen}
                count={group.channels.length}
                data-tip={`${isOpen ? 'Hide' : 'Show'} ${group.label}`}
                onClick={() => toggle(group.key)}
              >
                <span className="truncate">{group.label}</span>
              </FoldingLabel>
            )}
            {isOpen && group.channels.length > 0 && (
              <LongList
                className={styles.channels}
                items={group.channels}
                getText={({ name }) => name}
                currentId={selectedId}
                row={channel => {
                  // The capital matters: JSX would take a lower-case name for an HTML tag. Any
                  // type other than 'Text' gets the voice row.
                  const Row = channel.type === 'Text' ? TextChannel : VoiceChannel;
                  return (
                    <li key={channel.id}>
                      <Row channel={channel} />
                    </li>
                  );
                }}
              />
            )}
          </section>
        );
      })}
    </>
  );
});

/**
 * Without a current server there is no channel list to ask for, so the list of servers is loaded
 * again instead.
 */
const tryAgain = (serverId: string | null) =>
  serverId === null ? serverList.reload() : reloadLists(serverId, 'channels');

function LoadingRows() {
  return (
    <div className={styles.loading} aria-hidden="true">
      {['a', 'b', 'c', 'd'].map(row => (
        <i key={row} className="skeleton-bar" />
      ))}
    </div>
  );
}
