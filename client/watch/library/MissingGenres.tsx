/*
 * Shows a banner with a load button as long as at least one entry qualifies, and otherwise
 * nothing.
 */
import { Tag } from 'lucide-react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import styles from './library.module.css';

type MissingGenresProps = {
  /**
   * An entry qualifies if it has a TMDB ID and its genres are null or absent. An empty genre list
   * doesn't qualify, so such a title won't keep the banner open.
   */
  entries: readonly WatchEntry[];
  text: string;
  busy: boolean;
  onLoad(): void;
};

/** Offers to load the genres of older titles that have none. */
export const MissingGenres = ({ entries, text, busy, onLoad }: MissingGenresProps) =>
  entries.some(({ tmdbId, genres }) => tmdbId !== null && !genres) && (
    <Banner
      className={styles.missing}
      icon={<Tag className="icon-small" />}
      end={
        <Button size="small" busy={busy && 'Loading genres...'} onClick={onLoad}>
          Load missing genres
        </Button>
      }
    >
      {text}
    </Banner>
  );
