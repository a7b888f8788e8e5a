/*
 * Draws one row of the member list: avatar, name with its marks, and a line about what the person
 * is doing. The parent passes in the member and the online status, while `CurrentActivity` reads
 * games and music from the presence store by user id. A new song therefore concerns only that line
 * and needs no new props for the row.
 */
import { Gamepad2, Music } from 'lucide-react';
import { memo } from 'react';
import type { PresenceStatus } from '#contract/people/presence.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { usePresence } from '#core/people/presence.ts';
import { useAuth } from '#core/session/auth.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { InMyRoomTag } from '#parts/InMyRoomTag.tsx';
import { nameplateStyle } from '#parts/nameplate.ts';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import styles from './members.module.css';

type MemberRowProps = {
  member: ServerMember;
  status: PresenceStatus;
};

/**
 * With `memo`, a row is skipped when its parent renders again with the same `member` object and
 * the same `status`. Replacing member objects without need would render every row again.
 */
export const MemberRow = memo(function MemberRow({ member, status }: MemberRowProps) {
  const { id, displayName, roles, isOwner, isBot } = member;
  // The first role that has a color wins, so the order of `roles` matters: no color, blue, red
  // gives blue. Without any colored role, the `ink` class and `--role` are both left out.
  const color = roles.find(role => role.color)?.color;
  const isSelf = useAuth(({ user }) => user?.id === id);
  // The hook has to run for every row, so the user's own row is excluded later: spreading `false`
  // adds no props, and the row gets no member menu.
  const menu = useMenuAt(at => openDialog('memberMenu', { ...at, person: member }));
  return (
    <ProfileHover
      {...(!isSelf && menu)}
      person={member}
      className={joinClasses(styles.member, status === 'offline' && styles.offline)}
      style={nameplateStyle(member.nameplateUrl)}
    >
      <AvatarWithPresence person={member} status={status} size={36} />
      <span className="grow">
        <span className={styles.name}>
          <b
            className={joinClasses('truncate', Boolean(color) && 'ink')}
            style={{ '--role': color ?? undefined }}
            title={displayName}
          >
            {displayName}
          </b>
          {isBot && !member.badgeText && <Tag>BOT</Tag>}
          {isOwner && (
            <span role="img" aria-label="Server owner" title="Server owner">
              👑
            </span>
          )}
          <NameBadge text={member.badgeText} icon={member.badgeIcon} color={member.badgeColor} />
          <InMyRoomTag userId={id} />
        </span>
        <CurrentActivity userId={id} status={member.customStatus} />
      </span>
    </ProfileHover>
  );
});

/** Shows what someone is playing or listening to, or else their custom status. */
function CurrentActivity({ userId, status }: { userId: string; status: string | null }) {
  const game = usePresence(state => state.activities[userId]);
  const track = usePresence(state => state.spotifyActivities[userId]);
  // A game or a track replaces the custom status. If there is neither, a null status renders
  // nothing.
  if (!game && !track) return status && <small className={`truncate ${styles.says}`}>{status}</small>;
  // The tooltip leaves out missing parts, so a track without an artist gives "Listening to Spotify
  // · Title" with no separator at the end.
  const listening = track && ['Listening to Spotify', track.title, track.artist].filter(Boolean).join(' · ');
  return (
    <span className={styles.doing}>
      {game && (
        <small className="truncate" title={`Playing ${game}`}>
          <Gamepad2 className="icon-tiny" /> Playing {game}
        </small>
      )}
      {track && (
        <small className="truncate" title={listening}>
          <Music className="icon-tiny" /> Listening to Spotify · {track.title}
        </small>
      )}
    </span>
  );
}
