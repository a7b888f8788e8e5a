/*
 * Warns the user that a voice channel still hears them while they are in a call, and offers to
 * mute them there. The warning needs an unmuted microphone and at least one peer that isn't a bot.
 * `every` is true for an empty list, so a channel without peers shows nothing.
 */
import { useRef } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { useVoice } from '../stores/voice.ts';
import { isBotConnection } from '../talk/peers.ts';
import styles from './alsoHeard.module.css';

type AlsoHeardProps = { className?: string };

/** Shown during a call while people in a voice channel can hear the user, too. */
export const AlsoHeard = (props: AlsoHeardProps) =>
  useVoice(({ muted, peers }) => !muted && !Object.keys(peers).every(isBotConnection)) && (
    <Notice {...props} />
  );

/**
 * Separate from the condition above, so that the focus hook mounts and unmounts together with the
 * box.
 */
function Notice({ className }: AlsoHeardProps) {
  // `||` rather than `??`, so that an empty name gets the fallback, too.
  const name = useVoice(state => state.channelName) || 'your voice channel';
  const box = useRef<HTMLDivElement>(null);
  useFocusHandover(box);
  return (
    <div ref={box} className={joinClasses(styles.told, className)}>
      <p role="status">
        People in <bdi className="truncate">{name}</bdi> can hear you too.
      </p>
      <Button size="small" onMouseDown={keepFocus} onClick={useVoice.getState().toggleMute}>
        Mute there
      </Button>
    </div>
  );
}
