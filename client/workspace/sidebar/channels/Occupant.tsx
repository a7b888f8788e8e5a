/*
 * Draws the row of one person or bot in a voice channel. `Occupant` builds the content once and
 * then picks what goes around it: a button for the menu on phones, a plain box while the person is
 * unknown, a profile on hover, or the shared screen on hover. The face and the sound mark each
 * read the sound state themselves, so the row doesn't have to pass it down. A row marked as the
 * user's own never gets the voice menu.
 */
import { Box, HeadphoneOff, MicOff } from 'lucide-react';
import type { PublicUser } from '#contract/people/session.ts';
import { useMusic } from '#core/music/music.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { useLoungePresence } from '#core/people/loungePresence.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import type { Point } from '#ui/layers/placement.ts';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { useOccupantSound } from '#voice/channel/useOccupantSound.ts';
import { MutedByYou } from '#voice/stage/MutedByYou.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import styles from './channels.module.css';
import { StreamHover } from './StreamHover.tsx';

type OccupantProps = {
  channelId: string;
  userId: string;
  /** Missing until the member list contains this person. */
  person: PublicUser | undefined;
  /**
   * Adds "(you)" to the name and turns the menu off. Missing counts as false.
   */
  isSelf?: boolean;
  isSharing?: boolean;
};

/** Someone in a voice channel. Their picture lights up while they speak. */
export function Occupant({ channelId, userId, person, isSelf, isSharing }: OccupantProps) {
  // The selector returns a boolean and not the set, so the row renders again only when the answer
  // for this person changes, not whenever someone else enters the lounge. A channel without a set
  // gives false.
  const isInRoom = useLoungePresence(({ byChannel }) => Boolean(byChannel[channelId]?.has(userId)));
  // The mark for people whom the user has muted appears only in the channel of the user's own
  // call.
  const isTalkingHere = useVoice(voice => voice.channelId === channelId);
  const name = person?.displayName ?? 'Member';
  // All four returns below share this content, so a row looks the same whatever its wrapper does.
  const row = (
    <>
      <OccupantFace channelId={channelId} userId={userId} person={person} />
      <span className="grow">
        <span className={`truncate ${styles.name}`}>
          {name}
          {isSelf && ' (you)'}
        </span>
        {person?.isBot && <NowPlaying channelId={channelId} />}
      </span>
      {isTalkingHere && <MutedByYou userId={userId} />}
      {isSharing && (
        <span title="Sharing their screen">
          <Tag kind="live">LIVE</Tag>
        </span>
      )}
      {person?.isBot ? <Tag>BOT</Tag> : <SoundMark channelId={channelId} userId={userId} />}
      {isInRoom && (
        <span role="img" aria-label="In 3D lounge" title="In 3D lounge">
          <Box />
        </span>
      )}
    </>
  );
  const isPhone = useMediaQuery();
  const openMenu = (at: Point) => openDialog('voiceUserMenu', { ...at, userId, name });
  const menu = useMenuAt(openMenu);
  const className = styles.occupant;
  // This comes before the check for `person`, because the menu needs only the id and the name,
  // which falls back to 'Member'. The user's own row goes on to the cases below, even on a phone.
  if (isPhone && !isSelf) {
    return (
      <button
        type="button"
        className={className}
        onClick={({ clientX, clientY }) => openMenu({ x: clientX, y: clientY })}
      >
        {row}
      </button>
    );
  }
  // A profile needs a person, so until there is one the row has only its menu, even if they share
  // their screen. Spreading `false` adds no props, which is how the user's own row goes without a
  // menu. From here on, `person` is defined.
  if (!person)
    return (
      <div className={className} {...(!isSelf && menu)}>
        {row}
      </div>
    );
  if (!isSharing) {
    return (
      <ProfileHover person={person} className={className} {...(!isSelf && menu)}>
        {row}
      </ProfileHover>
    );
  }
  // Show the shared screen on hover, not the profile.
  return (
    <StreamHover channelId={channelId} userId={userId} name={name}>
      <button
        type="button"
        className={className}
        {...(!isSelf && menu)}
        onClick={({ currentTarget }) =>
          openDialog('profileCard', { person, anchor: currentTarget.getBoundingClientRect() })
        }
      >
        {row}
      </button>
    </StreamHover>
  );
}

type OccupantFaceProps = Pick<OccupantProps, 'channelId' | 'userId' | 'person'> & {
  /**
   * The rows leave this out, so `HomeFace` decides. The small faces of a channel's summary pass
   * 20.
   */
  size?: number;
};

/** A separate component, so that only the picture renders again while someone speaks. */
export function OccupantFace({ channelId, userId, person, size }: OccupantFaceProps) {
  const { speaking, flashing } = useOccupantSound(channelId, userId);
  return (
    <HomeFace
      person={person}
      size={size}
      speaking={speaking}
      className={flashing ? styles.flash : undefined}
    />
  );
}

function SoundMark({ channelId, userId }: Pick<OccupantProps, 'channelId' | 'userId'>) {
  const { muted, deafened } = useOccupantSound(channelId, userId);
  if (!muted && !deafened) return null;
  // Being deafened comes first, so someone who is both muted and deafened gets one icon and not
  // two.
  const label = deafened ? 'Deafened' : 'Muted';
  return (
    <span role="img" aria-label={label} title={label}>
      {deafened ? <HeadphoneOff /> : <MicOff />}
    </span>
  );
}

/** The song that a music bot is playing in the channel. */
function NowPlaying({ channelId }: { channelId: string }) {
  const state = useMusic(({ byChannel }) => byChannel[channelId]);
  // Covers a channel without any music state as well as one whose state has no current song.
  if (!state?.current) return null;
  const text = state.paused ? `Paused · ${state.current.title}` : state.current.title;
  return (
    <small className={styles.playing} title={text} data-paused={state.paused}>
      <Equaliser />
      <span className="truncate">{text}</span>
    </small>
  );
}
