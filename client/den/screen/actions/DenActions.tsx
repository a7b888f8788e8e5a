/*
 * Draws the buttons for a den: music, likes, guestbook and dashboard in one group, with Invite and
 * Decorate beside it. Den state is read from `denSession`, while opening panels, decorating and
 * notices are handed up through callbacks. While a draft exists, the group and Decorate disappear
 * and Invite remains. Where a visitor gets a button to like the den, its owner reads the counts of
 * likes and visits.
 */
import { LayoutDashboard, Music, Pencil, UserPlus } from 'lucide-react';
import { useState } from 'react';
import type { DenStats } from '#contract/places/denStats.ts';
import { pressOnce } from '#core/input/pressOnce.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass, GlassButton } from '#ui/glass/Glass.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import type { DenSession } from '../session/denSession.ts';
import styles from './actions.module.css';
import { InviteMenu } from './InviteMenu.tsx';
import type { InvitingDen } from './inviteToDen.ts';

type DenActionsProps = {
  readonly denSession: DenSession;
  readonly den: InvitingDen;
  readonly isOwner: boolean;
  readonly isMusicPlaying: boolean;
  onOpen(panel: 'music' | 'guestbook' | 'dashboard'): void;
  onDecorate(): void;
  showNotice(text: string): void;
};

/** The den's own buttons in the header of the room. */
export function DenActions(props: DenActionsProps) {
  const { denSession, den, isOwner, isMusicPlaying, onOpen, onDecorate, showNotice } = props;
  // Reduced to a boolean, so replacing one draft with another gives the same value; it changes
  // when decorating starts or ends.
  const isDecorating = denSession.useDenSessionState(({ draft }) => draft !== null);
  const stats = denSession.useDenSessionState(state => state.stats);
  // The catch turns a failed request into a notice, so `pressOnce` gets a promise that settles
  // normally either way.
  const like = () =>
    pressOnce(`like ${den.ownerId}`, () =>
      denSession.like().catch(failure => showNotice(getFailureText(failure))),
    );
  // The clicked button itself, which is both the sign that the menu is open and the element it is
  // placed at. Null means closed, so a second click on Invite closes it.
  const [inviteAt, setInviteAt] = useState<Element | null>(null);
  return (
    <>
      {!isDecorating && (
        <Glass className={`den-header-actions ${styles.actions}`}>
          <IconButton
            label="Music"
            className={isMusicPlaying ? 'is-playing' : undefined}
            data-tip={isMusicPlaying ? 'Music is playing' : 'Music'}
            onClick={() => onOpen('music')}
          >
            {isMusicPlaying ? <Equaliser /> : <Music />}
          </IconButton>
          {stats && (isOwner ? <OwnLikes stats={stats} /> : <LikeButton stats={stats} onLike={like} />)}
          <IconButton label="Guestbook" onClick={() => onOpen('guestbook')}>
            <i aria-hidden="true">💌</i>
          </IconButton>
          {isOwner && (
            <IconButton label="Dashboard" onClick={() => onOpen('dashboard')}>
              <LayoutDashboard />
            </IconButton>
          )}
        </Glass>
      )}
      <GlassButton
        className={styles.invite}
        aria-label="Invite"
        aria-haspopup="menu"
        aria-expanded={inviteAt !== null}
        onClick={({ currentTarget }) => setInviteAt(inviteAt ? null : currentTarget)}
      >
        <UserPlus />
        <span>Invite</span>
      </GlassButton>
      {inviteAt && (
        <InviteMenu
          at={inviteAt}
          den={den}
          isOwner={isOwner}
          showNotice={showNotice}
          onClose={() => setInviteAt(null)}
        />
      )}
      {isOwner && !isDecorating && (
        <Button kind="primary" className={styles.decorate} aria-label="Decorate" onClick={onDecorate}>
          <Pencil />
          <span>Decorate</span>
        </Button>
      )}
    </>
  );
}

const OwnLikes = ({ stats: { likes, visits } }: { stats: DenStats }) => (
  <span className={styles.likes} data-tip="Likes and visits">
    ❤️ {likes} · 👣 {visits}
  </span>
);

type LikeButtonProps = { readonly stats: DenStats; onLike(): void };

/**
 * Keeps no state of its own: heart, count and `aria-pressed` all follow `stats`, so a press shows
 * once the session has new stats. With 3 likes and `liked` false it reads 🤍 3. The spoken label
 * stays the same because `aria-pressed` already tells the state.
 */
const LikeButton = ({ stats: { likes, liked }, onLike }: LikeButtonProps) => (
  <button
    type="button"
    className={styles.likes}
    aria-label="Like this room"
    aria-pressed={liked}
    data-tip={liked ? 'Unlike this room' : 'Like this room'}
    onClick={onLike}
  >
    <i aria-hidden="true">{liked ? '❤️' : '🤍'}</i> {likes}
  </button>
);
