import { useLayoutEffect, useRef, useState } from 'react';
import { create } from 'zustand';
import type { TvQueueItem } from '#contract/loungeHub.ts';
import { pressOnce } from '#core/input/presses.ts';
import { getTypedValues } from '#parts/forms/forms.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { trackSurprise } from '#ui/layoutShifts.ts';
import { GlassError } from '#ui/notices/NoteLine.tsx';
import type { LoungeSession, RoomVideo } from '../session/loungeSession.ts';
import { resolveTvLink } from './resolveTvLink.ts';
import { useTvSurface } from './screen/useTvSurface.ts';
import { TvForm } from './TvForm.tsx';
import { TvIcon } from './TvIcon.tsx';
import { TvPlayButtons } from './TvPlayButtons.tsx';
import { TvSoundButtons } from './TvSoundButtons.tsx';
import styles from './tv.module.css';
import { useTvActions } from './useTvActions.ts';

type LoungeTvControlsProps = {
  readonly video: RoomVideo | null;
  readonly queue: readonly TvQueueItem[];
  readonly userId: string;
  /** Null until the room has loaded. */
  readonly session: LoungeSession | null;
  /**
   * Receives the element to show on the TV's screen. Pass a new function for each scene, because moving the
   * player's page would reload it.
   */
  readonly onElement: (element: HTMLElement | null) => void;
  /** True if the TV fills the view. */
  readonly focused: boolean;
  onFocus(focused: boolean): void;
  /** True if the TV shows the video, and not a shared screen. */
  readonly watching: boolean;
  onWatch(): void;
  readonly deafened: boolean;
  /** Volume of the TV at the user's position, from 0 to 1. */
  readonly tvGain: number;
};

const FILM = 'film for the television';

/** The user's volume for the TV. Applies to every room until the page is closed. */
const useTvSound = create(() => ({ volume: 50, isMuted: false }));

const BLOCKED = 'Playback was blocked. Click Enable sound to start watching locally.';

/** The controls for the TV: what everyone in the room watches, and how it sounds on this device. */
export function LoungeTvControls(props: LoungeTvControlsProps) {
  const { video, queue, userId, session, onElement, focused, onFocus } = props;
  const { watching, onWatch, deafened, tvGain } = props;
  const videoId = video?.videoId ?? null;
  const isOn = videoId !== null && watching;

  const hasNext = isOn && queue.length > 0;
  const strip = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other people change these, which moves the buttons
  useLayoutEffect(() => trackSurprise(strip.current), [isOn, hasNext]);

  const [isFormOpen, setFormOpen] = useState(false);
  const film = useEdit(FILM, { link: '' });
  const { link } = film.fields;
  const { volume, isMuted } = useTvSound();
  /** Browsers only play sound after the user has pressed something. */
  const [isBlocked, setBlocked] = useState(false);
  const isMutedHere = isMuted || isBlocked;
  const [hasCaptions, setCaptions] = useState(false);
  const [retries, setRetries] = useState(0);
  const { error, showError, clearError, isBusyWith, control, changeQueue } = useTvActions(session, videoId);

  const playAgain = useTvSurface({
    video,
    isWatching: watching,
    attempt: retries,
    volume: volume * tvGain,
    isMuted: isMutedHere || deafened,
    hasCaptions,
    onElement,
    onError: showError,
    onRecovery(text) {
      if (error === text) clearError();
    },
    onBlocked() {
      setBlocked(true);
      showError(BLOCKED);
    },
    onEnded() {
      if (video) void session?.videoEnded(video);
    },
  });

  const playLink = () =>
    control(async room => {
      const { first, rest } = await resolveTvLink(link);
      await room.controlVideo('load', first.videoId, first.position);
      onWatch();
      // The user may already have entered the next link.
      if (getTypedValues<typeof film.fields>(FILM).link === link) setFormOpen(false);
      if (rest.length > 0) await room.queueAddMany(film.written, rest);
      // The link stays in its field. Pressing Play again plays and queues everything again.
      film.edit(now => now);
    });
  const addLink = () =>
    changeQueue(
      'add',
      room =>
        film.save(async () => {
          const { first, rest } = await resolveTvLink(link);
          await room.queueAddMany(film.written, [first.videoId, ...rest]);
        }),
      'Enter a YouTube link.',
    );
  const toggleSound = () => {
    setBlocked(false);
    useTvSound.setState({ isMuted: !isMutedHere });
    clearError();
    playAgain(!isMutedHere || deafened);
  };

  return (
    <>
      <Glass ref={strip} className={styles.strip}>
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
              onNext={() => video && changeQueue('next', room => room.queueNext(video))}
            />
            <hr />
            <TvSoundButtons
              deafened={deafened}
              muted={isMutedHere}
              onToggle={toggleSound}
              volume={volume}
              onVolume={chosen => useTvSound.setState({ volume: chosen })}
            />
            <IconButton
              label={hasCaptions ? 'Hide captions' : 'Show captions'}
              aria-pressed={hasCaptions}
              onClick={() => setCaptions(!hasCaptions)}
            >
              <TvIcon name="CC" />
            </IconButton>
          </>
        )}
      </Glass>
      {isFormOpen && (
        <TvForm
          link={link}
          onLink={typed => film.edit({ link: typed })}
          busy={isBusyWith('film')}
          isAdding={isBusyWith('add')}
          queue={queue}
          userId={userId}
          onPlay={playLink}
          onAdd={addLink}
          onVote={id => pressOnce(`film ${id}`, () => changeQueue(`vote ${id}`, room => room.queueVote(id)))}
          onRemove={id => changeQueue(`remove ${id}`, room => room.queueRemove(id))}
        />
      )}
      {error && (
        <GlassError className={styles.error}>
          {error}
          {!focused && isOn && (
            <Button
              size="small"
              onClick={() => {
                clearError();
                setRetries(retries + 1);
              }}
            >
              Retry
            </Button>
          )}
        </GlassError>
      )}
    </>
  );
}
