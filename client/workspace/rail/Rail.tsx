/*
 * Lays out the column of places: Home, Discover, a pill per server and the create and join
 * buttons, with news, suggestions and the owner's admin button at the foot. Unread state, the
 * channel-to-server lookup and the muted channels are read here and reduced to one number per
 * server. ServerPill gets that number as a prop, so it doesn't need the unread store itself.
 */
import { Bell, Plus, ShieldCheck, Ticket } from 'lucide-react';
import { useMemo } from 'react';
import { useChat } from '#core/messages/chat.ts';
import { countUnreadByServer } from '#core/messages/unread/unreadSums.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { getChannelServers, useServerLists } from '#core/servers/serverLists.ts';
import { serverList, useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Discover } from './Discover.tsx';
import { HomePill } from './HomePill.tsx';
import { Pill } from './Pill.tsx';
import styles from './rail.module.css';
import { ServerPill } from './ServerPill.tsx';
import { SuggestionsPill } from './SuggestionsPill.tsx';

export function Rail() {
  const servers = useServers(state => state.servers);
  // Leaves the space for the servers empty until they load. Otherwise a click meant for the first server could hit the
  // button that was there before.
  const areServersLoading = serverList.store(({ data, error }) => !data && !error);
  const unread = useChat(state => state.unread);
  const channelServer = useServerLists(getChannelServers);
  // Without a user this compares undefined with 'Owner' and gives false, so the admin button stays
  // hidden until an account is there.
  const isOwner = useAuth(({ user }) => user?.role === 'Owner');
  const muted = useSettings(state => state.mutedChannels);
  // Counts for all servers in one pass, and again only when one of the three inputs is replaced. A
  // server without an entry gets 0 below. ServerPill is memoised and takes a plain number, so a
  // message in one server doesn't redraw the pills whose server object and sum stayed the same.
  const sums = useMemo(
    () => countUnreadByServer(unread, channelServer, muted),
    [unread, channelServer, muted],
  );
  return (
    <nav className={styles.rail} aria-label="Places">
      <div className={styles.places}>
        <HomePill />
        <hr />

        <Discover />
        {servers.map(server => (
          <ServerPill key={server.id} server={server} unread={sums[server.id] ?? 0} />
        ))}
        {!areServersLoading && (
          <>
            <Pill label="Create a server" onClick={() => openDialog('prompt', { kind: 'create-server' })}>
              <Plus className="icon-large" />
            </Pill>
            <Pill
              label="Join a server with an invite"
              onClick={() => openDialog('prompt', { kind: 'join-server' })}
            >
              <Ticket className="icon-large" />
            </Pill>
          </>
        )}
      </div>
      <div className={styles.foot}>
        <Pill
          label="What's New"
          onClick={() => {
            // Close the drawers first, so that none stays open behind the dialog.
            useNavigation.getState().closeDrawers();
            openDialog('whatsNew');
          }}
        >
          <Bell className="icon-large" />
        </Pill>
        <SuggestionsPill />
        {isOwner && (
          <Pill
            label="Admin console"
            onClick={() => {
              useNavigation.getState().closeDrawers();
              openDialog('admin');
            }}
          >
            <ShieldCheck className="icon-large" />
          </Pill>
        )}
      </div>
    </nav>
  );
}
