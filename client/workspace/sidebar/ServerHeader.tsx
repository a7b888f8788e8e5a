import type { CSSProperties } from 'react';
import { useMemo } from 'react';
import { mediaUrl } from '#core/origins.ts';
import { useIsPresenceKnown, usePresence } from '#core/people/presence.ts';
import { useCurrentServer } from '#core/servers/currentServer.ts';
import { useCurrentList, useIsServerKnown } from '#core/servers/serverLists.ts';
import { headCount } from '#parts/headCount.ts';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import styles from './serverHeader.module.css';

/** The server's banner, which melts into the column, with its name and how many people are here. */
export function ServerHeader() {
  const server = useCurrentServer();
  const isServerKnown = useIsServerKnown('members');
  const isKnown = useIsPresenceKnown() && isServerKnown;
  const members = useCurrentList('members');
  const online = usePresence(state => state.online);
  const count = useMemo(() => headCount(members, new Set(online)), [members, online]);
  if (!server) return <div className={styles.unknown} />;
  const { name, bannerUrl, iconColor } = server;
  return (
    <header className={styles.header}>
      <div className={styles.banner} style={{ '--c': iconColor ?? 'var(--accent)' } as CSSProperties}>
        {bannerUrl && <img src={mediaUrl(bannerUrl)} alt="" />}
      </div>
      <div className={styles.server}>
        <ServerIcon server={server} size={46} />
        <span className="grow">
          <b className="h cut" title={name}>
            {name}
          </b>
          <small>{isKnown ? count : '\u00a0'}</small>
        </span>
      </div>
    </header>
  );
}
