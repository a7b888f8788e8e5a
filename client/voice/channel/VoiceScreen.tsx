/*
 * Joins a voice channel when its screen opens and shows either the stage or a prompt to join. Two
 * effects lead to the same join function: one runs when the channel changes, the other when a
 * pending join in the invites store names this channel. The voice store then decides what is
 * drawn, since the stage needs this channel to be the joined one and the connection to be
 * finished. Failures, and reasons reported by the controls, appear as a temporary hint over either
 * view.
 */
import { Expand, Shrink, Volume2 } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Channel } from '#contract/places/servers.ts';
import { PHONE, useMediaQuery } from '#core/page/widths.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useServers } from '#core/servers/servers.ts';
import { useTemporary } from '#core/time/useTemporary.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { StableFocus } from '#ui/layers/focus/StableFocus.tsx';
import { SoundUnlockButton } from '../controls/SoundUnlockButton.tsx';
import { toggleFullscreen, useIsFullscreen } from '../fullscreen.ts';
import { SHOWN_FOR_MS } from '../stores/shortNotice.ts';
import { useVoice } from '../stores/voice.ts';
import { useVoiceInvites } from '../stores/voiceInvites.ts';
import { InviteButton } from './InviteButton.tsx';
import { VoiceStage } from './VoiceStage.tsx';
import styles from './voiceScreen.module.css';

/** The screen of a voice channel. Opening it joins the channel. */
export default function VoiceScreen({ channel }: { channel: Channel }) {
  const { id, name, roomTheme, backgroundUrl } = channel;
  const serverId = useServers(state => state.currentId);
  const isHere = useVoice(state => state.channelId === id);
  const isConnecting = useVoice(state => state.connecting);
  const isPhone = useMediaQuery(PHONE);
  const frame = useRef<HTMLDivElement>(null);
  // The frame wraps both the prompt and the stage, so the same element remains while one replaces
  // the other.
  useFocusHandover(frame);
  const isFullscreen = useIsFullscreen();
  /** True while the channel fills the window, on platforms that don't support full screen. */
  const [isEnlarged, setIsEnlarged] = useState(false);
  // Either way of filling the window counts, so the button's icon and label fit both.
  const isLarge = isFullscreen || isEnlarged;
  const [hint, showHint] = useTemporary<string | null>(SHOWN_FOR_MS);

  const join = () => {
    // Removes the message of an earlier attempt, so that an old failure isn't shown while a new
    // attempt runs.
    showHint(null);
    const place = { channelId: id, channelName: name, serverId, roomTheme };
    // The promise isn't awaited. A rejection ends in the hint, with a general text for errors that
    // have none of their own.
    useVoice
      .getState()
      .join(place)
      .catch(error => showHint(getFailureText(error, 'Could not join the voice channel. Please try again.')));
  };
  // Lets the effects call the latest join, with the current name, server and theme, without
  // running again when one of those changes. A renamed channel must not cause another join.
  const joinOnOpen = useEffectEvent(join);
  // biome-ignore lint/correctness/useExhaustiveDependencies: joins again when the channel changes
  useEffect(() => joinOnOpen(), [id]);

  /** True if an invite, or a talk on another device, leads to this channel. Its screen may already be open. */
  const hasPendingJoin = useVoiceInvites(({ pendingJoin }) => pendingJoin?.channelId === id);
  // Needed because the effect above doesn't run when the channel id stays the same, as when an
  // invite leads to the channel already on screen.
  useEffect(() => {
    if (!hasPendingJoin) return;
    // Uses up the request before joining. This sets the flag back to false, so a later invite to
    // the same channel can trigger the effect again.
    useVoiceInvites.getState().clearPending();
    joinOnOpen();
  }, [hasPendingJoin]);

  // Stringifying adds quotes and escapes inner ones, so a path such as /a(1).png becomes
  // url("/a(1).png") and its bracket doesn't end the CSS value early. Without a background the
  // result is falsy and the property is left out.
  const background = backgroundUrl && `url(${JSON.stringify(getMediaUrl(backgroundUrl))})`;
  return (
    <div
      ref={frame}
      className={styles.frame}
      data-voice-channel
      data-enlarged={(isHere && isEnlarged) || undefined}
    >
      <StableFocus>
        <section
          className={`stage ${styles.screen}`}
          data-phone={isPhone || undefined}
          style={{ '--picture': background || undefined }}
          aria-label={name}
        >
          {isHere && !isConnecting ? (
            <VoiceStage
              channel={channel}
              serverId={serverId}
              isPhone={isPhone}
              onReason={showHint}
              onEscape={isEnlarged ? () => setIsEnlarged(false) : undefined}
              end={
                <IconButton
                  label={isLarge ? 'Exit full screen' : 'Full screen'}
                  onClick={() => {
                    // A falsy result means that full screen wasn't available, so the channel is
                    // enlarged within the window instead. The next press takes the same path and
                    // shrinks it again.
                    if (!toggleFullscreen(frame.current)) setIsEnlarged(!isEnlarged);
                  }}
                >
                  {isLarge ? <Shrink /> : <Expand />}
                </IconButton>
              }
            />
          ) : (
            <JoinPrompt channel={channel} isConnecting={isConnecting} onJoin={join} />
          )}
          <div className={styles.over}>
            {hint && (
              <Glass small role="status">
                {hint}
              </Glass>
            )}
            {isHere && <SoundUnlockButton />}
          </div>
        </section>
      </StableFocus>
    </div>
  );
}

type JoinPromptProps = {
  channel: Channel;
  isConnecting: boolean;
  onJoin(): void;
};

/** Shown until the user has joined the voice channel. */
function JoinPrompt({ channel, isConnecting, onJoin }: JoinPromptProps) {
  // The topic gives way to the connecting text during an attempt, and an empty topic falls back to
  // a general label.
  const { name, topic } = channel;
  return (
    <div className={styles.door}>
      <Volume2 />
      <h2 className="heading">{name}</h2>
      <p>{isConnecting ? 'Connecting…' : topic || 'Voice channel'}</p>
      <div className="row">
        <Button kind="primary" busy={isConnecting && 'Connecting…'} onClick={onJoin}>
          Join Voice
        </Button>
        <InviteButton channel={channel} />
      </div>
    </div>
  );
}
