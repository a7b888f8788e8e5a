/*
 * Draws one row for the current track: play state, elapsed time, progress bar, length and volume.
 * The position is worked out anew on each render and a clock keeps the renders coming. The volume
 * is stored per user ID, so it belongs to the bot's account and not to the track.
 */
import type { MusicState } from '#contract/voice/music.ts';
import { musicPosition } from '#core/music/music.ts';
import { useSettings } from '#core/settings/settings.ts';
import { padTwoDigits } from '#core/text/format.ts';
import { useClock } from '#core/time/useClock.ts';
import { Slider } from '#ui/controls/Slider.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import styles from './music.module.css';

const REPAINT_MS = 500;

/** Formats seconds as `1:15`. */
const formatTrackTime = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${padTwoDigits(Math.floor(seconds % 60))}`;

type MusicTransportProps = { readonly ownerId: string; readonly state: MusicState };

/** Shows the position in the current track, and a volume slider that only affects this listener. */
export function MusicTransport({ ownerId, state: { current, paused, botUserId } }: MusicTransportProps) {
  // The result is unused. The call is here to render again at this interval, as the position below
  // is read with a plain function call.
  useClock(REPAINT_MS);
  // Zero stands for an unknown length. The bar then stays empty and the length reads `--:--`.
  const duration = current?.durationSeconds || 0;
  // Keeps the time from running past the end: position 183 in a track of 180 seconds shows `3:00`
  // and a full bar. With an unknown length the limit is infinity, since a limit of 0 would hold
  // the time at `0:00`.
  const elapsed = Math.min(musicPosition(ownerId) ?? 0, duration || Number.POSITIVE_INFINITY);
  return (
    <div className={styles.transport}>
      {paused ? <span aria-hidden="true">⏸</span> : <Equaliser />}
      <time>{formatTrackTime(elapsed)}</time>
      <div
        className="progress"
        role="progressbar"
        aria-label="Track progress"
        aria-valuemin={0}
        aria-valuemax={duration}
        aria-valuenow={Math.round(elapsed)}
      >
        <i style={{ width: duration ? `${(elapsed / duration) * 100}%` : 0 }} />
      </div>
      <time>{duration ? formatTrackTime(duration) : '--:--'}</time>
      <Volume botUserId={botUserId} />
    </div>
  );
}

function getVolumeIcon(volume: number): string {
  if (volume === 0) return '🔇';
  // Exactly 0.5 already counts as loud.
  return volume < 0.5 ? '🔉' : '🔊';
}

function Volume({ botUserId }: { botUserId: string | undefined }) {
  // The settings hold a fraction and the slider works in percent, so 0.35 is shown as 35 and
  // written back as 0.35. A bot without a saved volume counts as 1, which is 100%.
  const volume = useSettings(({ userVolumes }) => userVolumes[botUserId ?? ''] ?? 1);
  return (
    <span
      className={styles.volume}
      data-tip={botUserId ? 'Music volume (only for you)' : 'Volume is available once the DJ has joined'}
    >
      <i aria-hidden="true">{getVolumeIcon(volume)}</i>
      <Slider
        label="Music volume"
        min={0}
        max={100}
        value={Math.round(volume * 100)}
        text={`${Math.round(volume * 100)}%`}
        disabled={!botUserId}
        onChange={value => botUserId && useVoice.getState().setUserVolume(botUserId, value / 100)}
      />
    </span>
  );
}
