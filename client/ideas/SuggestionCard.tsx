/*
 * Draws one idea as a card with three separate actions: vote, open and delete. Voting goes
 * straight to the store, while opening, dragging and deleting are handed to the parent through
 * callbacks. The parent also decides what the user may do and which card is being dragged, so the
 * card keeps no state.
 */
import { ChevronUp, X } from 'lucide-react';
import type { DragEvent } from 'react';
import { pressOnce } from '#core/input/pressOnce.ts';
import { vote } from '#core/suggestions/ideaChanges.ts';
import type { Idea } from '#core/suggestions/suggestions.ts';
import { shortDate } from '#core/text/format.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Card } from '#ui/rows/Card.tsx';
import styles from './ideas.module.css';
import { createDeleteRequest, type SuggestionConfirmRequest } from './SuggestionConfirm.tsx';

type SuggestionCardProps = {
  item: Idea;
  mine: boolean;
  canModerate: boolean;
  canDelete: boolean;
  /**
   * True for the card that the parent has recorded as dragged, set through `onDragStart` and
   * cleared through `onDragEnd`.
   */
  dragging: boolean;
  onOpen(): void;
  onDragStart(): void;
  onDragEnd(): void;
  /**
   * Passes on a request that still has to be confirmed; pressing Delete on the card removes
   * nothing by itself.
   */
  ask(request: SuggestionConfirmRequest): void;
};

/** Moderators can drag the card to another column. */
export function SuggestionCard(props: SuggestionCardProps) {
  const { item, mine, canModerate, canDelete, dragging, onOpen, onDragStart, onDragEnd, ask } = props;
  const { id, title, voted, votes, images, statusNote } = item;
  const drag = (event: DragEvent) => {
    // The board finds the dropped idea through its own state, not through this data. It is set
    // because some browsers start a drag only if it carries data.
    event.dataTransfer.setData('text/plain', id);
    // Has to agree with the `dropEffect` that the column sets, or the browser refuses the drop.
    event.dataTransfer.effectAllowed = 'move';
    onDragStart();
  };
  // Vote, open and delete are siblings because HTML doesn't allow a button inside another.
  return (
    <Card
      className={styles.card}
      draggable={canModerate}
      data-dragging={dragging || undefined}
      onDragStart={drag}
      onDragEnd={onDragEnd}
    >
      <button
        type="button"
        className={styles.vote}
        aria-pressed={voted}
        aria-label={voted ? `Remove your upvote from ${title}` : `Upvote ${title}`}
        onClick={() => pressOnce(`vote ${id}`, () => vote(id))}
      >
        <ChevronUp />
        {votes}
      </button>
      <button type="button" className={styles.open} aria-label={`Open ${title}`} onClick={onOpen}>
        <b>{title}</b>
        <small className={styles.by}>
          <bdi>{item.authorName}</bdi>
          {mine && ' (you)'} · {shortDate(item.createdAt)}
          {images.length > 0 && ` · 🖼 ${images.length}`}
          {statusNote && ' · 💬'}
        </small>
      </button>
      {canDelete && (
        <IconButton
          label={`Delete ${title}`}
          data-tip="Delete"
          className={styles.delete}
          onClick={() => ask(createDeleteRequest(item))}
        >
          <X className="icon-small" />
        </IconButton>
      )}
    </Card>
  );
}
