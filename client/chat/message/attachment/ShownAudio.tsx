/*
 * Puts the voice note player, loaded lazily through a dynamic import, into the attachment's audio
 * styling and passes it address and label.
 */
import { lazyComponent } from '#core/lazyComponent.ts';
import styles from './attachment.module.css';

const VoiceNotePlayer = lazyComponent(() => import('../../players/VoiceNotePlayer.tsx'));

interface ShownAudioProps {
  readonly url: string;
  readonly label: string;
}

export const ShownAudio = ({ url, label }: ShownAudioProps) => (
  <div className={styles.audio}>
    <VoiceNotePlayer src={url} label={label} />
  </div>
);
