import styles from './attachment.module.css';

interface ShownAudioProps {
  readonly url: string;
  readonly label: string;
}

export const ShownAudio = ({ url, label }: ShownAudioProps) => (
  <figure className={styles.audio}>
    <figcaption>{label}</figcaption>
    {/* biome-ignore lint/a11y/useMediaCaption: nobody writes captions for what is said to friends */}
    <audio src={url} aria-label={label} controls preload="metadata" />
  </figure>
);
