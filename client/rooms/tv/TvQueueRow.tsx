/*
 * Shows one queued video with its title, picture and votes, and lets the user vote or, for their
 * own videos, remove it. The queue entry holds the video's ID, so the title and picture come from
 * a link preview.
 */
import { X } from 'lucide-react';
import type { TvQueueItem } from '#contract/loungeHub.ts';
import { useLinkPreview } from '#core/messages/linkPreviews.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import styles from './tv.module.css';

type TvQueueRowProps = {
  readonly entry: TvQueueItem;
  /** True if the user added this video. */
  readonly mine: boolean;
  readonly voted: boolean;
  onVote(): void;
  onRemove(): void;
};

export function TvQueueRow({ entry, mine, voted, onVote, onRemove }: TvQueueRowProps) {
  const { videoId, voterIds } = entry;
  const preview = useLinkPreview(`https://www.youtube.com/watch?v=${videoId}`);
  // Shows the ID until a preview arrives. An empty title falls back to it too, which `??` wouldn't
  // do.
  const title = preview?.title || videoId;
  // An empty element takes the picture's place when the preview has none.
  return (
    <li>
      {preview?.image ? (
        <img src={getMediaUrl(preview.image)} alt="" width="48" height="27" referrerPolicy="no-referrer" />
      ) : (
        <i />
      )}
      <span className="truncate" title={title}>
        {title}
      </span>
      <button
        type="button"
        className={styles.vote}
        aria-pressed={voted}
        data-tip={voted ? 'Remove your vote' : 'Vote to play sooner'}
        onClick={onVote}
      >
        ▲ {voterIds.length}
      </button>
      {mine && (
        <IconButton label="Remove from queue" onClick={onRemove}>
          <X className="icon-small" />
        </IconButton>
      )}
    </li>
  );
}
