/*
 * Connects the room's shared video to the buttons, link form and error message around the TV. The
 * actions hook is created first, because the link form and the player both receive its result and
 * report through the same error and busy state. Requests go out through the session, while the
 * current video and queue come back in as props. Whether the form is open is the only state held
 * directly here; focus and the choice of what to watch belong to the parent.
 */
import { useState } from 'react';
import type { TvQueueItem } from '#contract/loungeHub.ts';
import { ALWAYS_RUN } from '#core/actions/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { GlassError } from '#ui/notices/NoteLine.tsx';
import type { LoungeSession, RoomVideo } from '../session/loungeSession.ts';
import { TvForm } from './TvForm.tsx';
import { TvIcon } from './TvIcon.tsx';
import { TvPlayButtons } from './TvPlayButtons.tsx';
import { TvSoundButtons } from './TvSoundButtons.tsx';
import styles from './tv.module.css';
import { useTvActions } from './useTvActions.ts';
import { useTvLink } from './useTvLink.ts';
import { useTvPlayer } from './useTvPlayer.ts';

type LoungeTvControlsProps = {
  readonly video: RoomVideo | null;
  /**
   * Its length appears on the button for the next video, and its entries appear in the form.
   */
  readonly queue: readonly TvQueueItem[];
  readonly userId: string;
  /** Null until the room has loaded. */
  readonly session: LoungeSession | null;
  /**
   * Called with the element to show on the TV's screen. Pass a new function for each scene, because moving the
   * player's element would reload it.
   */
  readonly onElement: (element: HTMLElement | null) => void;
  /**
   * While true, the play buttons have short labels, and the buttons to watch on this device and to
   * retry are hidden.
   */
  readonly focused: boolean;
  onFocus(focused: boolean): void;
  /** True if the TV shows the video, false if it shows a shared screen. */
  readonly watching: boolean;
  onWatch(): void;
  readonly deafened: boolean;
  /** Volume of the TV at the user's position, from 0 to 1. */
  readonly tvGain: number;
};

/** Shows the controls for the video that everyone in the room watches, and for its sound on this device. */
export function LoungeTvControls(props: LoungeTvControlsProps) {
  const { video, queue, userId, session, onElement, focused, onFocus } = props;
  const { watching, onWatch, deafened, tvGain } = props;
  // Turns a missing video into null and not undefined, because the checks below compare with null
  // only.
  const videoId = video?.videoId ?? null;
  // The play and sound buttons need both a loaded video and a TV that shows it. During a shared
  // screen they disappear, even if a video is loaded.
  const isOn = videoId !== null && watching;

  const [isFormOpen, setFormOpen] = useState(false);
  const actions = useTvActions(session, videoId);
  const { error, isBusyWith, control, changeQueue } = actions;
  const film = useTvLink({
    actions,
    // Playing a link also switches this device to the video, in case it was showing a shared
    // screen, and closes the form.
    onPlaying() {
      onWatch();
      setFormOpen(false);
    },
  });
  // Runs on every render, even with no video, because React hooks can't be called conditionally.
  // That is why it receives `isWatching` and a video that may be null.
  const player = useTvPlayer({
    video,
    session,
    actions,
    isWatching: watching,
    isDeafened: deafened,
    gain: tvGain,
    onElement,
  });

  // With no video, the strip holds just the buttons for the form and for focus. With a video that
  // isn't being watched, it adds the button to watch, unless the TV is focused. Sending a video
  // and adding to the queue have separate busy states, 'film' and 'add', so a slow playlist
  // doesn't disable the play buttons. Queue changes pass `ALWAYS_RUN`, while play, pause, stop and
  // seek go through `control`. An error is shown in every case, but retrying needs a TV that is on
  // and not focused.
  return (
    <>
      <Glass className={styles.strip}>
        <IconButton
          label="YouTube / load video"
          aria-expanded={isFormOpen}
          onClick={() => setFormOpen(!isFormOpen)}
        >
          <TvIcon name="Youtube" />
        </IconButton>
        <IconButton
          label={focused ? 'Return to room' : 'Focus TV'}
          aria-pressed={focused}
          data-back={focused || undefined}
          onClick={() => onFocus(!focused)}
        >
          <TvIcon name="Focus" />
        </IconButton>
        {!focused && videoId !== null && !watching && (
          <button type="button" className={styles.watch} onClick={onWatch}>
            <TvIcon name="Play" />
            Watch on this device
          </button>
        )}
        {isOn && (
          <>
            <hr />
            <TvPlayButtons
              isPlaying={video?.playing ?? false}
              isShort={focused}
              queued={queue.length}
              busy={isBusyWith('film')}
              onControl={action => control(room => room.controlVideo(action))}
              onSeek={seconds =>
                control(room => room.controlVideo('seek', null, seconds), 'Could not seek the video.')
              }
              onNext={() => changeQueue(ALWAYS_RUN, room => room.queueNext())}
            />
            <hr />
            <TvSoundButtons
              deafened={deafened}
              muted={player.isMuted}
              onToggle={player.toggleSound}
              volume={player.volume}
              onVolume={player.setVolume}
            />
            <IconButton
              label={player.hasCaptions ? 'Hide captions' : 'Show captions'}
              aria-pressed={player.hasCaptions}
              onClick={player.toggleCaptions}
            >
              <TvIcon name="CC" />
            </IconButton>
          </>
        )}
      </Glass>
      {isFormOpen && (
        <TvForm
          link={film.link}
          onLink={film.setLink}
          busy={isBusyWith('film')}
          isAdding={isBusyWith('add')}
          queue={queue}
          userId={userId}
          onPlay={film.play}
          onAdd={film.addToQueue}
          onVote={id => changeQueue(ALWAYS_RUN, room => room.queueVote(id))}
          onRemove={id => changeQueue(ALWAYS_RUN, room => room.queueRemove(id))}
        />
      )}
      {error && (
        <GlassError className={styles.error}>
          {error}
          {!focused && isOn && (
            <Button size="small" onClick={player.retry}>
              Retry
            </Button>
          )}
        </GlassError>
      )}
    </>
  );
}
