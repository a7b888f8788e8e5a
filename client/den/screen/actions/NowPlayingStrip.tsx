/*
 * Shows the title that plays in a den, and who requested it, as a button that calls `onOpen`.
 */
import { useMusic } from '#core/music/music.ts';
import { GlassButton } from '#ui/glass/Glass.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import styles from './actions.module.css';

type NowPlayingStripProps = { readonly ownerId: string; onOpen(): void };

export function NowPlayingStrip({ ownerId, onOpen }: NowPlayingStripProps) {
  // Music is kept by channel, and a den's channel is its owner's id. Without an entry, without a
  // current title or while paused, nothing is drawn.
  const music = useMusic(({ byChannel }) => byChannel[ownerId]);
  if (!music?.current || music.paused) return null;
  const { title, requestedByName } = music.current;
  return (
    <GlassButton className={styles.playing} data-tip="Open the record player" onClick={onOpen}>
      <Equaliser />
      <b className="truncate">{title}</b>
      <span className="truncate">Requested by {requestedByName}</span>
    </GlassButton>
  );
}
