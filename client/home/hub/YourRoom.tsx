/*
 * Shows the figures of the user's own room and the ways into a room: entering their own, copying
 * its link, or dropping in on a friend. The figures come in as props, and a dash stands for one
 * that hasn't arrived. The room tour is offered only to users who have friends and can visit dens,
 * and it picks its host at the moment of the click.
 */
import type { DenStats } from '#contract/places/denStats.ts';
import { useAction } from '#core/actions/useAction.ts';
import { copyRoomLink } from '#core/navigation/copyRoomLink.ts';
import { canVisitDens, useDenVisit, visitOwnDen } from '#core/navigation/denVisit.ts';
import { friendsNow, useFriends } from '#core/people/friends.ts';
import { usePresence } from '#core/people/presence.ts';
import { useTemporary } from '#core/time/useTemporary.ts';
import { Button } from '#ui/controls/Button.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { HubCard } from './HubCard.tsx';
import styles from './yourRoom.module.css';

/**
 * How long the copy button says "Link copied" before its usual label returns.
 */
const COPIED_MS = 2_500;

type YourRoomProps = {
  stats: DenStats | undefined;
  streak: number;
  /** Undefined until it is loaded. */
  visitors: number | undefined;
};

export function YourRoom({ stats, streak, visitors }: YourRoomProps) {
  // Subscribes to the friend list, so the room tour appears or goes as soon as the first friend is
  // added or the last one removed.
  const hasFriends = useFriends().length > 0;
  return (
    <HubCard title="Your room" width={4} testId="hub-my-room">
      <div className={styles.figures}>
        <span>
          <b>{stats?.likes ?? '–'}</b>❤️ likes
        </span>
        <span>
          <b>{stats?.visits ?? '–'}</b>👣 visits
        </span>
        <span>
          <b>{streak}</b>🔥 {streak === 1 ? 'day' : 'days'} in a row
        </span>
        <span>
          <b>{visitors ?? '–'}</b>🏡 inside now
        </span>
      </div>
      <div className={styles.ways}>
        {canVisitDens() && (
          <Button kind="warm" onClick={visitOwnDen}>
            Enter My Room
          </Button>
        )}
        <CopyLink />
      </div>
      <p className="hint">Share the link and friends can ask to visit. It works for 7 days.</p>
      {hasFriends && canVisitDens() && (
        <button type="button" className={styles.tour} data-testid="random-room" onClick={visitRandomFriend}>
          <span aria-hidden="true">🎲</span>
          <span className="grow">
            <b>Room tour</b>
            <small>Drop in on a random friend's room</small>
          </span>
          <span aria-hidden="true">→</span>
        </button>
      )}
    </HubCard>
  );
}

/** Visits a random friend, if possible one who is in their room. */
function visitRandomFriend(): void {
  // Reads both stores once per click instead of subscribing, since nothing on screen depends on
  // who is at home.
  const friends = friendsNow();
  const { denUsers } = usePresence.getState();
  const atHome = friends.filter(({ id }) => denUsers.has(id));
  // Falls back to all friends when none is in their room, so the button still leads somewhere.
  const hosts = atHome.length > 0 ? atHome : friends;
  // With 3 hosts, a random 0.5 gives 1.5, rounded down to index 1. With no hosts the index is 0
  // and the result undefined, which the check below catches.
  const host = hosts[Math.floor(Math.random() * hosts.length)];
  if (host) void useDenVisit.getState().visit(host.id, host.displayName);
}

function CopyLink() {
  const [isCopied, showCopied] = useTemporary<boolean>(COPIED_MS);
  const { error, run } = useAction();
  // The label changes only after the copying has succeeded. A failure skips `showCopied` and shows
  // the error text under the button instead.
  const copy = () =>
    run({ errorText: 'Could not copy the room link.' }, () => copyRoomLink().then(() => showCopied(true)));
  return (
    <>
      <Button data-testid="copy-room-link" onClick={copy}>
        {isCopied ? '✓ Link copied' : '🔗 Copy room link'}
      </Button>
      {error && <OutcomeLine isError text={error} />}
    </>
  );
}
