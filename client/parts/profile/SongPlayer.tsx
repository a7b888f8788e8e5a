import styles from './marks.module.css';

type SongPlayerProps = {
  /** URL from `themeSongEmbedUrl`, never a link as the user typed it. */
  src: string;
  lazy?: boolean;
};

/** An embedded player from another website, which starts automatically. */
export const SongPlayer = ({ src, lazy }: SongPlayerProps) => (
  <iframe
    className={styles.player}
    src={src}
    title="Theme song preview"
    allow="autoplay; encrypted-media"
    loading={lazy ? 'lazy' : undefined}
    referrerPolicy="strict-origin-when-cross-origin"
  />
);
