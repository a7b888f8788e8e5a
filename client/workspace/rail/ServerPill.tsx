/*
 * Draws one server in the rail, with its icon, its unread count and a mark while the user is
 * connected to voice there. The name appears as a plain data-tip, unless someone is in voice: then
 * resting the mouse opens VoiceTip instead. Both tooltips are kept apart by hasVoice, and the
 * click, the menu and the leaving pointer all close the larger one through the same useMouseRest
 * handle.
 */
import { Volume2 } from 'lucide-react';
import { memo, useRef } from 'react';
import type { Server } from '#contract/places/servers.ts';
import { addWaitingCount } from '#core/messages/waitingCounts.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { Count } from '#ui/marks/Count.tsx';
import { useScrollIntoView } from '#ui/useScrollIntoView.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { useMouseRest } from '../useMouseRest.ts';
import styles from './rail.module.css';
import { VoiceTip } from './VoiceTip.tsx';

type ServerPillProps = {
  server: Server;
  unread: number;
};

/** Returns true if someone is in one of the server's voice channels. Then a larger tooltip shows who. */
function useHasVoice(serverId: string): boolean {
  // Undefined if the server has no lists yet, which the next line turns into false.
  const channels = useServerLists(({ byServer }) => byServer[serverId]?.channels);
  // Reduces presence to a yes or no. A second person joining leaves the result true, and only the
  // last one leaving changes it. A missing or empty user list counts as nobody.
  return useVoicePresence(({ users }) => Boolean(channels?.some(({ id }) => users[id]?.length)));
}

export const ServerPill = memo(function ServerPill({ server, unread }: ServerPillProps) {
  const isShown = useNavigation(state => !state.homeView);
  // HomePill sets homeView without clearing currentId, so the id alone would still mark this
  // server as current while Home is shown.
  const isCurrent = useServers(state => state.currentId === server.id) && isShown;
  const isConnected = useVoice(state => state.serverId === server.id);
  const pill = useRef<HTMLButtonElement>(null);
  const tip = useMouseRest();
  const hasVoice = useHasVoice(server.id);
  useScrollIntoView(pill, isCurrent);
  const menuHandlers = useMenuAt(at => {
    // Otherwise the tooltip could stay open next to the menu.
    tip.hide();
    openDialog('serverMenu', { ...at, serverId: server.id });
  });
  return (
    <>
      <button
        ref={pill}
        type="button"
        className={`${styles.pill} ${styles.server}`}
        data-tip={hasVoice ? undefined : server.name}
        aria-label={addWaitingCount(server.name, unread, 0)}
        aria-description={isConnected ? "You're in voice here" : undefined}
        aria-current={isCurrent ? 'page' : undefined}
        onPointerEnter={tip.onPointerEnter}
        onPointerLeave={tip.hide}
        onClick={() => {
          // Hide the tooltip, because it would cover the channels that open now.
          tip.hide();
          useNavigation.getState().showServer(server.id);
          // isCurrent comes from the render before the click, so showServer above doesn't affect
          // it. The first click on a server only switches to it, and a click on the server already
          // shown sends the event.
          if (isCurrent) emitWindowEvent('quorvel:write-on');
        }}
        {...menuHandlers}
      >
        <ServerIcon server={server} />
        <Count n={unread} />
        {isConnected && <Volume2 className={styles.connected} />}
      </button>
      {tip.isOpen && pill.current && <VoiceTip beside={pill.current} server={server} />}
    </>
  );
});
