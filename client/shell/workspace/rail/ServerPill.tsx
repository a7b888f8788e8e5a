/*
 * A button for one server. It is marked as current only while the server view is showing, and a
 * click both leaves the home view and selects the server.
 */
import { memo } from 'react';
import type { Server } from '../../../../contract/places/servers.ts';
import { useServers } from '../../../core/live/servers.ts';
import { mediaUrl } from '../../../core/origins.ts';
import { Place } from '../../../ui/people/Place.tsx';
import { useNavigation } from '../state/navigation.ts';

export const ServerPill = memo(function ServerPill({ server }: { server: Server }) {
  const homeView = useNavigation(state => state.homeView);
  // The selector gives a boolean, so a change of server renders only the pills whose answer flips,
  // not the whole rail.
  const isCurrent = useServers(state => state.currentId === server.id) && !homeView;
  const select = () => {
    useNavigation.getState().showServer();
    useServers.getState().select(server.id);
  };
  return (
    <button
      type="button"
      className="pill srv"
      aria-label={server.name}
      aria-current={isCurrent ? 'page' : undefined}
      onClick={select}
    >
      <Place name={server.name} src={server.iconUrl && mediaUrl(server.iconUrl)} color={server.iconColor} />
    </button>
  );
});
