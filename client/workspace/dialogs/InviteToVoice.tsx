import { Check, Copy, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { errorText } from '#core/errorText.ts';
import { useSocial } from '#core/messages/social.ts';
import type { DialogProps } from '#core/navigation/screens.ts';
import { isNamed } from '#core/people/person.ts';
import { api } from '#core/requests/api.ts';
import { useBots } from '#core/servers/bots.ts';
import { useRights } from '#core/servers/currentServer.ts';
import { serverOfChannel, useServerList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { useCopied } from '#core/useCopied.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';
import styles from './inviteToVoice.module.css';

type InviteToVoiceProps = DialogProps['inviteToVoice'] & { onClose(): void };

/** Calls members of the server, or friends, into a voice channel. */
export default function InviteToVoice({ channelId, channelName, onClose }: InviteToVoiceProps) {
  const [from, setFrom] = useState<'members' | 'friends'>('members');
  const [typed, setTyped] = useState('');
  const [invited, setInvited] = useState<ReadonlySet<string>>(new Set());
  const serverId = serverOfChannel(channelId) ?? null;
  const candidates = useCandidates(serverId, from);

  const found = candidates?.filter(person => isNamed(person, typed));
  const [error, setError] = useState('');
  const canInvite = useRights()?.canInvite;
  const invite = async ({ id }: PublicUser) => {
    setError('');
    try {
      await useVoiceInvites.getState().invite(channelId, id);
      setInvited(others => new Set([...others, id]));
    } catch (failure) {
      setError(errorText(failure, 'Could not send the invite.'));
    }
  };
  const nobody =
    from === 'members' ? 'No one else is in this server yet.' : 'Add friends to invite them to voice.';
  return (
    <Dialog
      title="Invite to Voice"
      className={styles.dialog}
      onClose={onClose}
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
    >
      <p>They’ll land in {channelName}</p>
      <Segmented
        label="Whom to invite"
        value={from}
        onChange={setFrom}
        choices={[
          ['members', 'Server Members'],
          ['friends', 'Friends'],
        ]}
      />
      <SearchField label={`Search ${from}`} value={typed} onChange={setTyped} autoFocus autoComplete="off" />
      <ul className={`scroll ${styles.people}`}>
        {!found && <Skeleton rows={4} />}
        {found?.map(person => (
          <li key={person.id}>
            <HomeFace person={person} size={36} />
            <span className="grow">
              <b className="truncate">{person.displayName}</b>
              <small className="truncate">@{person.userName}</small>
            </span>
            <Button
              size="small"
              kind="warm"
              disabled={invited.has(person.id)}
              aria-label={`${invited.has(person.id) ? 'Invited' : 'Invite'} ${person.displayName}`}
              onClick={() => invite(person)}
            >
              {invited.has(person.id) ? 'Invited' : 'Invite'}
            </Button>
          </li>
        ))}
        {found?.length === 0 && (
          <li className={styles.nobody}>
            {candidates?.length === 0 ? nobody : `No one matches “${typed.trim()}”.`}
          </li>
        )}
      </ul>
      {error && <OutcomeLine isError text={error} />}
      {serverId && canInvite && <InviteCode serverId={serverId} />}
    </Dialog>
  );
}

/** Everybody who could come; undefined until that is known. */
function useCandidates(serverId: string | null, from: 'members' | 'friends') {
  const userId = useAuth(({ user }) => user?.id);
  const members = useServerList(serverId, 'members');
  const friends = useSocial(state => state.friends);
  const overview = useBots(state => state.overview);
  useEffect(() => {
    const { overview: known, load } = useBots.getState();
    if (!known) void load();
  }, []);
  if (from === 'friends') return friends;
  const botIds = new Set(overview?.bots.map(({ id }) => id));
  return members?.filter(({ id, isBot }) => id !== userId && !isBot && !botIds.has(id));
}

/** For a friend who is not in the server yet. */
function InviteCode({ serverId }: { serverId: string }) {
  const [code, setCode] = useState('');
  const [isBusy, setBusy] = useState(false);
  const { isCopied, copy } = useCopied();
  const create = async () => {
    setBusy(true);
    // After a failure the button is as it was.
    const created = await api.createServerInvite(serverId).catch(() => null);
    if (created) setCode(created.code);
    setBusy(false);
  };
  return (
    <div className={styles.code}>
      <p>Or send a server invite code to a friend</p>
      {code ? (
        <Field
          readOnly
          aria-label="Invite code"
          value={code}
          onFocus={event => event.target.select()}
          end={
            <Button size="small" kind="quiet" onClick={() => copy(code)}>
              {isCopied ? <Check className="icon-small" /> : <Copy className="icon-small" />}
              {isCopied ? 'Copied!' : 'Copy'}
            </Button>
          }
        />
      ) : (
        <Button block busy={isBusy && 'Generating…'} onClick={create}>
          Create invite code
        </Button>
      )}
    </div>
  );
}
