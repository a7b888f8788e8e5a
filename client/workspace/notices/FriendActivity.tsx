/*
 * Shows the toasts for a buzz from a friend and for a friend who starts a game. Both fill in
 * `ActivityToast`, which supplies the shared layout, while the stores behind them decide when a
 * toast goes away. `BuzzToast` only forwards clicks to its store. `GamePingToast` can also join
 * the friend's voice channel or open a conversation, and it reports a failure in place of its
 * text.
 */
import { MessageCircle, Volume2, X } from 'lucide-react';
import type { ReactNode } from 'react';
import type { BuzzEvent } from '#contract/chat/direct.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { useAction } from '#core/actions/useAction.ts';
import { openDm } from '#core/messages/conversations.ts';
import { trackLocation } from '#core/navigation/trackLocation.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { type GameStart, useGamePing } from '#core/people/activity/notifyAboutGames.ts';
import { useBuzz } from '#core/people/buzz.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { findServerOfChannel, getServerLists, loadList } from '#core/servers/serverLists.ts';
import { SteamLink } from '#parts/games/SteamLink.tsx';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Toast } from '#ui/notices/Toast.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import styles from './notices.module.css';

/**
 * The signs are hidden from screen readers, so the meaning has to be in the text. `close` is the
 * accessible label of the close button.
 */
const KINDS = {
  game: { sign: '🎮', overline: 'PLAY TOGETHER', close: 'Dismiss game notification' },
  buzz: { sign: '🔔', overline: 'A LITTLE NUDGE', close: 'Dismiss Buzz notification' },
};

type ActivityToastProps = {
  person: PublicUser;
  kind: keyof typeof KINDS;
  /** Shown after the person's name. */
  news: string;
  text: string;
  /** Milliseconds until the store removes the toast. Here, this only times the animation. */
  duration: number;
  onDismiss(): void;
  actions: ReactNode;
};

function ActivityToast({ person, kind, news, text, duration, onDismiss, actions }: ActivityToastProps) {
  const { sign, overline, close } = KINDS[kind];
  return (
    <Toast
      picture={
        <span className={styles.face}>
          <HomeFace person={person} size={44} />
          <i aria-hidden="true">{sign}</i>
        </span>
      }
      overline={overline}
      title={
        <>
          <b>
            <bdi>{person.displayName}</bdi>
          </b>{' '}
          {news}
        </>
      }
      text={text}
      actions={actions}
      durationMs={duration}
      end={
        <IconButton label={close} onClick={onDismiss}>
          <X />
        </IconButton>
      }
    />
  );
}

export function BuzzToast({ buzz }: { buzz: BuzzEvent }) {
  const { dismiss, buzzBack } = useBuzz.getState();
  return (
    <ActivityToast
      person={buzz.from}
      kind="buzz"
      news="buzzed you!"
      text="They're waiting for you"
      duration={5_000}
      onDismiss={dismiss}
      actions={
        <Button size="small" kind="warm" onClick={buzzBack}>
          🔔 Buzz back
        </Button>
      }
    />
  );
}

/** Joins the voice channel without opening its screen. Rejects if joining fails. */
async function joinVoice(channelId: string): Promise<void> {
  // A channel that belongs to no known server is joined with a null server id, and no channel list
  // is loaded for it.
  const serverId = findServerOfChannel(channelId) ?? null;
  if (serverId) await loadList(serverId, 'channels');
  // Looked up after the list has loaded, because the name and theme come from it. If the channel
  // isn't found, both are undefined and the join goes ahead by id.
  const channel = getServerLists(serverId).channels?.find(({ id }) => id === channelId);
  await useVoice.getState().join({
    channelId,
    serverId,
    channelName: channel?.name,
    roomTheme: channel?.roomTheme,
  });
}

export function GamePingToast({ ping }: { ping: GameStart }) {
  const { friend, game } = ping;
  const { error, run } = useAction();
  const { dismiss } = useGamePing.getState();
  const ownChannelId = useVoice(state => state.channelId);
  // Finds the channel the friend is in, skipping the user's own. If both are already in the same
  // one, the result is undefined and the join button is left out.
  const channelId = useVoicePresence(
    ({ users }) =>
      Object.entries(users).find(([id, userIds]) => id !== ownChannelId && userIds.includes(friend.id))?.[0],
  );

  // Dismisses only after joining has succeeded. On failure the toast stays, so the error can be
  // read and the button used again.
  const join = (id: string) => run({ errorText: 'Could not join voice.' }, () => joinVoice(id).then(dismiss));
  const message = () =>
    run({ errorText: 'Could not open the conversation.' }, async () => {
      // Must be called before the wait, to record where the user was when they clicked. If they
      // have gone elsewhere by the time the conversation is ready, the toast still closes but the
      // conversation isn't opened over their new screen.
      const isStillHere = trackLocation();
      const conversationId = await openDm(friend.id);
      dismiss();
      if (isStillHere()) emitWindowEvent('quorvel:open-target', { type: 'dm', conversationId });
    });
  return (
    <ActivityToast
      person={friend}
      kind="game"
      news={`started ${game}`}
      text={error || 'You play it too. Make it a game night.'}
      duration={20_000}
      onDismiss={dismiss}
      actions={
        <>
          {channelId && (
            <Button size="small" kind="warm" onClick={() => join(channelId)}>
              <Volume2 className="icon-small" /> Join voice
            </Button>
          )}
          <Button size="small" onClick={message}>
            <MessageCircle className="icon-small" /> Message
          </Button>
          <SteamLink game={game} />
        </>
      }
    />
  );
}
