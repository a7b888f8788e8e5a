/*
 * Shows the facts and members of one server and lets an admin delete it or give it another owner.
 * Both actions ask for confirmation first, and both tell the parent afterwards that its list may
 * be out of date. They differ in what happens to the panel: a successful deletion closes it, while
 * a transfer reloads it so that the owner marks and buttons match the new state.
 */
import type { AdminServerDetail } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { adminApi } from '../../adminApi.ts';
import { useConfirm } from '../../parts/AskDialog.tsx';
import { DetailPanel, Facts } from '../../parts/DetailPanel.tsx';
import { Face, ServerFace } from '../../parts/Face.tsx';
import panel from '../../parts/panel.module.css';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatDateTime } from '../../words/formats.ts';

type ServerPanelProps = {
  readonly id: string;
  readonly run: AdminCall;
  onClose(): void;
  /** Called when the server may have changed. */
  onChanged(): void;
};

/**
 * Taken from the contract's detail type, so it follows any change to the member fields there.
 */
type Member = AdminServerDetail['members'][number];

/**
 * Undefined when no member is marked as owner. The heading then says "unknown", and the transfer
 * dialog leaves out the sentence about the previous owner.
 */
const getOwnerName = ({ members }: AdminServerDetail) => members.find(({ owner }) => owner)?.userName;

export function ServerPanel({ id, run, onClose, onChanged }: ServerPanelProps) {
  // Loads by server id, so another id means another record.
  const known = useLoaded(id, { load: () => run(token => adminApi.adminServer(token, id)) });
  const { ask, dialog } = useConfirm();

  // The dialog gets the server's name as `typed`, the text to enter before deleting. The same name
  // is sent with the request next to the id.
  const remove = ({ name }: AdminServerDetail) =>
    ask({
      title: `Delete ${name}?`,
      body: 'The server, its channels and all its messages are deleted for everyone. This cannot be undone.',
      label: 'Delete server',
      typed: name,
      run: async () => {
        // The parent is told even when the call fails, because the server may have changed anyway.
        await run(token => adminApi.adminDeleteServer(token, id, name)).finally(onChanged);
        // Reached only after a successful deletion. A failure rejects above, so the panel stays
        // open and the error goes to the caller of `run`.
        onClose();
      },
    });
  // Offered only for members who are neither the owner nor disabled, so this function does not
  // check that again.
  const transfer = (member: Member, server: AdminServerDetail) => {
    // Read before the call, since the dialog has to name the present owner, who is about to lose
    // the role.
    const owner = getOwnerName(server);
    ask({
      title: `Make @${member.userName} the owner of ${server.name}?`,
      body: `They get full control of the server.${owner ? ` @${owner} becomes a normal member.` : ''}`,
      label: 'Make owner',
      // Refreshes both views whether or not the transfer worked: the parent's list shows the owner
      // as well.
      run: () =>
        run(token => adminApi.adminTransferServer(token, id, member.id)).finally(() => {
          onChanged();
          // Returned because `finally` waits for a returned promise, so the action ends only once
          // the panel's own reload has.
          return known.reload();
        }),
    });
  };
  return (
    <DetailPanel
      of="server"
      from={known}
      head={server => {
        const owner = getOwnerName(server);
        return {
          face: <ServerFace name={server.name} url={server.iconUrl} size={52} />,
          title: server.name,
          sub: `Owner ${owner ? `@${owner}` : 'unknown'}`,
        };
      }}
      onClose={onClose}
    >
      {server => (
        <>
          <Facts
            facts={[
              ['Created', formatDateTime(server.createdAt)],
              ['Members', server.members.length],
              ['Channels', server.channels],
              ['Active invites', server.activeInvites],
              ['Bans', server.bans],
            ]}
          />
          <div className={panel.actions}>
            <Button kind="danger" size="small" onClick={() => remove(server)}>
              Delete server
            </Button>
          </div>
          <h3 className="heading">Members</h3>
          <ul className={panel.members}>
            {server.members.map(member => (
              <li key={member.id}>
                <Face name={member.displayName} url={member.avatarUrl} />
                <span className="grow">
                  <b className="truncate">{member.displayName}</b>
                  <small className="truncate">
                    @{member.userName}
                    {member.owner && ' · owner'}
                    {member.disabled && ' · disabled'}
                  </small>
                </span>
                {!member.owner && !member.disabled && (
                  <Button
                    kind="quiet"
                    size="small"
                    aria-label={`Make owner: ${member.displayName}`}
                    onClick={() => transfer(member, server)}
                  >
                    Make owner
                  </Button>
                )}
              </li>
            ))}
          </ul>
          {dialog}
        </>
      )}
    </DetailPanel>
  );
}
