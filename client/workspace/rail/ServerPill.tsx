import { memo, useRef } from 'react';
import type { Server } from '#contract/places/servers.ts';
import { withWaiting } from '#core/messages/waiting.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { useServers } from '#core/servers/servers.ts';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { Count } from '#ui/marks/Count.tsx';
import styles from './rail.module.css';
import { useVoiceTip, VoiceTip } from './VoiceTip.tsx';

interface ServerPillProps {
  server: Server;
  unread: number;
}

export const ServerPill = memo(function ServerPill({ server, unread }: ServerPillProps) {
  const isShown = useNavigation(state => !state.homeView);
  const isCurrent = useServers(state => state.currentId === server.id) && isShown;
  const pill = useRef<HTMLButtonElement>(null);
  const tip = useVoiceTip();
  const menuHandlers = useMenuAt(at => {
    tip.hide();
    openDialog('serverMenu', { ...at, serverId: server.id });
  });
  return (
    <>
      <button
        ref={pill}
        type="button"
        className={`${styles.pill} ${styles.server}`}
        aria-label={withWaiting(server.name, unread, 0)}
        aria-current={isCurrent ? 'page' : undefined}
        onPointerEnter={tip.onPointerEnter}
        onPointerLeave={tip.hide}
        onClick={() => useNavigation.getState().showServer(server.id)}
        {...menuHandlers}
      >
        <ServerIcon server={server} />
        <Count n={unread} />
      </button>
      {tip.isOpen && pill.current && <VoiceTip beside={pill.current} server={server} />}
    </>
  );
});
