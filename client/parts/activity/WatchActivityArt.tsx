/*
 * Shows the poster of a watched title, or an emoji for its kind if there is no poster or it failed
 * to load.
 */
import { useState } from 'react';
import type { WatchActivity } from '#contract/people/activity.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import styles from './activity.module.css';

type WatchActivityArtProps = {
  activity: Pick<WatchActivity, 'kind' | 'poster'>;
};

export function WatchActivityArt({ activity: { kind, poster } }: WatchActivityArtProps) {
  // Remembers which poster failed instead of a plain flag, so that a different poster is still
  // tried.
  const [broken, setBroken] = useState<string>();
  return (
    <span className={styles.poster} aria-hidden="true">
      {poster && poster !== broken ? (
        <img src={getMediaUrl(poster)} alt="" loading="lazy" onError={() => setBroken(poster)} />
      ) : kind === 'tv' ? (
        '📺'
      ) : (
        '🎬'
      )}
    </span>
  );
}
