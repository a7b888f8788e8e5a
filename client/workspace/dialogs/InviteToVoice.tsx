/*
 * Lets the user invite people to a voice channel, one at a time, from the members of its server or
 * from their friends. `useCandidates` supplies the chosen list, the dialog filters it by the typed
 * text, and a successful invite disables that person's button. Users who may invite others to the
 * server also get `InviteCode`. Both parts have their own `useAction`, so that an error appears
 * next to the controls that caused it.
 */
import { Check, Copy, X } from 'lucide-react';
import { useState } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { useAction } from '#core/actions/useAction.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { useCopied } from '#core/page/useCopied.ts';
import { friends } from '#core/people/friends.ts';
import { createPersonFilter } from '#core/people/person.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { api } from '#core/requests/api.ts';
import { useBots } from '#core/servers/bots.ts';
import { usePermissions } from '#core/servers/currentServer.ts';
import { findServerOfChannel, useLoadedList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';
import styles from './inviteToVoice.module.css';

type InviteToVoiceProps = ScreenProps['inviteToVoice'];

export default function InviteToVoice({ channelId, channelName, onClose }: InviteToVoiceProps) {
  const [from, setFrom] = useState<'members' | 'friends'>('members');
  // Kept when the user switches between members and friends, so the same search then applies to
  // the other list.
  const [typed, setTyped] = useState('');
  // Ids of the people invited since the dialog opened. Both lists share it, so a friend who was
  // invited as a member is also shown as invited among the friends.
  const [invited, setInvited] = useState<ReadonlySet<string>>(new Set());
  // Looked up from the channel, because the dialog may be about a server other than the current
  // one.
  const serverId = findServerOfChannel(channelId) ?? null;
  const candidates = useCandidates(serverId, from);
  const { error, run } = useAction();
  // Without a server, this is the same as calling `usePermissions()` with no argument, so the
  // answer isn't about this channel. That is why `InviteCode` below also requires a `serverId`.
  const canInvite = usePermissions(serverId ?? undefined)?.canInvite;
  const invite = ({ id }: PublicUser) =>
    run({ errorText: 'Could not send the invite.', changed: id }, async () => {
      // If this rejects, the next line is skipped, so the person isn't marked as invited and the
      // button can be pressed again.
      await useVoiceInvites.getState().invite(channelId, id);
      // Adds to the latest set and not to the one from this render, so that two invites that
      // finish close together are both kept. It has to be a new set, because React ignores an
      // update with the same object.
      setInvited(others => new Set([...others, id]));
    });
  // Used only if the list is empty before filtering. With 12 members and a search that matches
  // none of them, the message quotes the search instead.
  const emptyText =
    from === 'members' ? 'No one else is in this server yet.' : 'Add friends to invite them to voice.';
  return (
    <Dialog
      title="Invite to Voice"
      startsAtTop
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
        label="Invite from"
        value={from}
        onChange={setFrom}
        choices={[
          ['members', 'Server Members'],
          ['friends', 'Friends'],
        ]}
      />
      <SearchField
        label={`Search ${from}`}
        value={typed}
        onChange={setTyped}
        autoFocus={hasOwnKeyboard()}
        autoComplete="off"
      />
      <div className={`scroll ${styles.people}`}>
        <Loaded
          from={{ ...candidates, data: candidates.data?.filter(createPersonFilter(typed)) }}
          loading={<Skeleton rows={4} />}
          empty={
            <p className={styles.nobody}>
              {candidates.data?.length === 0 ? emptyText : `No one matches “${typed.trim()}”.`}
            </p>
          }
        >
          {found => (
            <ul>
              {found.map(person => (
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
            </ul>
          )}
        </Loaded>
      </div>
      {error && <OutcomeLine isError text={error} />}
      {serverId && canInvite && <InviteCode serverId={serverId} />}
    </Dialog>
  );
}

/**
 * Returns the chosen list together with its loading state, in the form that `Loaded` takes. Both
 * lists are read whichever one is chosen, because React needs the same hooks to run in every
 * render.
 */
function useCandidates(serverId: string | null, from: 'members' | 'friends') {
  const userId = useAuth(({ user }) => user?.id);
  const members = useLoadedList(serverId, 'members');
  const friendList = friends.store();
  const overview = useBots();
  if (from === 'friends') return { ...friendList, reload: friends.reload };
  // Empty while `overview` is undefined. Until then, only the `isBot` flag keeps bots out of the
  // list.
  const botIds = new Set(overview?.bots.map(({ id }) => id));
  const isCandidate = ({ id, isBot }: PublicUser) => id !== userId && !isBot && !botIds.has(id);
  // Without loaded members, `data` stays undefined and doesn't become an empty list, so the dialog
  // doesn't claim that no one else is in the server.
  return { ...members, data: members.data?.filter(isCandidate) };
}

/** Creates an invite code for a friend who isn't in the server yet. */
function InviteCode({ serverId }: { serverId: string }) {
  const [code, setCode] = useState('');
  const { busy, error, run } = useAction();
  const { isCopied, copy } = useCopied();
  // If the request fails, no code is set, so the button stays and the user can try again. After a
  // success, the field replaces the button, so this dialog creates no second code while it stays
  // open.
  const create = () =>
    run({ errorText: 'Could not create an invite code.' }, async () =>
      setCode((await api.createServerInvite(serverId)).code),
    );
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
        <Button block busy={busy && 'Generating…'} onClick={create}>
          Create invite code
        </Button>
      )}
      {error && <OutcomeLine isError text={error} />}
    </div>
  );
}
