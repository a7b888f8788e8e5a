/*
 * Draws a voice channel as a card: a row that opens it and, while someone is in it, the people and
 * bots below. Presence gives the user ids, and `Occupants` matches them with the member list to
 * get names and faces. On wide screens the people are folded behind a one-line summary, and
 * `useUnfolded` remembers per channel whether they are shown, even when the card is removed and
 * drawn again. On phones they are always listed.
 */
import {
  ChevronDown,
  ChevronUp,
  Clapperboard,
  Dices,
  Flame,
  House,
  LayoutGrid,
  type LucideIcon,
  Moon,
  Sofa,
  Volume2,
} from 'lucide-react';
import { memo, useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { flushSync } from 'react-dom';
import { create } from 'zustand';
import type { Channel, RoomTheme } from '#contract/places/servers.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { membersById, useCurrentList } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { getKnownTheme } from '#parts/roomThemes.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { RowItem } from '#ui/rows/RowItem.tsx';
import { InviteButton } from '#voice/channel/InviteButton.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';
import styles from './channels.module.css';
import { Occupant, OccupantFace } from './Occupant.tsx';
import { getOccupantSummary } from './occupantSummary.ts';
import { useChannelRow } from './useChannelRow.ts';

/** Icons of voice channels, by the theme of their 3D room. */
const ROOM_ICONS: Readonly<Record<RoomTheme, LucideIcon>> = {
  None: Volume2,
  Lounge: Sofa,
  NightLounge: Moon,
  Campfire: Flame,
  GameRoom: Dices,
  Cinema: Clapperboard,
  Den: House,
};

/**
 * One shared array, so that the selectors return the same reference each time for a channel
 * without an entry. A new `[]` would count as a change whenever the selector runs, and could make
 * the component render over and over.
 */
const NOBODY: readonly string[] = [];

/** The voice channels whose people are all listed. Forgotten when the page is closed. */
const useUnfolded = create<Readonly<Record<string, boolean>>>()(() => ({}));

/** A voice channel with the people in it. It looks like a lit window while there are any. */
export const VoiceChannel = memo(function VoiceChannel({ channel }: { channel: Channel }) {
  const { id, name, roomTheme } = channel;
  const userIds = useVoicePresence(state => state.users[id] ?? NOBODY);
  const row = useChannelRow(channel);
  const Icon = ROOM_ICONS[getKnownTheme(roomTheme)];
  const card = useRef<HTMLDivElement>(null);
  const isLit = userIds.length > 0;
  // As an effect event, this sees the latest `row` without being a dependency of the effect below.
  // It scrolls only if this channel is the current one and also the one that the user's call is
  // in.
  const showPeople = useEffectEvent(() => {
    if (row['aria-current'] && useVoice.getState().channelId === id)
      card.current?.scrollIntoView({ block: 'nearest' });
  });
  // Scrolls to the user's row if they are the first to join. Otherwise the call's controls would cover it.
  useEffect(() => {
    // Runs when the channel goes from 0 people to 1, but not from 1 to 2, because `isLit` stays
    // true. It also runs when the card first appears with people already in it.
    if (isLit) showPeople();
  }, [isLit]);
  return (
    <div ref={card} className={joinClasses(styles.voice, isLit && `lit-card ${styles.lit}`)}>
      <div className={styles.row}>
        <RowItem
          {...row}
          icon={<Icon />}
          end={
            <>
              {/* Pressing the row joins the channel, so screen readers must tell it apart from a text channel. */}
              <span className="visually-hidden">voice channel</span>
              {isLit && (
                <span className={styles.live} role="img" title={`${userIds.length} in voice`}>
                  {userIds.length}
                </span>
              )}
            </>
          }
          onClick={() => {
            // This `onClick` replaces the one spread from `row`, so it has to call that one
            // itself, or the channel would not open.
            row.onClick();
            // If the channel's screen is already open, for example after joining failed, a press joins again.
            const { currentId } = useServers.getState();
            // `row` is from the last render, so the call above doesn't change `aria-current` here.
            // A first press on another channel therefore skips this step, and only a press on the
            // row that was already current gets to it. Nothing more happens if the user's call is
            // already in this channel.
            if (row['aria-current'] && currentId && useVoice.getState().channelId !== id)
              useVoiceInvites.getState().go(currentId, id);
          }}
        >
          {name}
        </RowItem>
        <InviteButton channel={channel} label="Invite to voice" className={styles.mute} />
      </div>
      {isLit && <Occupants channel={channel} userIds={userIds} />}
    </div>
  );
});

type OccupantsProps = { channel: Channel; userIds: readonly string[] };

/**
 * Returns a fragment, so its elements are direct children of the channel's card. The summary
 * button relies on that when it scrolls its parent into view. Bots are left out of the summary and
 * are listed even while the people are folded.
 */
function Occupants({ channel: { id: channelId, name }, userIds }: OccupantsProps) {
  const members = useCurrentList('members');
  const user = useAuth(state => state.user);
  const ownId = user?.id;
  const sharers = useVoicePresence(state => state.sharers[channelId] ?? NOBODY);
  const isUnfolded = useUnfolded(state => state[channelId] ?? false);
  const isPhone = useMediaQuery();
  // Keeps the order of `userIds`, and keeps ids that have no member yet, so nobody goes missing
  // while the members load.
  const present = useMemo(() => {
    const byId = membersById(members);
    // The list of members may still be loading, but the user's own account has already loaded.
    return userIds.map(id => ({ id, member: byId.get(id) ?? (user?.id === id ? user : undefined) }));
  }, [members, userIds, user]);

  // Someone without a member entry counts as a person, since `!undefined` is true. A bot can
  // therefore stand among the people until its entry arrives.
  const people = present.filter(({ member }) => !member?.isBot);
  const bots = present.filter(({ member }) => member?.isBot);
  // For example, if only the user's own account is known, another person followed by the user
  // gives ['Member', 'you'], which the summary turns into "Member and you".
  const names = people.map(({ id, member }) => (id === ownId ? 'you' : (member?.displayName ?? 'Member')));
  const Chevron = isUnfolded ? ChevronUp : ChevronDown;
  return (
    <>
      {people.length > 0 && !isPhone && (
        <button
          type="button"
          className={`${styles.occupant} ${styles.summary}`}
          aria-expanded={isUnfolded}
          aria-description={name}
          data-tip={isUnfolded ? 'Hide the list' : 'Show everyone in this call'}
          onClick={({ currentTarget }) => {
            // `flushSync` puts the longer or shorter list on the page before the next line
            // scrolls. Without it, the scroll would go by the card's old height. `setState`
            // merges, so other channels keep their own state.
            flushSync(() => useUnfolded.setState({ [channelId]: !isUnfolded }));
            currentTarget.parentElement?.scrollIntoView({ block: 'nearest' });
          }}
        >
          <span className="faces" aria-hidden="true">
            {people.slice(0, 4).map(({ id, member }) => (
              <OccupantFace key={id} channelId={channelId} userId={id} person={member} size={20} />
            ))}
          </span>
          <span className="grow truncate">{getOccupantSummary(names)}</span>
          {people.some(({ id }) => sharers.includes(id)) && <Tag kind="live">LIVE</Tag>}
          <Chevron className="icon-tiny" />
        </button>
      )}
      {(isPhone || isUnfolded) &&
        people.map(({ id, member }) => (
          <Occupant
            key={id}
            channelId={channelId}
            userId={id}
            person={member}
            isSelf={id === ownId}
            isSharing={sharers.includes(id)}
          />
        ))}
      {bots.length > 0 && (
        <p className={`${styles.occupant} ${styles.summary}`}>
          <LayoutGrid className="icon-tiny" /> Apps
        </p>
      )}
      {bots.map(({ id, member }) => (
        <Occupant key={id} channelId={channelId} userId={id} person={member} />
      ))}
    </>
  );
}
