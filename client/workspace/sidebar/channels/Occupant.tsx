import { Box } from 'lucide-react';
import type { ServerMember } from '#contract/places/servers.ts';
import { useMusic } from '#core/music/music.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { useLoungePresence } from '#core/people/loungePresence.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import styles from './channels.module.css';

interface OccupantProps {
  channelId: string;
  /** Missing while the member list does not know them. */
  person: ServerMember | undefined;
  isSelf?: boolean;
  isSharing?: boolean;
}

/** Somebody in a voice channel. */
export function Occupant({ channelId, person, isSelf, isSharing }: OccupantProps) {
  const isInRoom = useLoungePresence(({ byChannel }) =>
    Boolean(person && byChannel[channelId]?.has(person.id)),
  );
  // How loud somebody is here, not oneself.
  const menu = useMenuAt(at => {
    if (person) openDialog('voiceUserMenu', { ...at, userId: person.id, name: person.displayName });
  });
  const row = (
    <>
      <HomeFace person={person} />
      <span className="grow">
        <span className={`cut ${styles.name}`}>
          {person?.displayName ?? 'Member'}
          {isSelf && ' (you)'}
        </span>
        {person?.isBot && <NowPlaying channelId={channelId} />}
      </span>
      {isSharing && (
        <span title="Sharing their screen">
          <Tag kind="live">LIVE</Tag>
        </span>
      )}
      {person?.isBot && <Tag>BOT</Tag>}
      {isInRoom && (
        <span role="img" aria-label="In 3D lounge" title="In 3D lounge">
          <Box />
        </span>
      )}
    </>
  );
  return person ? (
    <ProfileHover {...(!isSelf && menu)} person={person} className={styles.occupant}>
      {row}
    </ProfileHover>
  ) : (
    <div className={styles.occupant}>{row}</div>
  );
}

/** What a music bot plays in the channel. */
function NowPlaying({ channelId }: { channelId: string }) {
  const state = useMusic(({ byChannel }) => byChannel[channelId]);
  if (!state?.current) return null;
  const text = state.paused ? `Paused · ${state.current.title}` : state.current.title;
  return (
    <small className={styles.playing} title={text} data-paused={state.paused}>
      <Equaliser />
      <span className="cut">{text}</span>
    </small>
  );
}
