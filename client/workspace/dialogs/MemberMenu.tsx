/*
 * Builds the menu for a person, with items that depend on who they are, where the user is and what
 * the user may do. Plain items open something else, while those that send a request or change a
 * setting are based on `LastingItem`, which keeps the menu open. `ActionItem` then closes it
 * through `onDone` after a success and shows the error in place after a failure. Kick and Ban
 * don't act by themselves: they open the server settings at the matching page.
 */
import {
  Ban,
  Check,
  CircleUserRound,
  Crown,
  Flag,
  Hammer,
  Headphones,
  LogOut,
  MessageCircle,
  MicOff,
  Phone,
  UserPlus,
  VideoOff,
} from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { useAction } from '#core/actions/useAction.ts';
import { callPerson, openDmWith } from '#core/navigation/goTo.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openDialog, type ScreenProps } from '#core/navigation/screens.ts';
import { block, unblock, useIsBlocked } from '#core/people/blocks.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { useFriend } from '#core/people/friends.ts';
import { isInVoice, useVoicePresence } from '#core/people/voicePresence.ts';
import { usePermissions } from '#core/servers/currentServer.ts';
import { useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useFriendRequest } from '#parts/profile/friendRequest.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';

type MemberMenuProps = ScreenProps['memberMenu'];

export default function MemberMenu({ x, y, person, onClose }: MemberMenuProps) {
  const isSelf = useAuth(({ user }) => user?.id === person.id);
  const isOnServer = !useNavigation(state => state.homeView);
  const serverId = useServers(state => state.currentId);
  // Permission alone isn't enough. At Home, the server items are hidden even if the user can
  // manage the current server. They are also hidden while there are no permissions to read.
  const canManage = usePermissions()?.canManageMembers && isOnServer;
  // Returns a click handler, so that `openOnServer('members')` can be called during rendering
  // without opening anything yet. The handler does nothing if there is no current server.
  const openOnServer = (page: 'members' | 'moderation') => () =>
    serverId && openDialog('serverSettings', { serverId, page });
  return (
    <Menu at={{ x, y }} label={`${person.displayName} actions`} onClose={onClose}>
      <div className="section-label">
        <span className="truncate">{person.displayName}</span>
      </div>
      <MenuItem icon={<CircleUserRound />} onClick={() => openDialog('profileCard', { person })}>
        Profile
      </MenuItem>
      {!isSelf && <PersonActions person={person} onClose={onClose} />}
      {canManage && (
        <MenuItem icon={<Crown />} onClick={openOnServer('members')}>
          Roles
        </MenuItem>
      )}
      {canManage && !isSelf && (
        <>
          <hr />
          <MenuItem danger icon={<LogOut />} onClick={openOnServer('members')}>
            Kick
          </MenuItem>
          <MenuItem danger icon={<Hammer />} onClick={openOnServer('moderation')}>
            Ban
          </MenuItem>
        </>
      )}
    </Menu>
  );
}

/** Actions for everyone except the user themselves, such as sending a message. */
function PersonActions({ person, onClose }: Pick<MemberMenuProps, 'person' | 'onClose'>) {
  const { id, userName } = person;
  // Decides between two items: friends can be called, while others can be sent a friend request
  // unless they are blocked.
  const isFriend = useFriend(id) !== undefined;
  const isBlocked = useIsBlocked(id);
  // A null `start` means that no direct call can be started, so the item is left out.
  const canCall = useDirectCalls(({ start }) => start !== null);
  const channelId = useVoice(state => state.channelId);
  // Also false if the user isn't in a voice channel. The invite item checks `channelId`
  // separately, so it appears only if the user is in a channel and this person isn't in the same
  // one.
  const isInChannel = useVoicePresence(
    presence => channelId !== null && isInVoice(presence, { channelId, userId: id }),
  );

  return (
    <>
      <MenuItem icon={<MessageCircle />} onClick={() => openDmWith(id)}>
        Message
      </MenuItem>
      {isFriend && canCall && (
        <MenuItem icon={<Phone />} onClick={() => callPerson(person, { video: false })}>
          Call
        </MenuItem>
      )}
      {!isFriend && !isBlocked && <FriendItem person={person} />}
      {channelId && !isInChannel && !isBlocked && (
        <ActionItem
          icon={<Headphones />}
          errorText="Could not send the invite."
          action={() => useVoiceInvites.getState().invite(channelId, id)}
          onDone={onClose}
        >
          Invite to voice
        </ActionItem>
      )}
      <VisibilityItems userId={id} />
      <hr />
      <BlockItem person={person} onDone={onClose} />
      <MenuItem
        icon={<Flag />}
        onClick={() => openDialog('report', { target: { kind: 'user', userId: id, who: userName } })}
      >
        Report
      </MenuItem>
    </>
  );
}

