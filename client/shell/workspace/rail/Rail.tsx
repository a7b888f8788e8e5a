/*
 * Draws one button per server, in the order of the store's list, and renders again when that list
 * is replaced.
 */
import { useServers } from '../../../core/live/servers.ts';
import { ServerPill } from './ServerPill.tsx';

/** The narrow column that leads everywhere. */
export function Rail() {
  const servers = useServers(state => state.servers);
  return (
    <nav className="rail" aria-label="Places">
      {servers.map(server => (
        <ServerPill key={server.id} server={server} />
      ))}
    </nav>
  );
}
