/*
 * Draws the top of the sidebar from the current server, its members, their presence and the user's
 * permissions. The banner and the icon open in the photo viewer, and the name opens the server's
 * settings. Staff get one more button, which leads to the page for organising channels. The line
 * for the head count is there from the start but stays blank until the count can be right.
 */
import { Plus, Settings } from 'lucide-react';
import { useMemo } from 'react';
import { openDialog } from '#core/navigation/screens.ts';
import { useIsPresenceKnown, usePresence } from '#core/people/presence.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { useCurrentServer, usePermissions } from '#core/servers/currentServer.ts';
import { useCurrentList, useIsServerKnown } from '#core/servers/serverLists.ts';
import { getHeadCountText } from '#parts/headCount.ts';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import { GlassButton } from '#ui/glass/Glass.tsx';
import styles from './serverHeader.module.css';

/** The server's banner, which fades into the column, with its name and how many people are online. */
export function ServerHeader() {
  const server = useCurrentServer();
  const isServerKnown = useIsServerKnown('members');
  // Both are needed: members without presence would all seem offline, and presence without members
  // gives nobody to count. The hook stands left of &&, so it runs on every render.
  const isKnown = useIsPresenceKnown() && isServerKnown;
  const members = useCurrentList('members');
  // Undefined without permissions, which hides the staff button just as false does.
  const isStaff = usePermissions()?.isStaff;
  const online = usePresence(state => state.online);
  // Counts again only when the members or the online people change, not on renders with another
  // cause, such as a new banner.
  const count = useMemo(() => getHeadCountText(members, online), [members, online]);
  // Must stay below the hooks, because React needs the same hooks in the same order on every
  // render.
  if (!server) return <div className={styles.unknown} />;
  const { id: serverId, name, bannerUrl, iconUrl, iconColor } = server;
  // Used in one of two places. With an iconUrl it gets its own button, which opens the picture.
  // Without one there is no picture to view, so it becomes part of the name button.
  const icon = <ServerIcon server={server} size={46} />;
  const openSettings = () => openDialog('serverSettings', { serverId, page: 'overview' });
  return (
    <header className={styles.header}>
      <div className={styles.banner} style={{ '--c': iconColor ?? 'var(--accent)' }}>
        {bannerUrl && (
          <button
            type="button"
            aria-label="View banner"
            onClick={() =>
              openDialog('photoViewer', { url: getMediaUrl(bannerUrl), name: `${name} — banner` })
            }
          >
            <img src={getMediaUrl(bannerUrl)} alt="" />
          </button>
        )}
      </div>
      <div className={styles.tools}>
        {isStaff && (
          <GlassButton
            aria-label="Add & manage channels and categories"
            data-tip="Add & manage channels and categories"
            onClick={() => openDialog('serverSettings', { serverId, page: 'organize' })}
          >
            <Plus className="icon-small" />
          </GlassButton>
        )}
        <GlassButton aria-label="Server settings" data-tip="Server settings" onClick={openSettings}>
          <Settings className="icon-small" />
        </GlassButton>
      </div>
      <div className={styles.server}>
        {iconUrl && (
          <button
            type="button"
            aria-label="View server icon"
            data-tip="View server icon"
            onClick={() => openDialog('photoViewer', { url: getMediaUrl(iconUrl), name: `${name} — icon` })}
          >
            {icon}
          </button>
        )}
        <button
          type="button"
          className={styles.name}
          aria-label={`Settings for ${name}`}
          data-tip="Server settings"
          onClick={openSettings}
        >
          {!iconUrl && icon}
          <span className="grow">
            <b className="heading truncate" title={name}>
              {name}
            </b>
            <small>{isKnown ? count : '\u00a0'}</small>
          </span>
        </button>
      </div>
    </header>
  );
}