/** Shows the result of a friend request in the menu, so the menu stays open. */
function FriendItem({ person }: { person: PublicUser }) {
  // The label comes from the hook together with the busy state and the error, so the item itself
  // can show how the request is going.
  const { label, busy, error, press } = useFriendRequest(person);
  return (
    <>
      <LastingItem icon={<UserPlus />} disabled={busy} onChoose={press}>
        {label}
      </LastingItem>
      {error && <OutcomeLine isError text={error} />}
    </>
  );
}

/**
 * The label, the action and the error text all follow the same flag. For a blocked person, the
 * item says Unblock, calls `unblock`, and a failure says that they could not be unblocked.
 */
function BlockItem({ person: { id }, onDone }: { person: PublicUser; onDone(): void }) {
  const isBlocked = useIsBlocked(id);
  return (
    <ActionItem
      danger
      icon={<Ban />}
      errorText={isBlocked ? 'Could not unblock this person.' : 'Could not block this person.'}
      action={() => (isBlocked ? unblock : block)(id)}
      onDone={onDone}
    >
      {isBlocked ? 'Unblock' : 'Block'}
    </ActionItem>
  );
}

type ActionItemProps = {
  icon: ReactNode;
  danger?: boolean;
  errorText: string;
  /**
   * Has to reject if it fails. A promise that resolves counts as a success and closes the menu.
   */
  action(): Promise<void>;
  /**
   * Called only after a success. The items here pass the function that closes the menu.
   */
  onDone(): void;
  children: ReactNode;
};

/**
 * Shows a failure in the menu and keeps it open, so that nobody believes that they have blocked someone who isn't blocked.
 */
function ActionItem({ icon, danger, errorText, action, onDone, children }: ActionItemProps) {
  // `busy` disables the item while the request is running, so a second click doesn't send it
  // again.
  const { busy, error, run } = useAction();
  const press = async () => {
    // After a failure the result is false, so `onDone` is skipped and the error appears below the
    // item.
    if (await run({ errorText }, action)) onDone();
  };
  return (
    <>
      <LastingItem danger={danger} icon={icon} disabled={busy} onChoose={press}>
        {children}
      </LastingItem>
      {error && <OutcomeLine isError text={error} />}
    </>
  );
}

/** Menu items that mute this person or hide their video, on this device only. */
function VisibilityItems({ userId }: { userId: string }) {
  // Read through a subscription, so the check mark changes at once while the menu stays open.
  const isMuted = useSettings(({ mutedUsers }) => mutedUsers.includes(userId));
  const isHidden = useSettings(({ hiddenVideoUsers }) => hiddenVideoUsers.includes(userId));
  const { toggleUserMute, toggleUserVideo } = useSettings.getState();
  return (
    <>
      <hr />
      <CheckItem icon={<MicOff />} checked={isMuted} onChoose={() => toggleUserMute(userId)}>
        Mute
      </CheckItem>
      <CheckItem icon={<VideoOff />} checked={isHidden} onChoose={() => toggleUserVideo(userId)}>
        Disable Video
      </CheckItem>
    </>
  );
}

/**
 * Leaves out `onClick`, so that callers can't replace the handler that keeps the menu open.
 * `onChoose` may return anything, including a promise.
 */
type LastingItemProps = Omit<ComponentProps<typeof MenuItem>, 'onClick'> & { onChoose(): unknown };

/**
 * The role and `aria-checked` tell screen readers what the check mark shows to everyone else.
 */
const CheckItem = ({ checked, ...props }: LastingItemProps & { checked: boolean }) => (
  <LastingItem
    role="menuitemcheckbox"
    aria-checked={checked}
    end={checked && <Check className="icon-small" />}
    {...props}
  />
);

/** A menu item that keeps the menu open when it is chosen. */
const LastingItem = ({ onChoose, ...props }: LastingItemProps) => (
  <MenuItem
    {...props}
    onClick={event => {
      // The menu closes when a click reaches it, so the event has to stop at the item.
      event.stopPropagation();
      // The result isn't awaited, so `onChoose` has to handle its own failures, as `ActionItem`
      // does with `run`.
      void onChoose();
    }}
  />
);
