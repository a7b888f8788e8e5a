/*
 * Shows the playback buttons and passes each click to the parent. It keeps no state: the play
 * button's label, icon and action all follow `isPlaying`, so they change only when the parent
 * passes a new value.
 */
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Count } from '#ui/marks/Count.tsx';
import { TvIcon } from './TvIcon.tsx';
import styles from './tv.module.css';

type TvPlayButtonsProps = {
  readonly isPlaying: boolean;
  /** True if the buttons have short labels, while the TV fills the view. */
  readonly isShort: boolean;
  /**
   * At 0, the button for the next video isn't shown.
   */
  readonly queued: number;
  /**
   * Disables every button except the one for the next video.
   */
  readonly busy: boolean;
  onControl(action: 'play' | 'pause' | 'stop'): void;
  /**
   * Relative to the current position: the buttons pass -10 and 10.
   */
  onSeek(seconds: number): void;
  onNext(): void;
};

/** The buttons change the TV for everyone in the room. */
export function TvPlayButtons(props: TvPlayButtonsProps) {
  const { isPlaying, isShort, queued, busy, onControl, onSeek, onNext } = props;
  // Begins with a space because it is joined directly to the label, as in 'Pause for everyone'.
  const forEveryone = isShort ? '' : ' for everyone';
  return (
    <>
      <IconButton
        label={(isPlaying ? 'Pause' : 'Play') + forEveryone}
        className={styles.play}
        disabled={busy}
        onClick={() => onControl(isPlaying ? 'pause' : 'play')}
      >
        <TvIcon name={isPlaying ? 'Pause' : 'Play'} />
      </IconButton>
      <IconButton label="Back 10s" disabled={busy} onClick={() => onSeek(-10)}>
        <TvIcon name="Back10" />
      </IconButton>
      <IconButton label="Forward 10s" disabled={busy} onClick={() => onSeek(10)}>
        <TvIcon name="Fwd10" />
      </IconButton>
      {queued > 0 && (
        <IconButton label={`Play next (${queued} queued)`} onClick={onNext}>
          <TvIcon name="Next" />
          <Count n={queued} calm />
        </IconButton>
      )}
      <IconButton label={`Stop${forEveryone}`} disabled={busy} onClick={() => onControl('stop')}>
        <TvIcon name="Stop" />
      </IconButton>
    </>
  );
}
