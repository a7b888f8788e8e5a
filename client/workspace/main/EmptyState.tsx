/*
 * Chooses one of three messages for a main column without a channel: no server, channels to pick
 * from, or no channels. The checks run in that order, and each returns early, so the later ones
 * can rely on a server being there. The buttons only open the prompt dialog with a kind, and
 * creating or joining happens there.
 */
import { openDialog } from '#core/navigation/screens.ts';
import { useCurrentServer, usePermissions } from '#core/servers/currentServer.ts';
import { useCurrentList } from '#core/servers/serverLists.ts';
import { Button } from '#ui/controls/Button.tsx';
import { EmptyStateArt } from './EmptyStateArt.tsx';
import styles from './emptyState.module.css';

/** Shown in the main column while no channel is selected. */
export default function EmptyState() {
  const server = useCurrentServer();
  const hasChannels = useCurrentList('channels').length > 0;
  // Undefined without permissions, which counts as not being staff.
  const isStaff = usePermissions()?.isStaff;
  if (!server) {
    return (
      <div className={styles.empty}>
        <EmptyStateArt kind="servers" />
        <h2 className="heading">Welcome to Quorvel</h2>
        <p>
          You're not in any server yet. Create your own and invite friends, or join one with an invite code.
        </p>
        <div className={styles.steps}>
          <Button kind="primary" onClick={() => openDialog('prompt', { kind: 'create-server' })}>
            Create a server
          </Button>
          <Button onClick={() => openDialog('prompt', { kind: 'join-server' })}>Join with a code</Button>
        </div>
      </div>
    );
  }
  // Must come after the server check, so that someone without a server gets the welcome text.
  if (hasChannels) {
    return (
      <div className={styles.empty}>
        <EmptyStateArt kind="pick" />
        <h2 className="heading">Pick a channel</h2>
        <p>Choose a channel on the left to start chatting or hop into voice.</p>
      </div>
    );
  }
  // Here the server has an empty channel list. Staff get a button to create the first channel, and
  // others are told that they have no access.
  return (
    <div className={styles.empty}>
      <EmptyStateArt kind="channels" />
      <h2 className="heading">{isStaff ? 'No channels yet' : 'No channels to show'}</h2>
      {isStaff ? (
        <>
          <p>Add the first text or voice channel to {server.name} so everyone can start talking.</p>
          <Button kind="primary" onClick={() => openDialog('prompt', { kind: 'create-channel' })}>
            Create a channel
          </Button>
        </>
      ) : (
        <p>You don't have access to any channels in {server.name} yet.</p>
      )}
    </div>
  );
}
