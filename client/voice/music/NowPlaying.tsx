/*
 * Renders a music player for one voice channel from the shared music store, and sends button
 * presses back to that store as actions. Neither component keeps state of its own, so a press
 * changes the title, the status line or the Pause button only once the store's entry for the
 * channel changes.
 */
import { LogOut, Music, Pause, Play, SkipForward, Square } from 'lucide-react';
import type { MusicAction } from '#contract/voice/music.ts';
import { useMusic } from '#core/music/music.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import styles from './music.module.css';
import { getMusicLine } from './musicText.ts';

type Props = {
  readonly channelId: string;
  /** `dock` fits into the narrow voice dock. `panel` needs more space. */
  readonly variant?: 'dock' | 'panel';
};

/** Shows what the music bot is playing in a voice channel, with buttons to control it. */
export function NowPlaying({ channelId, variant = 'dock' }: Props) {
  const music = useMusic(state => state.byChannel[channelId]);
  // Hidden only when nothing plays and nothing is queued. With no current song but two in the
  // queue, the player still appears, titled "Up next…" and without the equaliser.
  if (!music || (!music.current && music.queue.length === 0)) return null;
  const { current, paused } = music;
  const title = current?.title ?? 'Up next…';
  return (
    <section className={`${styles.playing} ${styles[variant]}`} aria-label="Music">
      {current?.thumbnailUrl ? (
        <img src={getMediaUrl(current.thumbnailUrl)} alt="" referrerPolicy="no-referrer" />
      ) : (
        <span className={styles.glyph}>
          <Music />
        </span>
      )}
      <div className={styles.words}>
        <b className="truncate" data-tip={current?.title ?? 'Queued'}>
          {title}
        </b>
        <small>
          {!paused && current && <Equaliser />}
          <span>{getMusicLine(music)}</span>
        </small>
      </div>
      <MusicButtons channelId={channelId} paused={paused} />
    </section>
  );
}

type ButtonsProps = { readonly channelId: string; readonly paused: boolean };

/**
 * Takes `paused` as a prop and shows either Resume or Pause in the first place, never both.
 */
export function MusicButtons({ channelId, paused }: ButtonsProps) {
  // Calling `control('skip')` while rendering only builds the click handler. The action is sent on
  // the click, through `getState`, which doesn't subscribe the buttons to the store.
  const control = (action: MusicAction) => () => void useMusic.getState().control(channelId, action);
  return (
    <span className={styles.buttons}>
      {paused ? (
        <IconButton label="Resume" onClick={control('resume')}>
          <Play />
        </IconButton>
      ) : (
        <IconButton label="Pause" onClick={control('pause')}>
          <Pause />
        </IconButton>
      )}
      <IconButton label="Skip" onClick={control('skip')}>
        <SkipForward />
      </IconButton>
      <IconButton label="Stop & clear" onClick={control('stop')}>
        <Square />
      </IconButton>
      <IconButton label="Disconnect bot" onClick={control('leave')}>
        <LogOut />
      </IconButton>
    </span>
  );
}
