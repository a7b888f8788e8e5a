import styles from './marks.module.css';

type SongPlayerProps = {
  /** From `themeSongEmbedUrl`, never a link as somebody wrote it. */
  src: string;
  lazy?: boolean;
};

/** Another site's player, which begins to play by itself. */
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
