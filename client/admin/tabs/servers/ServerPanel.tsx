import { useCallback } from 'react';
import type { AdminServerDetail } from '#contract/installation/adminRecords.ts';
import { Button } from '#ui/controls/Button.tsx';
import { adminApi } from '../../adminApi.ts';
import { useAsk } from '../../parts/AskDialog.tsx';
import { DetailPanel, Facts } from '../../parts/DetailPanel.tsx';
import { Face, ServerFace } from '../../parts/Face.tsx';
import panel from '../../parts/panel.module.css';
import { TabError, Waiting } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatDateTime } from '../../words/formats.ts';
import { useLoaded } from '../useLoaded.ts';

type ServerPanelProps = {
  readonly id: string;
  readonly run: AdminCall;
  onClose(): void;
  /** The server is not what it was. */
  onChanged(): void;
};

type Member = AdminServerDetail['members'][number];

/** A server's facts and members, and what can be done with it. */
export function ServerPanel({ id, run, onClose, onChanged }: ServerPanelProps) {
  const load = useCallback(() => run(token => adminApi.adminServer(token, id)), [run, id]);
  const { data: server, error, reload } = useLoaded(load);
  const { ask, dialog } = useAsk();
  const closing = { closeLabel: 'Close server details', onClose };
  if (!server) {
    return (
      <DetailPanel label="Server details" {...closing}>
        {error ? <TabError>{error}</TabError> : <Waiting />}
      </DetailPanel>
    );
  }
  const { name, members } = server;
  const owner = members.find(member => member.owner);

  const remove = () =>
    ask({
      title: `Delete ${name}?`,
      body: 'The server, its channels and all its messages are deleted for everyone. This cannot be undone.',
      label: 'Delete server',
      typed: name,
      run: async () => {
        await run(token => adminApi.adminDeleteServer(token, id, name));
        onChanged();
        onClose();
      },
    });
  const transfer = (member: Member) =>
    ask({
      title: `Make @${member.userName} the owner of ${name}?`,
      body: `They get full control of the server.${owner ? ` @${owner.userName} becomes a normal member.` : ''}`,
      label: 'Make owner',
      run: async () => {
        await run(token => adminApi.adminTransferServer(token, id, member.id));
        onChanged();
        await reload();
      },
    });
  return (
    <DetailPanel
      label={`Server details for ${name}`}
      head={{
        face: <ServerFace name={name} url={server.iconUrl} size={52} />,
        title: name,
        sub: `Owner ${owner ? `@${owner.userName}` : 'unknown'}`,
      }}
      {...closing}
    >
      <Facts
        facts={[
          ['Created', formatDateTime(server.createdAt)],
          ['Members', members.length],
          ['Channels', server.channels],
          ['Active invites', server.activeInvites],
          ['Bans', server.bans],
        ]}
      />
      <div className={panel.actions}>
        <Button kind="danger" size="small" onClick={remove}>
          Delete server
        </Button>
      </div>
      <h3 className="heading">Members</h3>
      <ul className={panel.members}>
        {members.map(member => (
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
                onClick={() => transfer(member)}
              >
                Make owner
              </Button>
            )}
          </li>
        ))}
      </ul>
      {dialog}
    </DetailPanel>
  );
}
